import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp

beforeAll(async () => {
  app = await launchApp()
  await app.page.evaluate(async () => {
    const today = new Date().toLocaleDateString('sv')
    await window.AppBridge!.dbQuery(
      `INSERT INTO tasks (id, title, category, status, estimated_minutes, focus_date, created_at, updated_at)
       VALUES ('draft', 'Write the draft', 'Work', 'pending', 45, '${today}', '${today}', '${today}')`,
    )
    // Otherwise the rehearsed page of the habits opens a dialog of its own.
    localStorage.setItem('habits_intro_seen', 'true')
    location.hash = '#/tasks'
  })
  await app.page.reload()
})
afterAll(() => app?.close())

const press = (name: string) => app.page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
const focusOnDraft = () => app.page.locator('main ::-p-aria([name="Focus"][role="button"])').click()

test("a task's focus button leads to a session of its own length, and never into a second one", async () => {
  const { page } = app
  await focusOnDraft()
  await page.waitForSelector('::-p-aria([name="Before you start"][role="dialog"])')
  await page.keyboard.press('Enter')
  await page.waitForSelector('::-p-aria([name="Pause"][role="button"])')
  const textOf = (label: string) => page.$eval(`section[aria-label="${label}"]`, (card) => card.textContent)
  expect(await textOf('Task')).toContain('Write the draft')
  expect(await textOf('Timer')).toContain('Focusing')
  expect(await textOf('Timer')).toMatch(/4[45]:\d\d/)

  await page.evaluate(() => (location.hash = '#/tasks'))
  await focusOnDraft()
  await page.waitForSelector('::-p-text(A session is already running. Finish or stop it first.)')
  expect(await page.$('[role="dialog"]')).toBeNull()

  await press('End')
  await page.waitForSelector('::-p-aria([name="Start focus"][role="button"])')
  await page.reload()
  await page.waitForSelector('::-p-aria([name="Start focus"][role="button"])')
  expect(await page.$('[role="dialog"]')).toBeNull()
})

test('the button that chose a task by keyboard has the focus again', async () => {
  const { page } = app
  await press('Unlink task')
  const choose = await page.waitForSelector('::-p-aria([name="Choose a task"][role="button"])')
  await choose!.focus()
  await page.keyboard.press('Enter')
  await page.waitForSelector('[aria-label="Search your tasks"]:focus')
  for (const key of ['Tab', 'Enter'] as const) await page.keyboard.press(key)
  await expect.poll(() => page.evaluate(() => document.activeElement?.textContent)).toBe('Change task')
})

test('another session type asks before it ends the session', async () => {
  const { page } = app
  const selected = () => page.$eval('[role="tab"][aria-selected="true"]', (tab) => tab.textContent)
  await press('Start focus')
  await page.waitForSelector('::-p-aria([name="Before you start"][role="dialog"])')
  await page.keyboard.press('Enter')
  await page.waitForSelector('::-p-aria([name="Pause"][role="button"])')

  await page.locator('::-p-aria([name="Long break"][role="tab"])').click()
  await press('Keep going')
  await page.waitForSelector('::-p-aria([name="Pause"][role="button"])')
  expect(await selected()).toBe('Focus')

  await page.locator('::-p-aria([name="Long break"][role="tab"])').click()
  await press('End and switch')
  await page.waitForSelector('::-p-aria([name="Start break"][role="button"])')
  expect(await selected()).toBe('Long break')
  expect(await page.$eval('[aria-label="Timer"]', (timer) => timer.textContent)).toContain('15:00')
})

test("after a break a task without an estimate gets the length of a session, not the break's", async () => {
  const { page } = app
  await page.evaluate(async () => {
    await window.AppBridge!.dbQuery('UPDATE tasks SET estimated_minutes = 0')
    location.hash = '#/tasks'
  })
  await page.reload()
  await focusOnDraft()
  await page.waitForSelector('::-p-aria([name="Before you start"][role="dialog"])')
  expect(await page.$eval('[aria-label="Timer"]', (timer) => timer.textContent)).toContain('25:00')
})

/** Opens a page twenty minutes before the end of a session. */
async function openInSession(hash: string): Promise<void> {
  await app.page.evaluate(
    (address, endsAt) => {
      location.hash = address
      localStorage.setItem('focus_mode', 'running')
      localStorage.setItem('focus_isActive', 'true')
      localStorage.setItem('focus_endTime', endsAt)
    },
    hash,
    String(Date.now() + 1_200_000),
  )
  await app.page.reload()
}
const passSession = () =>
  app.page.evaluate(() => {
    const now = Date.now
    Date.now = () => now() + 1_200_000
  })

test('a session that ends while a note is written takes no letter and starts nothing', async () => {
  const { page } = app
  await page.evaluate(() =>
    window.AppBridge!.dbQuery("INSERT INTO notes (id, title, content) VALUES ('n', 'Log', '<p></p>')"),
  )
  await openInSession('#/notes?note=n')
  await page.locator('.ProseMirror').click()
  const written = () => page.$eval('.ProseMirror', (text) => text.textContent)
  let typed = ''
  const type = async (words: string) => {
    await page.keyboard.type(words)
    typed += words
  }
  await passSession()
  while (!(await page.$('::-p-text(Done for now)'))) await type('on and on ')
  await type('to the end')
  expect(await written()).toBe(typed)
  expect(await page.evaluate(() => localStorage.getItem('focus_mode'))).toBe('completed')
  const isInSight = await page.$eval('.ProseMirror p', (line) => {
    const { left, top } = line.getBoundingClientRect()
    return line.contains(document.elementFromPoint(left + 4, top + 8))
  })
  expect(isInSight).toBe(true)

  await page.keyboard.press('Escape')
  await page.waitForSelector('::-p-text(Done for now)', { hidden: true })
  await type(', and further')
  expect(await written()).toBe(typed)
})

test('a session that ends over a form covers neither its line nor its buttons', async () => {
  const { page } = app
  await page.setViewport({ width: 1000, height: 700 })
  await openInSession('#/tasks')
  await press('New task')
  await page.waitForSelector('::-p-text(Create task)')
  await page.keyboard.type('Call the framer')
  await passSession()
  await page.waitForSelector('::-p-text(Done for now)')
  const covered = await page.$$eval('[data-dialog] :is(input, button)', (controls) =>
    controls
      .filter((control) => control.checkVisibility())
      .filter((control) => {
        const { left, right, top, bottom } = control.getBoundingClientRect()
        const met = document.elementFromPoint((left + right) / 2, (top + bottom) / 2)
        return met?.closest('[role="dialog"]') !== control.closest('[role="dialog"]')
      })
      .map((control) => control.ariaLabel ?? control.textContent),
  )
  expect(covered).toEqual([])
  await page.locator('::-p-text(Not sure)').click()
  await page.keyboard.down('Control')
  await page.keyboard.press('Enter')
  await page.keyboard.up('Control')
  await page.waitForSelector('::-p-text(Create task)', { hidden: true })
  expect(await page.evaluate(() => localStorage.getItem('focus_mode'))).toBe('completed')
})

test('at the end of a session neither its reward nor an answer moves what comes next', async () => {
  const { page } = app
  await page.setViewport({ width: 1280, height: 900 })
  await page.evaluate(() =>
    localStorage.setItem('focus_linked_task', JSON.stringify({ id: 'draft', title: 'Write the draft' })),
  )
  await openInSession('#/tasks')
  await page.waitForSelector('main ::-p-text(Write the draft)')
  // In the first frame in which it can be seen: a screen that is rehearsed may hold a dialog, too.
  const watched = page.waitForFunction(
    () => document.querySelector<HTMLElement>('[role="dialog"]')?.offsetHeight || false,
  )
  await passSession()
  const height = () => page.$eval('[role="dialog"]', (card) => (card as HTMLElement).offsetHeight)
  const atFirst = await (await watched).jsonValue()
  await page.waitForSelector('[role="dialog"] ::-p-text(XP)')
  expect(await height()).toBe(atFirst)

  await press("Yes, it's done")
  await page.waitForSelector('[role="dialog"] ::-p-text(is done.)')
  expect(await height()).toBe(atFirst)
  await press('Undo')
  await page.waitForSelector('[role="dialog"] ::-p-text(Did you finish)')
  expect(await page.evaluate(() => localStorage.getItem('focus_linked_task'))).toContain('draft')
})
