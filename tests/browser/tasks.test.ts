import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { Row, SqlValue } from '@bridge/appBridge.ts'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp

const query = (sql: string, params: readonly SqlValue[] = []): Promise<Row[]> =>
  app.page.evaluate(
    (text, values) => window.AppBridge!.dbQuery(text, values) as Promise<Row[]>,
    sql,
    params as SqlValue[],
  )

const localDay = (days = 0) => {
  const date = new Date()
  date.setDate(date.getDate() + days)
  return [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-')
}

/** Writes end a moment after the screen has answered. */
const expectRows = (sql: string) => expect.poll(() => query(sql))
const statuses = 'SELECT title, status FROM tasks ORDER BY title'
const completions = 'SELECT title, was_focus FROM task_completions ORDER BY title'

const press = (selector: string) => app.page.locator(selector).click()
const column = (title: string) => `[aria-label="Work tasks"] section[aria-label="${title}"]`
const card = (title: string) => `[role="listitem"][aria-label="${title}"]`

async function addTasks(titles: readonly string[], focusDay: string | null = null): Promise<void> {
  for (const [index, title] of titles.entries())
    await query(
      `INSERT INTO tasks (id, title, category, status, focus_date, created_at, updated_at)
       VALUES (?, ?, 'Work', 'pending', ?, ?, ?)`,
      [`t${index}`, title, focusDay, `2026-01-0${index + 1}T08:00:00.000Z`, new Date().toISOString()],
    )
}

async function openPage(): Promise<void> {
  await app.page.evaluate(() => {
    sessionStorage.clear()
    localStorage.removeItem('task_window_prefs_v2')
    location.hash = '#/tasks'
  })
  await app.page.reload()
  await app.page.waitForSelector('[data-tour="today-focus"]')
}

async function openBoard(): Promise<void> {
  await openPage()
  await press('main button[aria-label^="Work:"]')
  await app.page.waitForSelector(column('To do'))
}

beforeAll(async () => {
  app = await launchApp()
})
afterAll(() => app?.close())
beforeEach(async () => {
  await query('DELETE FROM tasks')
  await query('DELETE FROM task_completions')
})

test('a ticked focus task is logged once, and Undo takes both back', async () => {
  await addTasks(['Call the bank', 'Write the report'], localDay())
  await openPage()
  await press('[aria-label=\'Mark "Call the bank" done\']')
  await app.page.waitForSelector('::-p-text(Done: Call the bank. 1 to go.)')
  await expectRows(completions).toEqual([{ title: 'Call the bank', was_focus: 1 }])
  // The message about the coins may push this one away from under the pointer.
  await app.page.$eval('[data-toasts] ::-p-aria([name="Undo"][role="button"])', (button) =>
    (button as HTMLElement).click(),
  )
  await expectRows(completions).toEqual([])
  expect(await query(statuses)).toEqual([
    { title: 'Call the bank', status: 'pending' },
    { title: 'Write the report', status: 'pending' },
  ])
})

test('a card dropped on another column takes its status; on its own column nothing is written', async () => {
  await addTasks(['Call the bank'])
  await openBoard()
  const { mouse } = app.page
  const dragTo = async (title: string) => {
    // A dropped card still settles over its column and would take the next press.
    await app.page.waitForSelector('[class*="_lifted_"]', { hidden: true })
    const from = (await (await app.page.waitForSelector(card('Call the bank')))!.boundingBox())!
    const to = (await (await app.page.waitForSelector(column(title)))!.boundingBox())!
    await mouse.move(from.x + from.width - 40, from.y + from.height - 8)
    await mouse.down()
    await mouse.move(to.x + to.width / 2, to.y + to.height / 2, { steps: 12 })
    await mouse.up()
  }
  await dragTo('Done')
  await expectRows(statuses).toEqual([{ title: 'Call the bank', status: 'completed' }])
  await expectRows(completions).toEqual([{ title: 'Call the bank', was_focus: 0 }])
  await app.page.waitForSelector(`${column('Done')} ${card('Call the bank')}`)

  await dragTo('To do')
  await expectRows(statuses).toEqual([{ title: 'Call the bank', status: 'pending' }])
  await expectRows(completions).toEqual([])

  await query(`UPDATE tasks SET updated_at = 'untouched'`)
  await dragTo('To do')
  await new Promise((resolve) => setTimeout(resolve, 400))
  expect(await query('SELECT updated_at FROM tasks')).toEqual([{ updated_at: 'untouched' }])
})

test('keys on the buttons of a card press them and leave the card where it is', async () => {
  await addTasks(['Call the bank'])
  await openBoard()
  await app.page.focus(`${card('Call the bank')} [title="Change priority"]`)
  await app.page.keyboard.press('Enter')
  await expectRows('SELECT priority FROM tasks').toEqual([{ priority: 1 }])
  await app.page.focus(`${card('Call the bank')} [title="Mark done"]`)
  await app.page.keyboard.press('Space')
  await expectRows(statuses).toEqual([{ title: 'Call the bank', status: 'completed' }])
})

test('the keyboard carries a card to the next column', async () => {
  await addTasks(['Call the bank'])
  await openBoard()
  const { keyboard } = app.page
  await app.page.focus(card('Call the bank'))
  // What a screen reader hears says when the board is ready for the next key.
  await keyboard.press('Space')
  await app.page.waitForSelector('::-p-text(Over To do.)')
  await keyboard.press('ArrowRight')
  await app.page.waitForSelector('::-p-text(Over In progress.)')
  await keyboard.press('Space')
  await expectRows(statuses).toEqual([{ title: 'Call the bank', status: 'progress' }])
})

test('in a low window the end of a column is in sight', async () => {
  await addTasks(['Call the bank'])
  await app.page.setViewport({ width: 911, height: 512 })
  await openBoard()
  const end = await app.page.$eval(column('To do'), (box) => box.getBoundingClientRect().bottom)
  expect(end).toBeLessThan(512)
  await app.page.setViewport(null)
})

test('a double click completes one task, once', async () => {
  await addTasks(['Call the bank', 'Write the report'])
  await openBoard()
  await press('[aria-label="Work tasks"] [role="tab"][aria-label="List"]')
  const check = (await app.page.waitForSelector('[aria-label=\'Mark "Call the bank" done\']'))!
  await check.click({ count: 2, delay: 20 })
  await expectRows(completions).toEqual([{ title: 'Call the bank', was_focus: 0 }])
  await new Promise((resolve) => setTimeout(resolve, 500))
  expect(await query(statuses)).toEqual([
    { title: 'Call the bank', status: 'completed' },
    { title: 'Write the report', status: 'pending' },
  ])
})

test('a status that cannot be saved goes back and is told', async () => {
  await addTasks(['Call the bank'])
  await openBoard()
  await query(`CREATE TRIGGER full_disk BEFORE UPDATE ON tasks BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
  try {
    await press('[aria-label=\'Mark "Call the bank" done\']')
    await app.page.waitForSelector('::-p-text(Could not save the task.)')
    await app.page.waitForSelector(`${column('To do')} [aria-label='Mark "Call the bank" done']`)
  } finally {
    await query('DROP TRIGGER full_disk')
  }
  expect(await query(completions)).toEqual([])
})

test('at midnight an open page turns to the new day and offers what was left', async () => {
  await addTasks(['Call the bank'], localDay())
  // The clock stands a second before midnight until the old day has been seen, however long the page takes to open.
  const clock = await app.page.evaluateOnNewDocument(() => {
    const RealDate = Date
    const eve = new RealDate().setHours(23, 59, 59, 0)
    let released = Infinity
    const now = () => eve + Math.max(0, RealDate.now() - released)
    window.Date = class extends RealDate {
      constructor(...parts: [] | [number]) {
        super(...((parts.length === 0 ? [now()] : parts) as [number]))
      }
      static now = now
    } as DateConstructor
    window.addEventListener('release-clock', () => (released = RealDate.now()))
  })
  try {
    await openPage()
    await app.page.waitForSelector('::-p-text(1 more to finish)')
    await app.page.evaluate(() => window.dispatchEvent(new Event('release-clock')))
    await app.page.waitForSelector("::-p-text(1 task from your last focus list wasn't finished.)")
    await press('::-p-aria([name="Add it"][role="button"])')
    await expectRows('SELECT focus_date FROM tasks').toEqual([{ focus_date: localDay(1) }])
  } finally {
    await app.page.removeScriptToEvaluateOnNewDocument(clock.identifier)
  }
})
