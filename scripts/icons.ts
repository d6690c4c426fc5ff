/** Draws the bitmaps of the application icon from app/assets/icon.svg. */
import { readFileSync } from 'node:fs'
import puppeteer from 'puppeteer-core'
import { findBrowser } from '../app/shell/programs.ts'

const files = [
  ['app/assets/icon.png', 512],
  ['app/assets/tray.png', 32],
  ['app/assets/tray@2x.png', 64],
] as const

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
await browser.close()
