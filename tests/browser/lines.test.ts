/*
 * Types lines in quick succession into the fields that take one line at a time, and compares the
 * rows in the database with what was typed. The places run one after another in a single
 * application, launched with a write delay, so each run first clears its table and finally leaves
 * its route. In the middle a trigger refuses inserts, to see that refused lines return to their
 * field. The capture box, a window of its own, gets a shorter test.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Row } from '@bridge/appBridge.ts'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp

const query = (sql: string) =>
  app.page.evaluate((text) => window.AppBridge!.dbQuery(text) as Promise<Row[]>, sql)

beforeAll(async () => {
  app = await launchApp({ env: { PELLMORA_WRITE_DELAY: '150' } })
  const now = new Date().toISOString()
  // This note has to outlast the tests: one place opens it by its id, and the sorting needs
  // something in the inbox. The deletions and the lists of written lines therefore leave `Roof`
  // out.
  await query(`INSERT INTO notes (id, title, plain_text, inbox, created_at, updated_at)
    VALUES ('n', 'Roof', '', 1, '2024-01-01', '${now}')`)
  await query(`INSERT INTO goals (id, title, created_at) VALUES ('g', 'Move house', '${now}')`)
  await query(`INSERT INTO goal_phases (id, goal_id, title, order_index) VALUES ('p', 'g', 'Pack', 0)`)
  await app.page.evaluate(() => {
    localStorage.setItem('calendar_quick_kind', 'task')
    localStorage.setItem('task_categories_v2', JSON.stringify([{ name: 'Work', icon: 'lucide:Folder' }]))
  })
  // The rows and settings were written after the page had loaded; the reload lets it start with
  // them.
  await app.page.reload()
})
afterAll(() => app?.close())

type Place = {
  readonly name: string
  readonly route: string
  /** Opens what the field stands in. */
  readonly open?: string
  /**
   * The `aria-label` of the input, by which the test finds it.
   */
  readonly field: string
  readonly table: 'tasks' | 'notes' | 'labels' | 'goal_steps'
}

const places: readonly Place[] = [
  { name: 'the tasks page', route: '/tasks', field: 'Quick add a task', table: 'tasks' },
  { name: 'the card on Today', route: '/', field: 'New task', table: 'tasks' },
  { name: 'the calendar', route: '/calendar', field: 'Quick add', table: 'tasks' },
  { name: 'the notes', route: '/notes', field: 'Quick capture', table: 'notes' },
  {
    name: 'the labels of a note',
    route: '/notes?note=n',
    open: '::-p-aria([name="Labels"][role="button"])',
    field: 'New label',
    table: 'labels',
  },
  {
    name: 'the sorting of the inbox',
    route: '/notes',
    open: 'nav ::-p-aria([name="Sort"][role="button"])',
    field: 'New label',
    table: 'labels',
  },
  { name: "a goal's milestone", route: '/goals/g', field: 'New step', table: 'goal_steps' },
]

const go = (route: string) => app.page.evaluate((hash) => void (location.hash = hash), route)
/**
 * Enter is pressed between lines and not after the last. 'Buy bread', 'Call the bank', 'Ask' thus
 * sends two lines and leaves 'Ask' in the field.
 */
const write = async (page: Page, ...lines: readonly string[]) => {
  for (const [index, line] of lines.entries()) {
    if (index > 0) await page.keyboard.press('Enter')
    await page.keyboard.type(line)
  }
}

test.each(places)('quick lines in $name arrive in their order, and none is lost', async (place) => {
  const { page } = app
  const input = `input[aria-label="${place.field}"]`
  const enter = async () => {
    await go(place.route)
    if (place.open) await page.locator(place.open).click()
    await page.locator(input).click()
  }
  const shown = () => page.$eval(input, (field) => (field as HTMLInputElement).value)
  // Labels keep their text in another column than the other three tables.
  const name = place.table === 'labels' ? 'name' : 'title'
  await query(`DELETE FROM ${place.table} WHERE ${name} <> 'Roof'`)
  // Rows are listed by `rowid`, that is in the order in which they were inserted, so a line that
  // overtook another would show.
  const written = async () =>
    (await query(`SELECT ${name} AS line FROM ${place.table} ORDER BY rowid`))
      .map(({ line }) => line)
      .filter((line) => line !== 'Roof')

  await enter()
  await write(page, 'Buy bread', 'Call the bank', 'Ask')
  await expect.poll(written).toEqual(['Buy bread', 'Call the bank'])
  expect(await shown()).toBe('Ask')

  await query(
    `CREATE TRIGGER refuse BEFORE INSERT ON ${place.table} BEGIN SELECT RAISE(ABORT, 'disk full'); END`,
  )
  try {
    // ' Ada' continues the 'Ask' still in the field. 'Ask Ada' is sent and refused, 'Paint' stays
    // unsent, and after leaving and coming back the field must hold both as 'Ask Ada Paint'.
    await write(page, ' Ada', 'Paint')
    await go('/wellness')
    await page.waitForSelector('[role=alert]')
    await enter()
    await expect.poll(async () => (await shown()).trim()).toBe('Ask Ada Paint')
  } finally {
    // The database is shared, so a trigger left behind would refuse the lines of later tests, and
    // creating it again under the same name would fail.
    await query('DROP TRIGGER refuse')
  }
  // What came back is now one line, so a single Enter makes one row of it.
  await page.keyboard.press('Enter')
  await expect.poll(written).toEqual(['Buy bread', 'Call the bank', 'Ask Ada Paint'])
  // Setting the hash to the value it already has changes nothing; from here the next place is a
  // real change of route.
  await go('/wellness')
})

test('quick thoughts in the capture box become a note each', async () => {
  await query("DELETE FROM notes WHERE title <> 'Roof'")
  await app.page.evaluate(() => window.AppBridge!.invoke('test-show-capture'))
  const capture = await app.windowPage('capture')
  // The keys go to the focused element, so typing has to wait until the box has the focus.
  await capture.waitForSelector('textarea:focus')
  await write(capture, 'Buy bread', 'Call the bank', 'Ask')
  await expect
    .poll(() => query("SELECT title FROM notes WHERE title <> 'Roof' ORDER BY rowid"))
    .toEqual([{ title: 'Buy bread' }, { title: 'Call the bank' }])
  expect(await capture.$eval('textarea', (field) => field.value)).toBe('Ask')
})
