import { mkdtempSync, readFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout } from 'node:timers/promises'
import { fileURLToPath, pathToFileURL } from 'node:url'
import { gzipSync } from 'node:zlib'
import type { CDPSession, Page } from 'puppeteer-core'
import { launchApp, removeFolder, type RunningApp } from '../../tests/browser/launchApp.ts'
import { dayKey } from '../../src/dates/dates.ts'
import { fillStore, greeted, stateRow, type SampleRows } from '../sample/fillStore.ts'
import { heavyUse } from '../sample/heavyUse.ts'
import { writtenNote } from '../sample/longNote.ts'
import { drags, gestures, type Drag, type Gesture } from './gestures.ts'
import { watchNewMemory } from './newMemory.ts'
import type { TimedMeasure } from './shell.ts'
import { median } from './store.ts'

const ROUNDS = 9
const WARM_UPS = 2
/** Reloads that follow a gesture end before the next one begins. */
const SETTLE_MS = 400
/** What a page reads in its first second would keep the main process from the next one, which a cold start never meets. */
const REST_MS = 2000
const DRAG_MOVES = 90
/** 60 frames a second, with room for what the clock rounds. */
const FRAME_MS = 17.5
/** The calendar opens at the current hour, and the morning holds the most. */
const BUSY_HOUR = 10
/** Years of data may cost half as much again, or what nobody notices. Beyond 100 ms no answer feels prompt, whatever the data. */
const anyData = { limit: 1.5, unnoticed: 50, longest: 100 }
const FIRST_SCRIPT_KB = 235
/** Until Today says what to do now, however much data there is. */
const START_MS = 200

/** Moves this process, and every application that it starts, to where it is that hour. */
function goWhereItIs(hour: number): void {
  const ahead = hour - new Date().getUTCHours()
  const east = ahead < -12 ? ahead + 24 : ahead
  // These names count westwards.
  process.env.TZ = `Etc/GMT${east > 0 ? '-' : '+'}${Math.abs(east)}`
}

type Subject = RunningApp & { readonly session: CDPSession; readonly newMemory: () => Promise<number> }
type Timing = { readonly wall: number; readonly cpu: number; readonly newMemory?: number }

const settle = () => setTimeout(SETTLE_MS)

/** Just enough to tick, to drag and to open. */
function almostNothing(now: Date): SampleRows {
  const at = (hour: number) => new Date(now.getFullYear(), now.getMonth(), now.getDate(), hour).toISOString()
  return {
    app_meta: [greeted(now), stateRow('habits_intro_seen', true)],
    habits: Array.from({ length: ROUNDS + WARM_UPS + 3 }, (_, index) => ({
      title: `Habit ${index}`,
      status: 'active',
      created_at: at(0),
    })),
    tasks: Array.from({ length: ROUNDS + WARM_UPS + 3 }, (_, index) => ({
      title: `Task ${index}`,
      category: 'Work',
      status: 'pending',
      created_at: at(0),
      updated_at: at(0),
    })),
    diary_entries: [{ content: '<p>Fine.</p>', entry_date: dayKey(now), created_at: at(0) }],
    goals: [{ id: 'goal', title: 'Goal', status: 'active', created_at: at(0) }],
    goal_phases: [{ id: 'phase', goal_id: 'goal', title: 'Milestone', status: 'pending', order_index: 0 }],
    goal_steps: Array.from({ length: ROUNDS + WARM_UPS + 3 }, (_, index) => ({
      goal_id: 'goal',
      phase_id: 'phase',
      title: `Step ${index}`,
      done: 0,
      order_index: index,
      created_at: at(0),
    })),
    notes: [writtenNote('Long note', 2, now), writtenNote('Short note', 2, now)],
    events: [{ title: 'Event', start_at: at(now.getHours()), end_at: at(now.getHours() + 1), all_day: 0 }],
  }
}

/** The time from the input event to the end of the frame that shows its answer. In text: it runs in the page. */
const untilPainted = ({
  name,
  event,
  shown,
}: Gesture) => `window.answered = new Promise((resolve, reject) => {
  let start
  addEventListener('${event}', ({ timeStamp }) => (start = timeStamp), { capture: true, once: true })
  const latest = performance.now() + 15_000
  const look = () => {
    if (performance.now() > latest) return reject(new Error('No answer: ${name}'))
    if (start === undefined || !(${shown})) return requestAnimationFrame(look)
    // The message is handled once the browser has drawn this frame.
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => resolve(performance.now() - start)
    port2.postMessage(null)
  }
  requestAnimationFrame(look)
}); undefined`

/** What the page's main thread has worked so far, in ms: a busy machine stretches the clock, not this. */
async function cpuTime({ session }: Subject): Promise<number> {
  const { metrics } = await session.send('Performance.getMetrics')
  return 1000 * metrics.find(({ name }) => name === 'TaskDuration')!.value
}

async function timeGesture(subject: Subject, gesture: Gesture, round: number): Promise<Timing> {
  const { page } = subject
  await gesture.prepare(page)
  await settle()
  const before = await cpuTime(subject)
  const memoryBefore = await subject.newMemory()
  await page.evaluate(untilPainted(gesture))
  await gesture.input(page, round)
  const wall = (await page.evaluate('window.answered')) as number
  const newMemory = (await subject.newMemory()) - memoryBefore
  return { wall, cpu: (await cpuTime(subject)) - before, newMemory }
}

const untilNextStep = `window.answered = new Promise((resolve) => {
  const look = () => {
    if (!document.querySelector('[data-tour="today-now"] h2')) return requestAnimationFrame(look)
    const { port1, port2 } = new MessageChannel()
    port1.onmessage = () => resolve(performance.now())
    port2.postMessage(null)
  }
  requestAnimationFrame(look)
}); undefined`

/** From the start of the page until it says what to do now. */
async function timeStart(subject: Subject): Promise<Timing> {
  const { page } = subject
  await page.evaluate("location.hash = '#/'")
  await setTimeout(REST_MS)
  const { identifier } = await page.evaluateOnNewDocument(untilNextStep)
  await page.reload()
  const wall = (await page.evaluate('window.answered')) as number
  // A new page counts its work from nothing.
  const cpu = await cpuTime(subject)
  await page.removeScriptToEvaluateOnNewDocument(identifier)
  return { wall, cpu }
}

const frameTimes = `{
  window.frames = []
  const count = (time) => { if (window.frames) { window.frames.push(time); requestAnimationFrame(count) } }
  requestAnimationFrame(count)
}`

/** The average frame while something is carried to and fro. */
async function timeDrag(subject: Subject, { name, prepare, handle, carried }: Drag): Promise<Timing> {
  const { page } = subject
  await prepare(page)
  await settle()
  const element = await page.waitForSelector(handle, { visible: true })
  await element!.evaluate((shown) => shown.scrollIntoView({ block: 'center' }))
  const box = await element!.boundingBox()
  const x = box!.x + box!.width / 2
  const y = box!.y + box!.height - 8
  const carry = (move: number) => page.mouse.move(x + 120 * Math.sin(move / 15), y + 60 * Math.sin(move / 9))
  await page.mouse.move(x, y)
  await page.mouse.down()
  for (let move = 0; move < 10; move++) await carry(move)
  if (!(await page.$(carried))) throw new Error(`Nothing was picked up: ${name}`)
  const before = await cpuTime(subject)
  await page.evaluate(frameTimes)
  for (let move = 10; move < DRAG_MOVES; move++) await carry(move)
  const frames = (await page.evaluate(
    '{ const { frames } = window; delete window.frames; frames }',
  )) as number[]
  const cpu = (await cpuTime(subject)) - before
  await page.keyboard.press('Escape')
  await page.mouse.up()
  const count = frames.length - 1
  return { wall: (frames.at(-1)! - frames[0]!) / count, cpu: cpu / count }
}

/** Both by turns, so that a busy moment of the machine meets both. */
async function compare(
  name: string,
  bounds: Pick<TimedMeasure, 'limit' | 'unnoticed' | 'longest'>,
  subjects: readonly [heavy: Subject, light: Subject],
  time: (subject: Subject, round: number) => Promise<Timing>,
): Promise<TimedMeasure> {
  const timings = subjects.map((): Timing[] => [])
  for (let round = 0; round < WARM_UPS + ROUNDS; round++)
    for (const [index, subject] of subjects.entries()) {
      const timing = await time(subject, round)
      if (round >= WARM_UPS) timings[index]!.push(timing)
    }
  const [value = 0, other = 0] = timings.map((list) => median(list.map(({ wall }) => wall)))
  const [cpu = 0, otherCpu = 0] = timings.map((list) => median(list.map((timing) => timing.cpu)))
  const newMemory = median(timings[0]!.map((timing) => timing.newMemory ?? 0))
  return {
    name,
    value,
    unit: 'ms',
    other,
    otherIs: 'next to no data',
    ratio: value / other,
    ...bounds,
    cpu,
    otherCpu,
    newMemory,
  }
}

/** What the window has to read before its first screen can be drawn. */
async function firstScript(page: Page): Promise<TimedMeasure> {
  await page.waitForFunction("performance.getEntriesByName('first-contentful-paint').length > 0")
  const paths = (await page.evaluate(`{
    const [drawn] = performance.getEntriesByName('first-contentful-paint')
    performance.getEntriesByType('resource')
      .filter(({ startTime }) => startTime < drawn.startTime)
      .map(({ name }) => new URL(name).pathname)
      .filter((path) => path.endsWith('.js'))
  }`)) as string[]
  const folder = fileURLToPath(new URL(`../../${process.env.PELLMORA_BUILD ?? 'dist'}/`, import.meta.url))
  const sizes = [...new Set(paths)].map((path) => gzipSync(readFileSync(join(folder, path))).length / 1000)
  const value = sizes.reduce((sum, size) => sum + size, 0)
  return {
    name: 'Script of the first screen',
    value,
    unit: 'kB',
    other: FIRST_SCRIPT_KB,
    otherIs: 'its limit',
    ratio: value / FIRST_SCRIPT_KB,
    longest: FIRST_SCRIPT_KB,
  }
}

async function start(rows: SampleRows): Promise<Subject> {
  const userData = mkdtempSync(join(tmpdir(), 'pellmora-bench-'))
  await fillStore(userData, rows)
  const app = await launchApp({ userData })
  const session = await app.page.createCDPSession()
  await session.send('Performance.enable', { timeDomain: 'threadTicks' })
  const close = async () => {
    await app.close()
    removeFolder(userData)
  }
  return { ...app, session, newMemory: await watchNewMemory(app.browser), close }
}

/**
 * The real application with years of data, beside the same with next to none. Needs a build. The words choose rows by
 * their names.
 */
export async function benchScreens(words: readonly string[] = []): Promise<TimedMeasure[]> {
  const isWanted = ({ name }: { readonly name: string }) =>
    words.length === 0 || words.some((word) => name.toLowerCase().includes(word))
  goWhereItIs(BUSY_HOUR)
  const now = new Date()
  const years = heavyUse(now)
  const opened = [writtenNote('Long note', 400, now), writtenNote('Short note', 2, now)]
  const heavy = await start({ ...years, notes: [...years.notes!, ...opened] })
  const light = await start(almostNothing(now))
  try {
    const measures = [await firstScript(light.page)]
    const start = { name: 'Today from the start of the page' }
    if (isWanted(start))
      measures.push(
        await compare(start.name, { longest: START_MS }, [heavy, light], (subject) => timeStart(subject)),
      )
    for (const gesture of gestures.filter(isWanted))
      measures.push(
        await compare(gesture.name, anyData, [heavy, light], (subject, round) =>
          timeGesture(subject, gesture, round),
        ),
      )
    for (const drag of drags.filter(isWanted))
      measures.push(
        await compare(
          `A frame while dragging ${drag.name}`,
          { longest: FRAME_MS },
          [heavy, light],
          (subject) => timeDrag(subject, drag),
        ),
      )
    return measures
  } finally {
    await heavy.close()
    await light.close()
  }
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href)
  benchScreens(process.argv.slice(2)).then(console.table, (error: unknown) => {
    console.error(error)
    process.exitCode = 1
  })
