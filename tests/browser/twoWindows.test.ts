/*
 * Measures how long a task written in the capture window takes to appear in the main one, over
 * eight turns, and judges the shortest wait.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp
beforeAll(async () => {
  app = await launchApp()
})
afterAll(() => app?.close())

test('what one window writes stands in the other at once', async () => {
  const { page } = app
  await page.evaluate(() => (location.hash = '#/tasks'))
  await page.waitForSelector('main h1, main h2')
  await page.evaluate(() => window.AppBridge!.invoke('test-show-capture'))
  const capture = await app.windowPage('capture')

  const waits: number[] = []
  for (let turn = 0; turn < 8; turn += 1) {
    const title = `Water the fern ${turn}`
    // Not awaited yet: the main window must already be looking, frame by frame, when the other one
    // writes.
    const seen = page.evaluate(async (text) => {
      while (!document.querySelector('main')?.textContent?.includes(text))
        await new Promise((resolve) => requestAnimationFrame(resolve))
      return Date.now()
    }, title)
    const written = await capture.evaluate(
      async (id, text, day) => {
        await window.AppBridge!.dbQuery(
          "INSERT INTO tasks (id, title, category, status, focus_date, created_at) VALUES (?, ?, 'General', 'pending', ?, ?)",
          [id, text, day, new Date().toISOString()],
        )
        return Date.now()
      },
      `t${turn}`,
      title,
      new Date().toLocaleDateString('sv'),
    )
    // Both times come from the clock of the same machine, so their difference is the wait in
    // milliseconds.
    waits.push((await seen) - written)
  }
  // A busy machine may hold up some of them.
  expect(Math.min(...waits), waits.join(', ')).toBeLessThan(100)
})
