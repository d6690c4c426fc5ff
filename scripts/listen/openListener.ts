/*
 * Bundles page.ts in memory, loads it into a blank browser page and returns an object that drives
 * it from Node. Each listen call renders a track in the page and then measures it there, so only
 * figures cross back.
 */
import { fileURLToPath } from 'node:url'
import { build } from 'esbuild'
import puppeteer from 'puppeteer-core'
import { rootFlags } from '../../app/shell/browser/launchBrowser.ts'
import { findBrowser } from '../../app/shell/browser/findBrowser.ts'
import type { Measures } from './measure.ts'
import type { Listener } from './page.ts'

export type Heard = Measures & {
  /** Share of one processor core that the sound takes while it plays. */
  readonly load: number
}

/** The music on the browser's own audio engine, without the application and faster than it plays. */
export async function openListener() {
  const bundle = await build({
    entryPoints: [fileURLToPath(new URL('./page.ts', import.meta.url))],
    alias: { '@': fileURLToPath(new URL('../../src', import.meta.url)) },
    bundle: true,
    format: 'iife',
    write: false,
  })
  const browser = await puppeteer.launch({
    executablePath: findBrowser(),
    args: rootFlags,
    protocolTimeout: 900_000,
  })
  const page = await browser.newPage()
  await page.addScriptTag({ content: bundle.outputFiles[0]!.text })
  const listener = () => (window as unknown as { readonly listener: Listener }).listener
  const handle = await page.evaluateHandle(listener)
  // Processor times are asked of the browser as a whole, so this session belongs to the browser
  // target and not to the page.
  const system = await browser.target().createCDPSession()
  /** Seconds that the pages have computed so far. */
  const computed = async () => {
    const { processInfo } = await system.send('SystemInfo.getProcessInfo')
    return processInfo
      .filter(({ type }) => type === 'renderer')
      .reduce((sum, { cpuTime }) => sum + cpuTime, 0)
  }
  return {
    tracks: await handle.evaluate(({ tracks }) => tracks),
    async listen(trackId: string, seconds: number, volume = 1): Promise<Heard> {
      // The count runs on from the start of each process, hence the difference. Calls must not
      // overlap: they would share this count and the page's one buffer.
      const before = await computed()
      await handle.evaluate((ear, ...request) => ear.play(...request), trackId, seconds, volume)
      // Divided by the length of the sound, not of the rendering: 6 processor seconds for 120
      // seconds of music give 0.05.
      const load = ((await computed()) - before) / seconds
      return { load, ...(await handle.evaluate((ear) => ear.measure())) }
    },
    close: () => browser.close(),
  }
}
