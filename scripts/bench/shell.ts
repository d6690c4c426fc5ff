import { spawn } from 'node:child_process'
import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { windowArguments } from '../../app/shell/browser/launchBrowser.ts'
import { findBrowser } from '../../app/shell/browser/findBrowser.ts'
import { connectToBrowser, launchApp, removeFolder, type RunningApp } from '../../tests/browser/launchApp.ts'
import { openVirtualDisplay } from '../../tests/browser/virtualDisplay.ts'
import { median, type Measure } from './store.ts'

export type TimedMeasure = Measure & {
  /** Some costs are bounded by what a person notices, not by a ratio. */
  readonly longest?: number
  /** The ratio counts only above this many ms: nobody notices less. */
  readonly unnoticed?: number
  /** The work behind the value and the other one, in ms, where waiting is part of them. */
  readonly cpu?: number
  readonly otherCpu?: number
  /** How much of the value is the machine's time for new memory, in ms. */
  readonly newMemory?: number
}

const ROUNDS = 400
const STARTS = 5

/** Both kinds of request by turns, so that a busy moment of the machine meets both. In text: it runs in the page. */
const timeRequests = `(async () => {
  const { dbQuery, getMiniMode } = window.AppBridge
  await dbQuery("INSERT OR REPLACE INTO app_meta (key, value) VALUES ('local_bench', 'x')")
  const empty = [], read = []
  for (let round = 0; round < ${ROUNDS}; round++) {
    const start = performance.now()
    await getMiniMode()
    const middle = performance.now()
    await dbQuery('SELECT value FROM app_meta WHERE key = ?', ['local_bench'])
    empty.push(middle - start)
    read.push(performance.now() - middle)
  }
  return { empty, read }
})()`

async function requestCost(app: RunningApp): Promise<Measure> {
  const times = (await app.page.evaluate(timeRequests)) as { empty: number[]; read: number[] }
  const value = median(times.read)
  const other = median(times.empty)
  return {
    name: 'SELECT by key through the bridge',
    value,
    unit: 'ms',
    other,
    otherIs: 'an empty request',
    ratio: value / other,
    limit: 2,
  }
}

/** When the page drew for the first time, on the machine's clock. */
async function firstDrawing(page: Page): Promise<number> {
  const entry = "performance.getEntriesByName('first-contentful-paint')[0]"
  await page.waitForFunction(entry)
  return (await page.evaluate(`performance.timeOrigin + ${entry}.startTime`)) as number
}

/** The same browser with one line of text. */
async function bareStart(): Promise<number> {
  const display = await openVirtualDisplay()
  const profile = mkdtempSync(join(tmpdir(), 'pellmora-bench-'))
  const args = ['--remote-debugging-port=0', ...windowArguments(profile, 'data:text/html,<p>Hello')]
  const child = spawn(findBrowser(), args, {
    env: { ...process.env, DISPLAY: display.name },
    stdio: 'ignore',
  })
  const ended = new Promise((resolve) => child.once('exit', resolve))
  const { browser, upAt } = await connectToBrowser(profile, ended)
  const target = await browser.waitForTarget((found) => found.url().startsWith('data:'))
  const drawn = await firstDrawing((await target.page())!)
  await browser.close()
  await ended
  display.close()
  removeFolder(profile)
  return Math.max(drawn - upAt, 1)
}

/** Needs a build. */
export async function benchShell(): Promise<TimedMeasure[]> {
  const starts: number[] = []
  const bareStarts: number[] = []
  const measures: TimedMeasure[] = []
  for (let turn = 0; turn < STARTS; turn++) {
    const app = await launchApp({ newcomer: true })
    try {
      starts.push((await firstDrawing(app.page)) - app.browserUpAt)
      if (turn === 0) measures.push(await requestCost(app))
    } finally {
      await app.close()
    }
    bareStarts.push(await bareStart())
  }
  const value = median(starts)
  const other = median(bareStarts)
  const name = 'First window drawn after the browser is up'
  return [
    ...measures,
    { name, value, unit: 'ms', other, otherIs: 'the browser alone', ratio: value / other, longest: 1000 },
  ]
}
