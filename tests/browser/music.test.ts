import { afterAll, beforeAll, expect, test } from 'vitest'
import { eventually } from './eventually.ts'
import { launchApp, type RunningApp } from './launchApp.ts'

declare global {
  interface Window {
    /** Listens to what the music sends to the speakers. */
    ear?: AnalyserNode
  }
}

let app: RunningApp

beforeAll(async () => {
  app = await launchApp()
  await app.page.evaluateOnNewDocument(() => {
    const connect = AudioNode.prototype.connect as (this: AudioNode, ...to: unknown[]) => AudioNode
    // Cues reach the speakers through a gain of their own.
    AudioNode.prototype.connect = function (this: AudioNode, ...to: unknown[]) {
      if (to[0] instanceof AudioDestinationNode && this instanceof DynamicsCompressorNode) {
        window.ear = new AnalyserNode(this.context, { fftSize: 32_768 })
        connect.call(this, window.ear)
        // An analyser that gets nothing goes on showing what it heard last.
        const air = new ConstantSourceNode(this.context, { offset: 0.000001 })
        connect.call(air, window.ear)
        air.start()
      }
      return connect.apply(this, to)
    } as typeof AudioNode.prototype.connect
  })
  await app.page.evaluate(() => {
    localStorage.setItem('app-settings', JSON.stringify({ isMusicEnabled: true, musicVolume: 1 }))
    location.hash = '#/focus'
  })
  await app.page.reload()
})
afterAll(() => app?.close())

const press = (name: string) => app.page.locator(`::-p-aria([name="${name}"][role="button"])`).click()

async function startSession(): Promise<void> {
  await press('Start focus')
  await app.page.waitForSelector('::-p-aria([name="Before you start"][role="dialog"])')
  await app.page.keyboard.press('Enter')
}

/** The loudest sample of the last two thirds of a second, and the longest stretch of seconds without any sound in it. */
const listen = () =>
  app.page.evaluate(() => {
    const samples = new Float32Array(32_768)
    // A sleeping graph keeps its last sound in the analyser, not in the air.
    if (window.ear?.context.state === 'running') window.ear.getFloatTimeDomainData(samples)
    let [peak, gap, longestGap] = [0, 0, 0]
    for (const sample of samples) {
      peak = Math.max(peak, Math.abs(sample))
      gap = Math.abs(sample) < 0.00001 ? gap + 1 : 0
      longestGap = Math.max(longestGap, gap)
    }
    return { peak, gap: longestGap / 48_000 }
  })
const hearsMusic = () => eventually(async () => expect((await listen()).peak).toBeGreaterThan(0.1))
const hearsNothing = () => eventually(async () => expect((await listen()).peak).toBeLessThan(0.0001))

test('the music starts, rests and ends with the session', async () => {
  await startSession()
  await hearsMusic()

  await press('Pause')
  await hearsNothing()
  await press('Resume')
  await hearsMusic()

  await app.page.select('select[aria-label="Track"]', 'builtin:drone')
  await press('Focus music on')
  await hearsNothing()
  await press('Focus music off')
  await hearsMusic()
  await app.page.waitForSelector('::-p-text(A slow, warm hum)')

  await press('End')
  await hearsNothing()
})

test('it plays on behind the mini window and while the page is busy, and rests from there', async () => {
  await startSession()
  await hearsMusic()
  await app.page.evaluate(() => window.AppBridge!.toggleMiniMode(true))
  const mini = await app.windowPage('mini')
  await mini.waitForSelector('[aria-label="Pause"]')

  await app.page.evaluate(() => {
    const end = performance.now() + 1500
    while (performance.now() < end);
  })
  // Silence would be one long gap. How loud a moment is depends on the music.
  expect((await listen()).gap).toBeLessThan(0.01)
  await hearsMusic()

  await mini.locator('[aria-label="Pause"]').click()
  await hearsNothing()
})
