/**
 * Photographs the room and the garden as everybody finds them, for the cards of the Momentum page: npm run places
 *
 * The pictures are part of the repository. Take them again when the scenes look different.
 */
import { mkdirSync, writeFileSync } from 'node:fs'
import { build } from 'esbuild'
import puppeteer from 'puppeteer-core'
import { rootFlags } from '../../app/shell/browser/launchBrowser.ts'
import { findBrowser } from '../../app/shell/browser/findBrowser.ts'
import type { Places } from './page.tsx'

const folder = 'public/places'
const size = { width: 1260, height: 540, deviceScaleFactor: 1.5 }

const { outputFiles } = await build({
  entryPoints: ['scripts/places/page.tsx'],
  alias: { '@': './src', '@bridge': './bridge' },
  define: { 'import.meta.env': '{}', 'process.env.NODE_ENV': '"production"' },
  bundle: true,
  format: 'iife',
  jsx: 'automatic',
  outdir: folder,
  write: false,
})
const textOf = (ending: string) => outputFiles.find(({ path }) => path.endsWith(ending))!.text

const browser = await puppeteer.launch({
  executablePath: findBrowser(),
  args: rootFlags,
  defaultViewport: size,
  protocolTimeout: 300_000,
})
try {
  const page = await browser.newPage()
  const style = `${textOf('.css')} html, body, #root { height: 100%; margin: 0 }`
  await page.setContent(`<style>${style}</style><div id="root"></div>`)
  await page.addScriptTag({ content: textOf('.js') })
  mkdirSync(folder, { recursive: true })
  for (const name of ['room', 'garden'] as const) {
    const picture = await page.evaluate(
      (place) => (window as unknown as { readonly places: Places }).places.photograph(place),
      name,
    )
    writeFileSync(`${folder}/${name}.jpg`, Buffer.from(picture, 'base64'))
    console.log(`${folder}/${name}.jpg`)
  }
} finally {
  await browser.close()
}
