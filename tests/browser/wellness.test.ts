/*
 * Goes through the practices, the evening routine and the articles of the wellness page, and
 * checks the rows they leave. Every test starts on that page, freshly loaded, but the database is
 * shared and not emptied. The order therefore counts: the first test expects an empty wellness_log
 * before the second fills it, and the third expects its task to be the only one before the last
 * adds another.
 */
import { afterAll, beforeAll, beforeEach, expect, test } from 'vitest'
import { eventually } from './eventually.ts'
import { launchApp, type RunningApp } from './launchApp.ts'
import { installWitness } from './pageWitness.ts'

let app: RunningApp

beforeAll(async () => {
  app = await launchApp()
  // Registered once, this runs in every document loaded later, ahead of the page's own scripts.
  // The reload before each test is what brings window.witness into the page.
  await app.page.evaluateOnNewDocument(installWitness)
})
afterAll(() => app?.close())
beforeEach(async () => {
  await app.page.evaluate(() => (location.hash = '#/wellness'))
  await app.page.reload()
  await app.page.waitForSelector('::-p-text(Calm toolkit)')
})

const rows = (sql: string) => app.page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)
const press = (name: string) => app.page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
const dialog = (name: string) => app.page.waitForSelector(`::-p-aria([name="${name}"][role="dialog"])`)

test('an hour at the screen brings a break, which leads to its practice; leaving that counts nothing', async () => {
  const { page } = app
  await page.evaluate(() => (location.hash = '#/tasks'))
  await page.waitForSelector('::-p-text(New task)')
  // 55 goes past the 50 min that the message names.
  await page.evaluate(() => window.witness.workFor(55))
  await page.waitForSelector('::-p-text(50 min at the screen. Eye rest, about 2 min.)')
  await press('Start')
  await dialog('Eye rest')
  expect(await page.evaluate(() => location.hash)).toBe('#/wellness')
  // One Escape closes one thing.
  await page.keyboard.press('Escape')
  await eventually(async () => expect(await page.$('[role="dialog"]')).toBeNull())
  expect(await rows('SELECT * FROM wellness_log')).toEqual([])
})

test('a finished practice is counted on its tile; a good thing reaches the Diary', async () => {
  const { page } = app
  await page.locator('main ::-p-text(One good thing)').click()
  await dialog('One good thing')
  await page.keyboard.type('Rain on the')
  // Lets every insert into the diary fail until the trigger is dropped, so that the first Enter
  // meets a failed save.
  await rows(
    `CREATE TRIGGER full_disk BEFORE INSERT ON diary_entries BEGIN SELECT RAISE(FAIL, 'disk is full'); END`,
  )
  await page.keyboard.press('Enter')
  await page.waitForSelector('::-p-text(Could not save it to your Diary. Your words are still here.)')
  await rows('DROP TRIGGER full_disk')
  // Typed without a click into the field: the caret and the first words must have outlasted the
  // failure for the whole sentence to be saved.
  await page.keyboard.type(' roof')
  await page.keyboard.press('Enter')
  await page.waitForSelector('::-p-text(Saved to your Diary)')
  await page.waitForSelector('main ::-p-text(Done)')
  // One row, although Enter was pressed twice: the failed attempt was not counted.
  expect(await rows('SELECT kind FROM wellness_log')).toEqual([{ kind: 'gratitude' }])
  expect(await rows('SELECT entry_type, content FROM diary_entries')).toEqual([
    { entry_type: 'gratitude', content: '<p>Rain on the roof</p>' },
  ])
})

test('the evening routine plans tomorrow, comes back after the breathing and closes the day', async () => {
  const { page } = app
  await press('Evening routine now')
  await dialog('Evening routine')
  await page.keyboard.type('Call Ana')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Enter')
  await page.waitForSelector('::-p-text(1 thing saved for tomorrow)')
  // IS NOT NULL gives 1 for any date, so the check does not depend on the day it runs.
  expect(
    await rows('SELECT title, category, priority, focus_date IS NOT NULL AS planned FROM tasks'),
  ).toEqual([{ title: 'Call Ana', category: 'Inbox', priority: 1, planned: 1 }])
  await press('Breathe')
  await dialog('4-7-8 breathing')
  // Escape ends the breathing alone and leads back to the routine it was started from.
  await page.keyboard.press('Escape')
  await dialog('Evening routine')
  await press('Finish for tonight')
  await page.waitForSelector('::-p-text(Day closed. Tomorrow: Call Ana)')
})

test('an article keeps the place where it was left, and its small step becomes a task for today', async () => {
  const { page } = app
  const card = () => page.locator('::-p-aria([name="The Power of Deep Work"][role="button"])')
  await card().click()
  const text = await page.waitForSelector('article[aria-label="The Power of Deep Work"]')
  // The furthest scroll position is the full height less the visible one. With 3000 and 600 that
  // is 2400, so this goes to 1200, a progress of 0.5.
  await text!.evaluate((area) => area.scrollTo(0, (area.scrollHeight - area.clientHeight) / 2))
  await eventually(async () => expect(await text!.evaluate((area) => area.scrollTop)).toBeGreaterThan(0))
  // Left at once, before the place has been saved.
  await press('Library')
  await page.waitForSelector('::-p-text(Continue (1))')
  const progress = async () =>
    ((await rows('SELECT progress FROM article_state')) as { progress: number }[])[0]
  // One decimal place lets the progress be off by less than 0.05. The row may not be there at
  // first, hence the question mark.
  await eventually(async () => expect((await progress())?.progress).toBeCloseTo(0.5, 1))
  await card().click()
  await eventually(async () =>
    expect(await page.$eval('article[aria-label]', (area) => area.scrollTop)).toBeGreaterThan(100),
  )
  // The step stands at the article's end: who comes to it has read everything.
  await press('Add to today')
  await page.waitForSelector("::-p-text(Added to Today's Focus)")
  // The article is closed and opened again, to see that it still knows of its task.
  await press('Library')
  await card().click()
  await page.waitForSelector('::-p-text(Added to Tasks)')
})
