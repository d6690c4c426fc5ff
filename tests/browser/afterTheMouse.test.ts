import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp

beforeAll(async () => {
  app = await launchApp()
})
afterAll(() => app?.close())

const query = (sql: string) => app.page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
const press = (name: string) => app.page.locator(`::-p-aria([name="${name}"])`).click()
const open = (route: string) => app.page.evaluate((hash) => void (location.hash = hash), route)
const type = (words: string) => app.page.keyboard.type(words, { delay: 15 })
const gone = (selector: string) => app.page.waitForSelector(selector, { hidden: true })

test('whoever has ticked a task with the mouse scrolls with the space bar', async () => {
  const today = new Date().toISOString()
  for (const title of ['Ring Ada', 'Ring Bo', 'Ring Cy'])
    await query(`INSERT INTO tasks (id, title, status, focus_date, created_at, updated_at)
      VALUES ('${title}', '${title}', 'pending', date('now', 'localtime'), '${today}', '${today}')`)
  await open('/')
  await press('Mark "Ring Ada" done')
  // While the row leaves, and once it is gone.
  await app.page.keyboard.press('Space')
  await gone('::-p-aria([name="Mark \\"Ring Ada\\" done"])')
  for (const _ of [1, 2, 3]) await app.page.keyboard.press('Space')
  await expect
    .poll(() => app.page.evaluate(() => document.querySelector('main')!.scrollTop))
    .toBeGreaterThan(0)
  await expect
    .poll(() => query("SELECT title FROM tasks WHERE status = 'completed'"))
    .toEqual([{ title: 'Ring Ada' }])

  // The keyboard goes on from there, and from row to row.
  await app.page.keyboard.press('Tab')
  await expect
    .poll(() => app.page.evaluate(() => document.activeElement?.ariaLabel))
    .toBe('Mark "Ring Bo" done')
  await app.page.keyboard.press('Space')
  await expect
    .poll(() => app.page.evaluate(() => document.activeElement?.ariaLabel))
    .toBe('Mark "Ring Cy" done')
})

test('a sentence goes on after a press beside it', async () => {
  await open('/diary?new=free')
  await app.page.waitForSelector('.ProseMirror')
  await app.page.locator('.ProseMirror').click()
  await type('I want to die.')
  // It stays, and leaves the caret where it is.
  await app.page.locator('::-p-aria([name="Low"][role="radio"])').click()
  await type(' Ada knows.')
  // It goes away.
  await press('Hide this')
  await gone('::-p-aria([name="Hide this"])')
  await app.page.keyboard.press('Space')
  await new Promise((resolve) => setTimeout(resolve, 1100))
  await type(' She comes at six.')
  await expect
    .poll(() => query('SELECT content, mood_score FROM diary_entries'))
    .toEqual([{ content: '<p>I want to die. Ada knows. She comes at six.</p>', mood_score: 2 }])
})

test.each<[route: string, search: string, found: string]>([
  ['/notes', 'Search all notes and labels', 'section mark'],
  ['/diary', 'Search diary', 'aside ::-p-text(Quince jam)'],
])(
  'a search on %s keeps its words when what it found is pressed and somebody types',
  async (route, search, found) => {
    const now = new Date().toISOString()
    await query(`INSERT OR IGNORE INTO notes (id, title) VALUES ('quince', 'Quince jam')`)
    await query(`INSERT OR IGNORE INTO diary_entries (id, title, entry_date, entry_type, created_at, updated_at)
    VALUES ('quince', 'Quince jam', date('now', 'localtime'), 'free', '${now}', '${now}')`)
    await open(route)
    const field = await app.page.waitForSelector(`[aria-label="${search}"]`)
    await field!.click()
    await type('quince')
    await app.page.locator(found).click()
    await type('x')
    expect(await field!.evaluate((input) => (input as HTMLInputElement).value)).toBe('quince')
  },
)

test('letters go on in no text behind a dialog', async () => {
  await open('/notes?note=quince')
  await app.page.locator('.ProseMirror').click()
  await type('Two pounds')
  await app.page.locator('[aria-label^="Sketch: draw"]').click()
  await app.page.locator('[role=dialog] canvas').click()
  await type('x')
  expect(await app.page.$eval('.ProseMirror', (text) => text.textContent)).toBe('Two pounds')
})
