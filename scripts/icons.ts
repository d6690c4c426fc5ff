/** Draws the bitmaps of the application icon from app/assets/icon.svg. */
import { readFileSync, writeFileSync } from 'node:fs'
import puppeteer from 'puppeteer-core'
import { findBrowser } from '../app/shell/browser/findBrowser.ts'

const files = [
  ['app/assets/icon.png', 512],
  ['app/assets/tray.png', 32],
  ['app/assets/tray@2x.png', 64],
] as const
/** For taskbars and window switchers, in the form that X11 window managers read: width, height, ARGB pixels. */
const windowIcon = ['app/assets/window.icon', [48, 128]] as const

const drawing = readFileSync('app/assets/icon.svg', 'utf8')
const browser = await puppeteer.launch({ executablePath: findBrowser(), args: ['--no-sandbox'] })
const page = await browser.newPage()
for (const [path, size] of files) {
  await page.setViewport({ width: size, height: size })
  await page.setContent(
    `<style>body { margin: 0 } svg { display: block; width: ${size}px }</style>${drawing}`,
  )
  await page.screenshot({ path, omitBackground: true })
}

const numbers = await page.evaluate(
  async (svg, sizes) => {
    const image = new Image()
    image.src = `data:image/svg+xml,${encodeURIComponent(svg)}`
    await image.decode()
    return sizes.flatMap((size) => {
      const canvas = new OffscreenCanvas(size, size).getContext('2d')!
      canvas.drawImage(image, 0, 0, size, size)
      const { data } = canvas.getImageData(0, 0, size, size)
      const pixels = Array.from({ length: size * size }, (_, index) => {
        const [red = 0, green = 0, blue = 0, alpha = 0] = data.subarray(index * 4, index * 4 + 4)
        return ((alpha << 24) | (red << 16) | (green << 8) | blue) >>> 0
      })
      return [size, size, ...pixels]
    })
  },
  drawing,
  [...windowIcon[1]],
)
writeFileSync(windowIcon[0], Uint32Array.from(numbers))
await browser.close()
