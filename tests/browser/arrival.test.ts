import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { Row, SqlValue } from '@bridge/appBridge.ts'
import { launchApp, type RunningApp } from './launchApp.ts'
import { obeyMovedClock, sleepUntil } from './movedClock.ts'
import { watchNextUndo } from './toastCover.ts'

let app: RunningApp

const query = (sql: string, params: readonly SqlValue[] = []): Promise<Row[]> =>
  app.page.evaluate(
    (text, values) => window.AppBridge!.dbQuery(text, values) as Promise<Row[]>,
    sql,
    params as SqlValue[],
  )
const expectRows = (sql: string) => expect.poll(() => query(sql))
const sees = (text: string) => app.page.waitForSelector(`::-p-text(${text})`)
const keys = async (...names: readonly string[]) => {
  for (const name of names) await app.page.keyboard.press(name as 'Enter')
}
const press = (name: string) => app.page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
const type = (text: string) => app.page.keyboard.type(text)
const route = () => app.page.evaluate(() => location.hash)
const openPage = (hash: string) => app.page.evaluate((to) => void (location.hash = to), hash)

const screen = '[role="dialog"][aria-label="Start of your day"]'
const isGone = () => expect.poll(() => app.page.$(screen)).toBeNull()
const focusDays = 'SELECT id, focus_date FROM tasks ORDER BY id'

/** The user comes to the window at this moment. Storage stays as the visits before have left it. */
async function arriveAt(time: string): Promise<void> {
  await app.page.evaluate((moment) => {
    sessionStorage.setItem('clock', moment)
    location.hash = '#/tasks'
  }, time)
  await app.page.reload()
  await app.page.waitForSelector('[data-nav="tasks"]')
}

/** Any key ends the breath. */
async function breathe(): Promise<void> {
  await sees('Take one slow breath.')
  await keys('Space')
}

async function addTasks(focusDay: string | null): Promise<void> {
  for (const [index, title] of ['Call Ana', 'Draft', 'Read', 'Walk'].entries())
    await query(
      `INSERT INTO tasks (id, title, status, priority, focus_date, created_at, updated_at)
       VALUES (?, ?, 'pending', ?, ?, '2026-03-01T08:00:00.000Z', '2026-03-01T08:00:00.000Z')`,
      [`t${index}`, title, 2 - index, focusDay],
    )
}

beforeAll(async () => {
  app = await launchApp()
  await obeyMovedClock(app.page)
  await query(
    `UPDATE app_meta SET value = '{"welcomed":"2026-01-01","tour":"done"}' WHERE key = 'onboarding'`,
  )
})
afterAll(() => app?.close())
beforeEach(async () => {
  for (const table of ['tasks', 'task_completions', 'diary_entries', 'diary_vault'])
    await query(`DELETE FROM ${table}`)
  await app.page.evaluate(() => localStorage.clear())
})

test('a morning plans the day, once; hours later a chip leads back to it', async () => {
  await addTasks(null)
  await arriveAt('2026-03-10T08:30')
  await breathe()
  await sees('What matters today?')

  // A full list takes no fourth task, and a second press takes one back.
  await keys('1', '2', '4', '3', '4')
  await query(`CREATE TRIGGER full_disk BEFORE UPDATE ON tasks BEGIN SELECT RAISE(FAIL, 'disk is full'); END`)
  await keys('Enter')
  await sees('Could not save your list. Try again from Tasks.')
  await query('DROP TRIGGER full_disk')
  expect(await app.page.$$eval(`${screen} [aria-pressed="true"]`, (rows) => rows.length)).toBe(2)
  await keys('3', 'Enter')
  await isGone()
  const today = '2026-03-10'
  await expectRows(focusDays).toEqual([
    { id: 't0', focus_date: today },
    { id: 't1', focus_date: today },
    { id: 't2', focus_date: today },
    { id: 't3', focus_date: null },
  ])

  await arriveAt('2026-03-10T12:00')
  await press('Back to “Call Ana”')
  expect(await app.page.$(screen)).toBeNull()
  await expect.poll(route).toBe('#/focus')
  await app.page.waitForSelector('main ::-p-text(Call Ana)')

  // The PC has slept, and the window has stayed in front.
  for (const [time, sign] of [
    ['2026-03-10T14:30', 'mousemove'],
    ['2026-03-10T17:00', 'focus'],
  ] as const) {
    await keys('Escape')
    await expect.poll(() => app.page.$('[role="dialog"]')).toBeNull()
    await sleepUntil(app.page, time, sign)
    await press('Back to “Call Ana”')
    await app.page.waitForSelector('[role="dialog"]')
  }
})

test('a day with a plan begins with one of its tasks', async () => {
  await addTasks('2026-03-11')
  await arriveAt('2026-03-11T08:30')
  await sees('Take one slow breath.')
  // An impatient double click ends the breath and starts nothing.
  await app.page.mouse.click(640, 500, { count: 2 })
  await sees('Your day is set.')
  // Only three are offered.
  await keys('2', '4', 'Enter')
  await expect.poll(route).toBe('#/focus')
  await app.page.waitForSelector('main ::-p-text(Draft)')
})

test('after days away there is one thing to pick, and Escape leaves everything as it is', async () => {
  await addTasks(null)
  await app.page.evaluate(() => localStorage.setItem('arrival_last_active', '2026-03-07'))
  await arriveAt('2026-03-12T19:30')
  await breathe()
  await sees('Welcome back.')
  await keys('Enter')
  await sees('What is the one thing?')
  await keys('1', '2')
  expect(await app.page.$$eval(`${screen} [aria-pressed="true"]`, ([row]) => row?.textContent)).toContain(
    'Draft',
  )
  await keys('Escape')
  await isGone()
  // The keyboard goes on from the page.
  await app.page.waitForSelector('main:focus')
  expect(await query('SELECT id FROM tasks WHERE focus_date IS NOT NULL')).toEqual([])
  await arriveAt('2026-03-12T20:30')
  expect(await app.page.$(screen)).toBeNull()
})

test('the evening closes the day with its rows; a failed write keeps what was typed', async () => {
  await addTasks('2026-03-13')
  await arriveAt('2026-03-13T20:00')
  await breathe()
  await sees('Some days are for resting.')
  await app.page.locator(`${screen} ::-p-text(Draft)`).click()
  await sees('Back to the list')
  await app.page.locator(`${screen} input[type="text"]`).click()
  await type('Rain < sun')
  await query(
    `CREATE TRIGGER full_disk BEFORE INSERT ON diary_entries BEGIN SELECT RAISE(FAIL, 'disk is full'); END`,
  )
  await keys('Enter')
  await sees('Something went wrong closing the day. Try again from the Dashboard.')
  await query('DROP TRIGGER full_disk')
  expect(await app.page.evaluate(() => localStorage.getItem('dashboard_day_closed'))).toBeNull()

  const expectLetThrough = await watchNextUndo(app.page)
  await keys('Enter')
  await sees('Day closed. Rest well.')
  await isGone()
  // The screen in which it came has gone: a press is meant for the page.
  await expectLetThrough()
  expect(await query(focusDays)).toEqual(
    ['2026-03-14', null, '2026-03-14', '2026-03-14'].map((day, index) => ({
      id: `t${index}`,
      focus_date: day,
    })),
  )
  expect(await query('SELECT entry_type, entry_date, content FROM diary_entries')).toEqual([
    {
      entry_type: 'evening',
      entry_date: '2026-03-13',
      content: expect.stringContaining('<p>Rain &lt; sun</p>') as string,
    },
  ])
  expect(await app.page.evaluate(() => localStorage.getItem('dashboard_day_closed'))).toBe('2026-03-13')
})

test('an Enter that is meant for the breath closes no day that comes in its place', async () => {
  await addTasks('2026-03-15')
  await arriveAt('2026-03-15T20:00')
  await sees('Take one slow breath.')
  await app.page.evaluate(
    () =>
      new Promise<void>((resolve) => {
        const comes = new MutationObserver(() => {
          if (!document.body.innerText.includes('Close the day')) return
          comes.disconnect()
          const enter = { key: 'Enter', bubbles: true, cancelable: true }
          document.activeElement!.dispatchEvent(new KeyboardEvent('keydown', enter))
          resolve()
        })
        comes.observe(document.body, { childList: true, subtree: true })
      }),
  )
  await sees('Move these to tomorrow?')
  expect(await query("SELECT id FROM tasks WHERE focus_date <> '2026-03-15'")).toEqual([])
  await keys('Enter')
  await sees('Day closed. Rest well.')
})

test('a day that is closed after midnight is the one that ends, and its morning comes', async () => {
  await addTasks('2026-03-17')
  await arriveAt('2026-03-17T23:30')
  await breathe()
  await sees('Move these to tomorrow?')
  await keys('Escape')
  await isGone()

  await arriveAt('2026-03-18T00:30')
  await openPage('#/')
  await press('Close your day')
  await press('Next')
  await app.page.locator('[role="dialog"] ::-p-text(Walk)').click()
  await press('Move 3 to tomorrow')
  await press('Close the day')
  await sees('You can switch off now.')
  await openPage('#/wellness')
  await press('Evening routine now')
  await app.page.locator('[aria-label="Top 1 for tomorrow"]').click()
  await type('Buy bread')
  await keys('Enter', 'Enter')
  await sees('1 thing saved for tomorrow')
  expect(await query('SELECT title, focus_date FROM tasks ORDER BY title')).toEqual([
    { title: 'Buy bread', focus_date: '2026-03-18' },
    { title: 'Call Ana', focus_date: '2026-03-18' },
    { title: 'Draft', focus_date: '2026-03-18' },
    { title: 'Read', focus_date: '2026-03-18' },
    { title: 'Walk', focus_date: null },
  ])

  await arriveAt('2026-03-18T03:59')
  await openPage('#/')
  await sees('You can switch off now.')
  expect(await app.page.$(screen)).toBeNull()

  await arriveAt('2026-03-18T08:00')
  await breathe()
  await sees('Your day is set.')
  await sees('You picked this last night: Buy bread')
  await keys('Escape')
  await arriveAt('2026-03-18T20:00')
  await openPage('#/')
  await sees('Close your day')
})

test('a locked diary is asked for nothing, and opens once the day is closed', async () => {
  await query(
    `INSERT INTO diary_vault (id, salt_pin, wrapped_pin, salt_rec, wrapped_rec) VALUES ('v', 'a', 'b', 'c', 'd')`,
  )
  await arriveAt('2026-03-16T20:00')
  await breathe()
  await sees('Your diary is locked.')
  expect(await app.page.$(`${screen} input`)).toBeNull()
  await press('Close and open the Diary')
  await expect.poll(route).toContain('#/diary')
  expect(await query('SELECT id FROM diary_entries')).toEqual([])
})

test('lines for tomorrow wait for their writer through the night and the morning', async () => {
  const lines = () =>
    app.page.$$eval('[aria-label$="for tomorrow"]', (fields) =>
      fields.map((field) => (field as HTMLInputElement).value),
    )
  const openRoutine = async () => {
    await openPage('#/wellness')
    await press('Evening routine now')
    await app.page.waitForSelector('[aria-label="Top 1 for tomorrow"]')
  }
  await arriveAt('2026-03-20T23:30')
  await breathe()
  await keys('Escape')
  await openRoutine()
  await type('Buy bread')
  await keys('Enter')
  await type('Call the')
  await keys('Escape')

  await arriveAt('2026-03-21T00:30')
  await openRoutine()
  expect(await lines()).toEqual(['Buy bread', 'Call the', ''])
  await keys('Tab', 'End')
  await type(' bank')
  await sleepUntil(app.page, '2026-03-21T04:10')
  await type(' at nine')
  expect(await lines()).toEqual(['Buy bread', 'Call the bank at nine', ''])

  await arriveAt('2026-03-21T08:00')
  await breathe()
  await keys('Escape')
  await openRoutine()
  expect(await lines()).toEqual(['Buy bread', 'Call the bank at nine', ''])
  await keys('Enter', 'Enter', 'Enter')
  await sees('2 things saved for tomorrow')
  // The day that was meant has begun.
  expect(await query('SELECT title, focus_date FROM tasks ORDER BY title')).toEqual(
    ['Buy bread', 'Call the bank at nine'].map((title) => ({ title, focus_date: '2026-03-21' })),
  )
  await sees('Saved in Tasks')
})

test('the answer to the evening is given up only when its writer says so', async () => {
  await arriveAt('2026-03-22T20:00')
  await breathe()
  await app.page.locator(`${screen} input[type="text"]`).click()
  await type('Rain')
  await keys('Escape')
  await sees('Close without saving?')
  await keys('Enter')
  await type(' on the roof')
  await press("Write a line about who you're becoming")
  await press('Keep editing')
  expect(
    await app.page.$eval(`${screen} input[type="text"]`, (field) => (field as HTMLInputElement).value),
  ).toBe('Rain on the roof')
  await press('Skip Esc')
  await press('Discard')
  await isGone()
  expect(await route()).toBe('#/tasks')
})

test('a morning takes no letter from the text that was left open over night', async () => {
  await arriveAt('2026-03-23T22:00')
  await breathe()
  await keys('Escape')
  await openPage('#/notes')
  await press('New note')
  await type('Shopping')
  await app.page.waitForSelector('::-p-aria([name="Text"][role="textbox"])')
  await keys('Enter')
  await type('Milk, ')
  await sleepUntil(app.page, '2026-03-24T08:00')
  await type('eggs and 1 lemon')
  await expectRows('SELECT title, content FROM notes').toEqual([
    { title: 'Shopping', content: '<p>Milk, eggs and 1 lemon</p>' },
  ])
  // Its moment comes once nobody is writing.
  await app.page.locator('[data-nav="tasks"]').click()
  await sleepUntil(app.page, '2026-03-24T08:20')
  await sees('Take one slow breath.')
})
