import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import type { Row } from '@bridge/appBridge.ts'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp
const captureField = '[aria-label="Quick add a task"]'

const query = (sql: string): Promise<Row[]> =>
  app.page.evaluate((text) => window.AppBridge!.dbQuery(text) as Promise<Row[]>, sql)

/** The rows, once there are at least as many as awaited; writes end a moment after the screen has answered. */
async function rows(sql: string, least = 1): Promise<Row[]> {
  for (let tries = 0; tries < 100; tries++) {
    const found = await query(sql)
    if (found.length >= least) return found
    await new Promise((resolve) => setTimeout(resolve, 30))
  }
  throw new Error(`No answer to ${sql}`)
}

const press = (name: string) => app.page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
const textOf = (selector: string) =>
  app.page.$eval(selector, (element) => (element as HTMLInputElement).value ?? element.textContent)

async function openTasks(categories: readonly string[]): Promise<void> {
  await query('DELETE FROM tasks')
  await app.page.evaluate((names) => {
    const list = names.map((name) => ({ name, icon: 'lucide:Folder' }))
    localStorage.setItem('task_categories_v2', JSON.stringify(list))
    localStorage.setItem('task_categories_hidden_v1', '[]')
    localStorage.setItem('task_default_categories_pruned', 'true')
    localStorage.removeItem('tasks_capture_category')
    location.hash = '#/tasks'
  }, categories)
  await app.page.reload()
  await app.page.waitForSelector(captureField)
}

beforeAll(async () => {
  app = await launchApp()
})
afterAll(() => app?.close())
beforeEach(() => openTasks(['Work', 'Home']))

test('a typed thought is planned with Enter, once, and Shift puts it into today', async () => {
  const { page } = app
  await page.type(captureField, 'call mum tomorrow 6pm')
  expect(await textOf('[title="Due date found in your text"]')).toContain('Tomorrow · 6pm')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  await page.keyboard.type('water the plants for 15 min')
  await page.keyboard.down('Shift')
  await page.keyboard.press('Enter')
  await page.keyboard.up('Shift')

  const tasks = await rows('SELECT * FROM tasks ORDER BY title', 2)
  const sixTomorrow = new Date()
  sixTomorrow.setDate(sixTomorrow.getDate() + 1)
  sixTomorrow.setHours(18, 0, 0, 0)
  expect(tasks).toMatchObject([
    { title: 'call mum', category: 'Work', due_at: sixTomorrow.toISOString(), focus_date: null, priority: 0 },
    { title: 'water the plants', due_at: null, estimated_minutes: 15, is_today_focus: 1 },
  ])
  expect(await textOf(captureField)).toBe('')
})

test('text that names no possible date stays a title and breaks nothing', async () => {
  await app.page.type(captureField, 'in 99999999999 days at 99pm <b>')
  await app.page.keyboard.press('Enter')
  expect(await rows('SELECT title, due_at FROM tasks')).toEqual([
    { title: 'in 99999999999 days at 99pm <b>', due_at: null },
  ])
})

test('without a category the text waits until there is one', async () => {
  await openTasks([])
  const { page } = app
  await page.type(captureField, 'sort the photos')
  await page.keyboard.press('Enter')
  await page.waitForSelector('[role="dialog"]')
  expect(await textOf('[role="dialog"] h3')).toBe('Create your first category')
  expect(await textOf(captureField)).toBe('sort the photos')
  await page.keyboard.type('Family')
  await page.keyboard.press('Enter')
  await page.waitForSelector('[role="dialog"]', { hidden: true })
  await page.focus(captureField)
  await page.keyboard.press('Enter')
  expect(await rows('SELECT title, category FROM tasks')).toEqual([
    { title: 'sort the photos', category: 'Family' },
  ])
})

test('the New task dialog asks for an estimate and saves with Ctrl+Enter', async () => {
  const { page } = app
  await press('New task')
  await page.waitForSelector('[aria-label="Task title"]')
  await page.keyboard.type('Plan the garden')
  await page.locator('::-p-aria([name="Home"][role="radio"])').click()
  const save = async () => {
    await page.keyboard.down('Control')
    await page.keyboard.press('Enter')
    await page.keyboard.up('Control')
  }
  await save()
  await page.waitForSelector('::-p-text(A rough guess is fine.)')
  expect(await query('SELECT id FROM tasks')).toEqual([])

  // The chip keeps the focus; the key must save the form and neither press the chip nor start the focus timer.
  await page.locator('::-p-aria([name="45m"][role="radio"])').click()
  await save()
  expect(await rows('SELECT title, category, estimated_minutes, priority FROM tasks')).toEqual([
    { title: 'Plan the garden', category: 'Home', estimated_minutes: 45, priority: 0 },
  ])
  await page.waitForSelector('[role="dialog"]', { hidden: true })
  expect(await page.evaluate(() => location.hash)).toBe('#/tasks')
})

test('a deleted category comes back with Undo, in its place', async () => {
  const { page } = app
  const names = () =>
    page.evaluate(() =>
      (JSON.parse(localStorage.getItem('task_categories_v2') ?? '[]') as { name: string }[]).map(
        (c) => c.name,
      ),
    )
  await press('More options for Work')
  await page.locator('::-p-aria([name="Delete category"][role="menuitem"])').click()
  await page.waitForSelector('::-p-text(Category "Work" deleted.)')
  expect(await names()).toEqual(['Home'])
  await press('Undo')
  await page.waitForSelector('::-p-aria([name="More options for Work"])')
  expect(await names()).toEqual(['Work', 'Home'])
})

test('a deleted category leaves its tasks, and they do not bring it back', async () => {
  const { page } = app
  await page.type(captureField, 'Oil the bike')
  await page.keyboard.press('Enter')
  await rows('SELECT id FROM tasks')
  await press('More options for Work')
  await page.locator('::-p-aria([name="Delete category"][role="menuitem"])').click()
  await page.waitForSelector('::-p-text(1 task is in it. It keeps the details)')
  await press('Delete category')
  await page.waitForSelector('::-p-aria([name="More options for Work"])', { hidden: true })
  await page.reload()
  await page.waitForSelector('::-p-aria([name="More options for Home"])')
  expect(await page.$('::-p-aria([name="More options for Work"])')).toBeNull()
  expect(await query('SELECT category FROM tasks')).toEqual([{ category: 'Work' }])
})
