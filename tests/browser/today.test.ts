/*
 * Works the page at "#/" as a user would and checks what that leaves on the screen and in the
 * database. One launched app serves all the tests: the tasks are deleted before each of them,
 * while nothing here clears habits, notes or local storage. Each test calls openAt, which sets the
 * time zone and reloads, before it presses anything. Tasks go in by SQL, before that call or after
 * it.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { Row, SqlValue } from '@bridge/appBridge.ts'
import { zoneWhereItIs } from '../zoneWhereItIs.ts'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp

/**
 * Runs the SQL inside the page, over the bridge on its window. Text and values go as arguments,
 * since the function is serialised and cannot see the variables of the test.
 */
const query = (sql: string, params: readonly SqlValue[] = []): Promise<Row[]> =>
  app.page.evaluate(
    (text, values) => window.AppBridge!.dbQuery(text, values) as Promise<Row[]>,
    sql,
    params as SqlValue[],
  )
/** Writes end a moment after the screen has answered. */
const expectRows = (sql: string) => expect.poll(() => query(sql))
const press = (selector: string) => app.page.locator(selector).click()
const pressText = (text: string) => app.page.locator(`main ::-p-text(${text})`).click()
const pressButton = (name: string) => press(`::-p-aria([name="${name}"][role="button"])`)
const seen = (text: string) => app.page.waitForSelector(`::-p-text(${text})`)

/** A day of the page's own calendar. */
const dayFromNow = (days: number): Promise<string> =>
  app.page.evaluate((ahead) => {
    const date = new Date()
    // setDate carries over the end of a month: one day after 31 January is 1 February.
    date.setDate(date.getDate() + ahead)
    // Swedish dates read like 2026-01-31, in the page's time zone, where toISOString would give
    // the day in UTC.
    return date.toLocaleDateString('sv')
  }, days)

/** Opens the page where on earth it is that hour now. */
async function openAt(hour: number): Promise<void> {
  // The zone comes first, because dayFromNow asks the page which day it is there.
  await app.page.emulateTimezone(zoneWhereItIs(hour))
  const today = await dayFromNow(0)
  await app.page.evaluate((day) => {
    localStorage.setItem('arrival_last_day', day)
    location.hash = '#/'
  }, today)
  // A new hash alone loads nothing anew; the reload starts the page with the stored day and the
  // new zone.
  await app.page.reload()
  await app.page.waitForSelector('[data-tour="today-now"] h2')
}

const addTask = (id: string, title: string, focusDay: string | null = null) =>
  query(
    `INSERT INTO tasks (id, title, category, status, focus_date, created_at, updated_at)
     VALUES (?, ?, 'General', 'pending', ?, ?, ?)`,
    [id, title, focusDay, `2026-01-01T08:00:00.000Z`, new Date().toISOString()],
  )

beforeAll(async () => {
  app = await launchApp()
})
afterAll(() => app?.close())
beforeEach(() => query('DELETE FROM tasks'))

test('the day is planned, worked on and written down from one page', async () => {
  await addTask('bank', 'Call the bank')
  await openAt(10)
  await pressText('Call the bank')
  await seen('Add one more?')
  await pressButton('Undo')
  await pressButton("Pick today's three")
  // Each entry is both the step and its result: a date presses the task, null presses Undo. So the
  // task is picked, let go and picked again, and ends up planned for today.
  for (const focus_date of [await dayFromNow(0), null, await dayFromNow(0)]) {
    await (focus_date ? pressText('Call the bank') : pressButton('Undo'))
    await expectRows('SELECT focus_date FROM tasks').toEqual([{ focus_date }])
  }
  await seen('Your next task')

  await press('[aria-label="New task"]')
  await app.page.keyboard.type('dentist tomorrow 3pm')
  await seen('Tomorrow · 3pm')
  await app.page.keyboard.press('Enter')
  await seen('Task added.')
  const [dentist] = await query("SELECT title, due_at FROM tasks WHERE title LIKE 'dentist%'")
  // The time is read in the page's zone, as the test process may stand in another one.
  const due = await app.page.evaluate((time) => new Date(time).toLocaleString('sv'), String(dentist!.due_at))
  expect([dentist!.title, due]).toEqual(['dentist', `${await dayFromNow(1)} 15:00:00`])

  await press('::-p-aria([name="Note"][role="radio"])')
  await press('[aria-label="New note"]')
  await app.page.keyboard.type('Lighter boxes for the prints')
  await app.page.keyboard.press('Enter')
  await expectRows('SELECT title, inbox FROM notes').toEqual([
    { title: 'Lighter boxes for the prints', inbox: 1 },
  ])

  const finish = async () => {
    await press('[aria-label=\'Mark "Call the bank" done\']')
    await expectRows("SELECT status FROM tasks WHERE id = 'bank'").toEqual([{ status: 'completed' }])
    await seen("All done. That's a good day.")
  }
  await finish()
  await seen("That's everything you picked for today.")
  // Several Undo buttons can be there at once; the last in the document is taken.
  await (await app.page.$$('::-p-aria([name="Undo"][role="button"])')).at(-1)!.click()
  await expectRows("SELECT status FROM tasks WHERE id = 'bank'").toEqual([{ status: 'pending' }])
  await finish()
})

test('closing the day moves what the user keeps to tomorrow and lets go of the rest, until it is undone', async () => {
  await openAt(20)
  const today = await dayFromNow(0)
  // These come in after the page has opened, so it has to show them without a reload.
  await addTask('a', 'Write the report', today)
  await addTask('b', 'Sort the shelf', today)
  await seen('Sort the shelf')
  await pressButton('Close your day')
  await pressButton('Next')
  // A press on a task in the dialog takes it out: of two, one is left to move, which the next
  // button's name counts.
  await press('[role=dialog] ::-p-text(Sort the shelf)')
  await pressButton('Move 1 to tomorrow')
  await pressButton('Close the day')
  await seen('You can switch off now.')
  expect(await query('SELECT title, focus_date FROM tasks ORDER BY title')).toEqual([
    { title: 'Sort the shelf', focus_date: null },
    { title: 'Write the report', focus_date: await dayFromNow(1) },
  ])

  await pressButton('Undo')
  // DISTINCT gives a single row only if both tasks have the same date again.
  await expectRows('SELECT DISTINCT focus_date FROM tasks').toEqual([{ focus_date: today }])
  for (const name of ['Close your day', 'Next', 'Move 2 to tomorrow']) await pressButton(name)
  await seen('Done for today')
  // This Undo leads back to the step before, with both tasks still chosen.
  await pressButton('Undo')
  await pressButton('Move 2 to tomorrow')
  await pressButton('Close the day')
  await pressButton('Look again')
  await app.page.waitForSelector('::-p-aria([name="Close your day"][role="button"])')
})

test('cards that are moved and hidden stay so', async () => {
  await openAt(10)
  /** As they are seen, whichever column they stand in. */
  const cards = () =>
    app.page.$$eval('[data-card]', (found) =>
      found
        .map((card) => [getComputedStyle(card).order, card.getAttribute('data-card')])
        .toSorted(([a], [b]) => Number(a) - Number(b))
        .map(([, id]) => id),
    )
  await pressButton('Customize')
  await pressButton('Move Habits due today up')
  // The button went with its card into the other column, and the keyboard with it.
  await expect
    .poll(() => app.page.evaluate(() => document.activeElement?.ariaLabel))
    .toMatch(/Habits due today/)
  await pressButton('Hide Wellness')
  await seen('Hidden from your dashboard.')
  await pressButton('Done')
  await app.page.reload()
  await app.page.waitForSelector('[data-card]')
  // Read after a reload, so the arrangement must have been stored: habits lead, and wellness is
  // missing.
  expect(await cards()).toEqual(['habits', 'tasks', 'dailyProgress', 'goals', 'notes'])
})

test('a double click on the circle of a habit checks in that one, and does not take it back', async () => {
  await openAt(10)
  await query(
    "INSERT INTO habits (id, title, created_at) VALUES ('a', 'Walk', '2026-01-01'), ('b', 'Read', '2026-01-01')",
  )
  const circle = await app.page.waitForSelector('[aria-label="Check in Walk: Walk"]')
  // Both clicks go to the same spot. Were the list sorted in between, the second would land on the
  // other habit.
  await circle!.click({ count: 2, delay: 20 })
  const circles = () =>
    app.page.$$eval('[data-card="habits"] li button', (found) => found.map(({ ariaLabel }) => ariaLabel))
  // It keeps its place as long as the pointer is there.
  await expect.poll(circles).toEqual(['Undo check-in for Walk', 'Check in Read: Read'])
  await expectRows('SELECT habit_id FROM habit_logs').toEqual([{ habit_id: 'a' }])
  // Once the pointer has left, the habit that is done sinks below the open one.
  await app.page.mouse.move(640, 10)
  await expect.poll(circles).toEqual(['Check in Read: Read', 'Undo check-in for Walk'])

  // What to do now changes under the pointer, too.
  await (await seen('Check in'))!.click({ count: 2, delay: 20 })
  await expect.poll(circles).toEqual(['Undo check-in for Walk', 'Undo check-in for Read'])
})
