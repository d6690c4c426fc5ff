/*
 * Bundles the sound renderer in memory, runs it once in a real browser and judges the measured
 * levels outside of it. beforeAll renders the cues offline and leaves the results in one shared
 * list, which both tests only read.
 */
import { fileURLToPath } from 'node:url'
import { build } from 'esbuild'
import puppeteer, { type Browser } from 'puppeteer-core'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { rootFlags } from '../../app/shell/browser/launchBrowser.ts'
import { findBrowser } from '../../app/shell/browser/findBrowser.ts'

type Rendered = {
  readonly cue: string
  /**
   * The highest absolute sample of both channels, where 1 is full scale.
   */
  readonly peak: number
  /**
   * Seconds up to the last sample above 0.01: index 22050 gives 0.5. A cue that never gets that
   * loud ends just below zero, since findLastIndex answers -1.
   */
  readonly quietAfter: number
  readonly length: number
}

/** Runs in the page, on the browser's own audio engine. */
const renderer = `
  import { createCueBus, playCueEvents } from './cues/cueRenderer.ts'
  import { soundCues } from './cues/cueTables.ts'

  window.renderCues = () => Promise.all(Object.entries(soundCues).map(async ([cue, score]) => {
    const graph = new OfflineAudioContext(2, 3 * 44100, 44100)
    playCueEvents(graph, createCueBus(graph, 1), score, 0.03)
    const sound = await graph.startRendering()
    const samples = [0, 1].flatMap((channel) => [sound.getChannelData(channel)])
    const levels = samples[0].map((value, index) => Math.max(Math.abs(value), Math.abs(samples[1][index])))
    return {
      cue,
      peak: levels.reduce((highest, level) => Math.max(highest, level), 0),
      quietAfter: levels.findLastIndex((level) => level > 0.01) / 44100,
      length: score.len,
    }
  }))`

let browser: Browser
let cues: readonly Rendered[]

beforeAll(async () => {
  const bundle = await build({
    stdin: { contents: renderer, resolveDir: fileURLToPath(new URL('../../src/sound', import.meta.url)) },
    bundle: true,
    format: 'iife',
    write: false,
  })
  browser = await puppeteer.launch({ executablePath: findBrowser(), args: rootFlags })
  const page = await browser.newPage()
  await page.addScriptTag({ content: bundle.outputFiles[0]!.text })
  cues = (await page.evaluate('window.renderCues()')) as readonly Rendered[]
})
// The optional call covers a launch that failed before there was a browser.
afterAll(() => browser?.close())

it('renders every cue loud enough to hear and never clipped at full volume', () => {
  expect(cues).toHaveLength(22)
  // The range is negated as a whole, so a peak that is not a number is reported as well.
  expect(cues.filter(({ peak }) => !(peak > 0.1 && peak < 0.95))).toEqual([])
})

it('lets every cue end while the audio graph is still awake', () => {
  expect(cues.filter(({ quietAfter, length }) => quietAfter > length + 0.5)).toEqual([])
})
