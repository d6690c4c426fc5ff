/*
 * Drives one running app through its page to check how toasts, dialogs and focus get along. A test
 * writes rows straight into the database, loads the page anew at a route, and then presses
 * controls by their accessible names. The tests share one app, one page and their storage, so each
 * clears the tables whose rows it counts on, and a trigger or a media setting is taken back before
 * the next test. The first group runs at two window sizes, and the later tests keep the viewport
 * that it left.
 */
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, beforeEach, describe, expect, test } from 'vitest'
import { eventually } from './eventually.ts'
import { launchApp, type RunningApp } from './launchApp.ts'
import { expectClearOfToasts, watchNextUndo } from './toastCover.ts'

let app: RunningApp
let page: Page

/**
 * The statement and its values travel as arguments, because the inner function runs in the browser
 * and sees no variable from here.
 */
const query = (sql: string, values: readonly string[] = []) =>
  page.evaluate((text, bound) => window.AppBridge!.dbQuery(text, bound), sql, values as string[])
/**
 * The locator waits until the button is there and can be clicked, so callers need no wait of their
 * own before a press.
 */
const press = (name: string) => page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
/**
 * A new hash alone loads nothing again. The reload makes the app start from the rows and the
 * storage as they are now, so write those before calling this.
 */
const open = async (route: string) => {
  await page.evaluate((hash) => {
    location.hash = hash
  }, `#/${route}`)
  await page.reload()
}

/**
 * This matches the start of a label, so a count of 2 would fit "Hour 20" as well. The hours used
 * here have two digits and fit one event each.
 */
const hour = (count: number) => `[data-item][aria-label^="Hour ${count}"]`

beforeAll(async () => {
  app = await launchApp()
  page = app.page
  // The first reload in `open` lets the app read these. "Work" is the category that the inserted
  // tasks carry and whose button the tests press.
  await page.evaluate(() => {
    const list = ['Work', 'Home'].map((name) => ({ name, icon: 'lucide:Folder' }))
    localStorage.setItem('task_categories_v2', JSON.stringify(list))
    localStorage.setItem('task_default_categories_pruned', 'true')
  })
})
// `app` is still undefined when the launch has failed, hence the question mark.
afterAll(() => app?.close())

describe.each([
  [1000, 700],
  [1280, 800],
])('at %i x %i a toast covers', (width, height) => {
  // The same ids, such as 't' and 'e18', are inserted again at the second size, so the rows of the
  // first have to be gone.
  beforeEach(async () => {
    await query('DELETE FROM tasks')
    await query('DELETE FROM events')
    await page.setViewport({ width, height })
  })

  // Returns once a toast that names the task is on the screen, so whatever follows is laid out
  // with that toast present.
  const captureTask = async (title: string) => {
    await page.locator('[aria-label="Quick add a task"]').fill(title)
    await page.keyboard.press('Enter')
    await page.waitForSelector(`[data-toasts] ::-p-text(${title})`)
  }

  test('no control of a dialog, whichever came first', async () => {
    await open('tasks')
    await captureTask('Water the plants')
    await captureTask('Call mum')
    // Here the toasts are up before the dialog. The save that fails further down brings one while
    // the dialog is already open.
    await press('New task')
    await page.waitForSelector('[role="dialog"] [aria-label="Task title"]')
    await expectClearOfToasts(page, '[role="dialog"]')

    // Each insert into tasks now fails, so "Create task" leaves the form open and raises an alert.
    // The trigger lives in the shared database and would break later tests if it stayed.
    await query(`CREATE TRIGGER refuse BEFORE INSERT ON tasks BEGIN SELECT RAISE(ABORT, 'disk full'); END`)
    // The keys go to whatever holds the focus, so this counts on the dialog having put it into the
    // title.
    await page.keyboard.type('Write the opening')
    await page.locator('::-p-aria([name="45m"][role="radio"])').click()
    await press('Create task')
    // Who presses its words goes on writing.
    await page.focus('[aria-label="Task title"]')
    await page.locator('[data-toasts] [role="alert"] > div').click()
    await page.waitForSelector('[aria-label="Task title"]:focus')
    await query('DROP TRIGGER refuse')
    await expectClearOfToasts(page, '[role="dialog"]')
    // The title has been filled in, so Cancel asks first and Discard gives the answer.
    await press('Cancel')
    await press('Discard')
    await page.waitForSelector('[role="dialog"]', { hidden: true })
  })

  const openList = async () => {
    await page.locator('main button[aria-label^="Work:"]').click()
    await page.locator('::-p-text(List)').click()
  }
  // The ids hold route and width, as in "tasks-1000-1", so none of the four runs ticks off a task
  // that an earlier one was paid for. The focus date is today in local time, which puts the tasks
  // among the cards of the day.
  test.each([
    ['a list', 'tasks', openList],
    ['the cards of a day', '', async () => {}],
  ])('no "Undo" that somebody reaches for over %s, when what it earned is told', async (_, route, enter) => {
    // Each task earns its coins once.
    for (const id of [1, 2, 3].map((at) => `${route}-${width}-${at}`))
      await query(
        `INSERT INTO tasks (id, title, category, status, focus_date, created_at)
         VALUES (?, 'Sort the shelf', 'Work', 'pending', date('now', 'localtime'), '2026-01-01')`,
        [id],
      )
    await open(route)
    await enter()
    await page.locator('[aria-label="Mark \\"Sort the shelf\\" done"]').click()
    const undo = (await page.waitForSelector('[data-toasts] ::-p-text(Undo)'))!
    // A toast that is still sliding in has no settled place to compare, so its animations have to
    // be over before the box is measured.
    await page.waitForFunction(
      (button) => button.closest('[role="status"]')!.getAnimations().length === 0,
      {},
      undo,
    )
    // Position and size are taken before the coins are told and compared exactly afterwards. A
    // shift of one pixel fails.
    const place = await undo.boundingBox()
    await page.waitForSelector('[data-toasts] ::-p-text(coins)')
    expect(await undo.boundingBox()).toEqual(place)
  })

  test('no chip of a minimised window', async () => {
    await query(
      `INSERT INTO tasks (id, title, category, status, created_at) VALUES ('t', 'Sort the shelf', 'Work', 'pending', '2026-01-01')`,
    )
    await open('tasks')
    await page.locator('main button[aria-label^="Work:"]').click()
    // Minimising leaves a chip of the window behind, and the toast of the next capture must keep
    // off it.
    await press('Minimize')
    await captureTask('Water the plants')
    await expectClearOfToasts(page, '[data-chip]')
  })

  test('not the card of a late event, and keeps to the lower edge over the events themselves', async () => {
    const day = new Date()
    for (let at = 18; at < 24; at++) {
      // The hour is local and is then written as UTC, so the day view shows it at that hour in
      // whatever zone the test runs. The last event goes from 23:00 to 23:45 and stays within the
      // day.
      const start = new Date(day.getFullYear(), day.getMonth(), day.getDate(), at)
      await query('INSERT INTO events (id, title, start_at, end_at, color) VALUES (?, ?, ?, ?, ?)', [
        `e${at}`,
        `Hour ${at}`,
        start.toISOString(),
        new Date(start.getTime() + 45 * 60_000).toISOString(),
        'blue',
      ])
    }
    await open('calendar')
    await page.locator('::-p-aria([name="Day"][role="radio"])').click()
    await page.waitForSelector(hour(23))
    // This brings the last event down to the lower edge, where the toasts are.
    await page.$eval(hour(23), (event) => event.scrollIntoView({ block: 'end' }))

    await page.focus(hour(20))
    await page.keyboard.press('Enter')
    await press('Delete')
    await page.waitForSelector('[data-toasts] ::-p-text(Undo)')
    // No card is open now, so the toasts keep their usual distance although events lie beneath
    // them.
    expect(await page.$eval('[data-toasts]', (toasts) => getComputedStyle(toasts).bottom)).toBe('24px')

    // The toast of the deletion is still wanted here: the card of this event opens while it is up.
    await page.focus(hour(23))
    await page.keyboard.press('Enter')
    await page.waitForSelector('[role="dialog"][aria-label="Hour 23"]')
    await expectClearOfToasts(page, '[role="dialog"]')
    await page.keyboard.press('Escape')
    await eventually(async () =>
      expect(await page.evaluate(() => document.activeElement?.getAttribute('aria-label'))).toContain(
        'Hour 23',
      ),
    )
  })
})

test('an "Undo" that has just come lets a press through, where little moves, too', async () => {
  await query('DELETE FROM tasks')
  await query(
    `INSERT INTO tasks (id, title, category, status, created_at) VALUES ('t', 'Sort it', 'Work', 'pending', '2026-01-01')`,
  )
  await page.emulateMediaFeatures([{ name: 'prefers-reduced-motion', value: 'reduce' }])
  await open('tasks')
  await page.locator('main button[aria-label^="Work:"]').click()
  await page.locator('::-p-text(List)').click()
  // The watch has to be in place before the task is ticked off, or the first moments of the "Undo"
  // would be missed.
  const expectLetThrough = await watchNextUndo(page)
  await page.locator('[aria-label="Mark \\"Sort it\\" done"]').click()
  await expectLetThrough()
  // An empty list ends the emulation, so the next tests run with normal motion.
  await page.emulateMediaFeatures([])
})

test('a form saved by a double press stays closed, with one row', async () => {
  await query('DELETE FROM events')
  await open('calendar')
  const titles = async () => {
    const rows = (await query('SELECT title FROM events ORDER BY title')) as { readonly title: string }[]
    return rows.map(({ title }) => title)
  }

  await press('New')
  await page.waitForSelector('[role="dialog"] [aria-label="Title"]')
  await page.keyboard.type('By Enter')
  // Both at once: a busy machine would make two presses of a double one.
  await Promise.all([page.keyboard.press('Enter'), page.keyboard.press('Enter')])
  await eventually(async () => expect(await titles()).toEqual(['By Enter']))
  await page.waitForSelector('[role="dialog"]', { hidden: true })

  await press('New')
  await page.waitForSelector('[role="dialog"] [aria-label="Title"]')
  await page.keyboard.type('By click')
  const add = await page.waitForSelector('::-p-aria([name="Add"][role="button"])')
  // Both clicks go to the same point, so the second may meet whatever stands there once the form
  // has closed.
  await add!.click({ count: 2 })
  // SQLite's default order compares bytes, which puts "E" (69) before "c" (99). The full list also
  // catches a second "By Enter" that was written late.
  await eventually(async () => expect(await titles()).toEqual(['By Enter', 'By click']))
  await page.waitForSelector('[role="dialog"]', { hidden: true })
})

test('a dialog gives the focus back with a ring only when a key has closed it', async () => {
  await open('calendar')
  const isRingedAfter = async (close: () => Promise<void>) => {
    await press('New')
    await page.waitForSelector('[role="dialog"] [aria-label="Title"]:focus')
    // Both runs press a key before they close the dialog, so the way of closing is the one thing
    // that differs.
    await page.keyboard.press('Tab')
    await close()
    await page.waitForSelector('[role="dialog"]', { hidden: true })
    // `$eval` throws when nothing matches, so this also fails if the focus has not come back to a
    // button of the page.
    return page.$eval('main button:focus', (button) => button.matches(':focus-visible'))
  }
  expect(await isRingedAfter(() => page.mouse.click(8, 400))).toBe(false)
  expect(await isRingedAfter(() => page.keyboard.press('Escape'))).toBe(true)
})

/**
 * Moves the page's clock on by 1,200,000 ms, which is 20 minutes and as long as the session set up
 * below still has to run. It is over at once, and the offer to review the parked thought can be
 * pressed. The shift lasts until the page is loaded again.
 */
async function reviewParked(): Promise<void> {
  await page.evaluate(() => {
    const now = Date.now
    Date.now = () => now() + 1_200_000
  })
  await page.locator('::-p-text(25 minutes of focus)').hover()
  await press('Review')
}
/**
 * Noon on 11 March 2025 in local time, as months count from zero.
 */
const earnBadge = () =>
  query(
    `INSERT INTO task_completions (id, task_id, title, completed_at) VALUES ('done', 'task', 'Call Jo', ?)`,
    [new Date(2025, 2, 11, 12).toISOString()],
  )

// Each `go` tries to lead away from a half-filled form by another road. What must follow is the
// same for all three: the question comes up, and staying keeps both the text and the route.
test.each([
  ['the page before', () => page.goBack()],
  ['a new badge', () => earnBadge().then(() => press('See it'))],
  ['what was parked in a session that ends', reviewParked],
])('%s takes no filled form along', async (_name, go) => {
  await page.evaluate(
    (endsAt) => {
      const session = { focus_mode: 'running', focus_isActive: 'true', focus_endTime: endsAt }
      const parked = JSON.stringify([{ id: 'thought', text: 'Buy bread', at: Date.now() }])
      for (const [key, value] of Object.entries({ ...session, focus_parking_lot: parked }))
        localStorage.setItem(key, value)
    },
    String(Date.now() + 1_200_000),
  )
  // The reload lets the app pick up the session that was just stored.
  await open('tasks')
  // Going to the goals by a press adds a step to the history, so `goBack` has "#/tasks" to return
  // to.
  await page.locator('[data-nav="goals"]').click()
  await press('New goal')
  await page.waitForSelector('[role="dialog"] [aria-label="Goal title"]:focus')
  await page.keyboard.type('Hike the coast path')
  await go()
  await press('Keep editing')
  await page.waitForSelector('::-p-text(Close without saving?)', { hidden: true })
  expect(await page.$eval('[aria-label="Goal title"]', (field) => (field as HTMLInputElement).value)).toBe(
    'Hike the coast path',
  )
  expect(await page.evaluate(() => location.hash)).toBe('#/goals')

  // The same way out once more, now with the other answer: the route changes and the form is gone.
  await page.goBack()
  await press('Discard')
  await page.waitForFunction(() => location.hash === '#/tasks')
  await page.waitForSelector('[aria-label="Goal title"]', { hidden: true })
})
