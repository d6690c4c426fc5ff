/*
 * Runs a focus session from the mini window and watches the main page, which keeps the time,
 * writes the session and plays the cues. The tests share the application and the desktop, while
 * `mini` is set anew in each, because the window closes between them. The second test drags that
 * window along a computed path and checks where it lands.
 */
import { setTimeout as pause } from 'node:timers/promises'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openDesktop, type Desktop } from './desktop.ts'
import { eventually } from './eventually.ts'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp
let desktop: Desktop
let mini: Page

beforeAll(async () => {
  app = await launchApp()
  desktop = await openDesktop(app.display)
})
afterAll(async () => {
  desktop?.close()
  await app?.close()
})

const pressInMini = (name: string) => mini.locator(`::-p-aria([name="${name}"][role="button"])`).click()
/**
 * The first mm:ss in the window's text, or undefined while it shows none.
 */
const clock = () => mini.$eval('main', (window) => /\d\d:\d\d/.exec(window.textContent ?? '')?.[0])
const sessions = () =>
  app.page.evaluate(() =>
    window.AppBridge!.dbQuery('SELECT duration_minutes, interrupted, type FROM pomodoro_sessions'),
  )

/** Opens the tasks with a timer set to one minute, and writes down the first note of each cue. */
async function setUpOneMinute(): Promise<void> {
  await app.page.evaluate(() => {
    localStorage.setItem('focus_duration', '1')
    localStorage.setItem('focus_timeLeft', '60')
    localStorage.setItem('app-settings', JSON.stringify({ isMusicEnabled: false }))
    location.hash = '#/tasks'
  })
  // The settings must be stored before this reload, which starts the page with them; the listener
  // for the cues must come after it, since a reload would wipe it out.
  await app.page.reload()
  await app.page.waitForSelector('[aria-label="Quick add a task"]')
  await app.page.evaluate(() => {
    const heard: number[] = []
    Object.assign(window, { heard })
    const { start } = OscillatorNode.prototype
    let isSameCue = false
    // A cue starts several oscillators in one go. The first is noted, the flag silences the rest,
    // and a microtask lowers it again when the running code is done. The note is still played by
    // the original `start`.
    OscillatorNode.prototype.start = function (when) {
      if (!isSameCue) heard.push(Math.round(this.frequency.value))
      isSameCue = true
      queueMicrotask(() => (isSameCue = false))
      start.call(this, when)
    }
  })
}
const cues = () => app.page.evaluate(() => (window as unknown as { heard: number[] }).heard)
/** Hz of the notes with which start, pause, resume and end of a session begin. */
const wholeSession = [523, 1047, 784, 523]

test('a session is paused, resumed and finished from the mini window, and counts once', async () => {
  await setUpOneMinute()
  await app.page.evaluate(() => window.AppBridge!.invoke('test-mini-command', 'start'))
  await app.page.evaluate(() => window.AppBridge!.toggleMiniMode(true))
  mini = await app.windowPage('mini')

  await pressInMini('Pause')
  await mini.waitForSelector('[aria-label="Resume"]')
  const left = await clock()
  // Longer than a second, so a clock that was still running would show another time.
  await new Promise((resolve) => setTimeout(resolve, 1200))
  expect(await clock()).toBe(left)
  await pressInMini('Resume')
  await mini.waitForSelector('[aria-label="Pause"]')
  await eventually(async () => expect(await clock()).not.toBe(left))

  // Most of the minute passes at once for the page that keeps the time.
  await app.page.evaluate(() => {
    // Of the 60 seconds 53 pass at once, which leaves at most 7 to wait for.
    const now = Date.now
    Date.now = () => now() + 53_000
  })
  await mini.waitForSelector('::-p-text(1 min done)')
  expect(await mini.$$eval('button', (buttons) => buttons.map((button) => button.textContent))).toEqual([
    '',
    'Take a break',
    'Open app',
  ])
  // The mini window may show the end before the main one has written and played it.
  await eventually(async () =>
    expect(await sessions()).toEqual([{ duration_minutes: 1, interrupted: 0, type: 'focus' }]),
  )
  await eventually(async () => expect(await cues()).toEqual(wholeSession))

  await pressInMini('Open app')
  await app.page.waitForFunction(() => location.hash === '#/focus')
  // A second row or cue could come late. Polling would succeed at the first look and miss it, so
  // the test waits and then looks once.
  await new Promise((resolve) => setTimeout(resolve, 1500))
  expect(await sessions()).toHaveLength(1)
  expect(await cues()).toEqual(wholeSession)
  // The next test must not find the page that is still closing.
  await eventually(() => expect(mini.isClosed()).toBe(true))
})

test('the mini window hangs on the pointer that drags it', async () => {
  await app.page.evaluate(() => window.AppBridge!.toggleMiniMode(true))
  const place = async () => {
    const { x, y } = (await desktop.windows())['Pellmora Timer']!
    return { x, y }
  }
  // Until the window is on the desktop, `place` throws, and the look is repeated.
  await eventually(place)
  mini = await app.windowPage('mini')
  await mini.waitForSelector('main')
  const { x, y } = await place()
  const grip = [x + 40, y + 60] as const
  // Forty points, each 13 to the left of and 7 above the one before. The last is step 39, so the
  // whole way is 507 to the left and 273 up.
  const way = Array.from({ length: 40 }, (_, step) => [grip[0] - step * 13, grip[1] - step * 7] as const)
  // The button stays down after the last point; `letGo` releases it.
  const letGo = await desktop.drag(way)
  // Two equal positions 150 ms apart count as rest, but only far from the start, as a window that
  // has not yet begun to move stands still as well.
  const atRest = async () => {
    const before = await place()
    await pause(150)
    expect(await place()).toEqual(before)
    expect(before.x).toBeLessThan(x - 300)
  }
  await eventually(atRest)
  letGo()
  // Letting go must not shift the window: it ends exactly as far from its start as the pointer
  // travelled.
  await eventually(async () => expect(await place()).toEqual({ x: x - 39 * 13, y: y - 39 * 7 }))
})
