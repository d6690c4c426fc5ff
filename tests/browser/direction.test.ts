import { afterAll, beforeAll, expect, test } from 'vitest'
import { eventually } from './eventually.ts'
import { launchApp, type RunningApp } from './launchApp.ts'

/** "Today we went to the sea with the whole family …", longer than any row. */
const hebrew = 'היום הלכנו לים עם כל המשפחה וחזרנו מאוחר בלילה אחרי שקיעה ארוכה '.repeat(4)

let app: RunningApp
beforeAll(async () => {
  app = await launchApp()
  await app.page.evaluate(async (title) => {
    const write = window.AppBridge!.dbQuery
    const day = '2026-01-01'
    await write(
      `INSERT INTO notes (id, title, plain_text, created_at, updated_at) VALUES ('n', ?, 'a', ?, ?)`,
      [title, day, day],
    )
    await write(
      `INSERT INTO diary_entries (id, title, entry_date, entry_type, created_at) VALUES ('d', ?, ?, 'free', ?)`,
      [title, day, day],
    )
    await write(
      `INSERT INTO tasks (id, title, is_today_focus, focus_date, due_at, created_at)
       VALUES ('t', ?, 1, date('now', 'localtime'), ?, ?)`,
      [title, day, day],
    )
  }, hebrew)
})
afterAll(() => app?.close())

/** Where words stand, and the edges of the box that holds their text. */
const placeOf = (pattern: RegExp) =>
  eventually(() =>
    app.page.evaluate((source) => {
      const texts = document.createTreeWalker(document.querySelector('main')!, NodeFilter.SHOW_TEXT)
      while (texts.nextNode()) {
        const text = texts.currentNode as Text
        const found = new RegExp(source).exec(text.data)
        if (!found) continue
        const range = new Range()
        range.setStart(text, found.index)
        range.setEnd(text, found.index + found[0].length)
        const { left, right } = range.getBoundingClientRect()
        const box = text.parentElement!.getBoundingClientRect()
        if (box.width > 0) return { left, right, box: { left: box.left, right: box.right } }
      }
      throw new Error('Not there yet')
    }, pattern.source),
  )

test.each([
  { screen: 'today', landmark: /Recent notes/ },
  { screen: 'notes', landmark: /Capture from anywhere/ },
  { screen: 'diary', landmark: /How was today/ },
  { screen: 'tasks', landmark: /Your progress/ },
])(
  'a long Hebrew title begins at the right of its row on $screen, and its beginning is seen',
  async ({ screen, landmark }) => {
    await app.page.evaluate((to) => void (location.hash = `#/${to === 'today' ? '' : to}`), screen)
    await placeOf(landmark)
    const { right, box } = await placeOf(/^היום/)
    expect(Math.abs(right - box.right)).toBeLessThan(2)
  },
)

test('a sentence of ours that begins with the title goes on to its right', async () => {
  const { left, box } = await placeOf(/Give it a new date/)
  expect(left).toBeGreaterThan((box.left + box.right) / 2)
})
