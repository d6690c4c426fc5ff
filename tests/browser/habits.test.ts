import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp
beforeAll(async () => {
  app = await launchApp()
  await app.page.evaluate(() => (location.hash = '#/habits'))
})
afterAll(() => app?.close())

const press = async (name: string) => {
  const button = await app.page.waitForSelector(`::-p-aria([name="${name}"][role="button"])`)
  await button!.click()
}
const rows = (sql: string) => app.page.evaluate((text) => window.AppBridge!.dbQuery(text), sql)

test('a habit is built from the library, checked in, undone, paused and resumed', async () => {
  const { page } = app
  await press('Close')
  await press('Build my first habit')
  await press('Read Read 1 page')
  await press('Back')
  await (await page.waitForSelector('[aria-label="Color amber"]'))!.click()
  await press('Next')
  await press('Next')
  await press('Next')
  await press('Start this habit')
  await expect
    .poll(() => rows('SELECT title, tiny_version, cue, cue_type, color, is_replacement FROM habits'))
    .toEqual([
      {
        title: 'Read',
        tiny_version: 'Read 1 page',
        cue: 'get into bed',
        cue_type: 'after',
        color: 'amber',
        is_replacement: 0,
      },
    ])

  await press('Check in Read')
  await expect.poll(() => rows('SELECT kind FROM habit_logs')).toEqual([{ kind: 'done' }])
  await press('Undo Read')
  await expect.poll(() => rows('SELECT kind FROM habit_logs')).toEqual([])

  await press('More for Read')
  await (await page.waitForSelector('::-p-text(Pause habit)'))!.click()
  await expect.poll(() => rows('SELECT status FROM habits')).toEqual([{ status: 'paused' }])
  await (await page.waitForSelector('::-p-text(Paused)'))!.click()
  await press('Resume')
  await expect
    .poll(() => rows('SELECT status, paused_at FROM habits'))
    .toEqual([{ status: 'active', paused_at: null }])
})

test('a bad habit is stored only as what replaces it', async () => {
  const { page } = app
  await press('New habit')
  await (await page.waitForSelector('::-p-text(Break a bad habit)'))!.click()
  await (await page.waitForSelector('[placeholder="scroll my phone in bed"]'))!.type('scroll my phone in bed')
  await page.keyboard.press('Enter')
  await (await page.waitForSelector('[placeholder="Or write your own"]'))!.type('Read 1 page in bed')
  await page.keyboard.down('Control')
  await page.keyboard.press('Enter')
  await page.keyboard.up('Control')
  await expect
    .poll(() => rows('SELECT title, cue, cue_type, color FROM habits WHERE is_replacement = 1'))
    .toEqual([
      { title: 'Read 1 page in bed', cue: 'scroll my phone in bed', cue_type: 'urge', color: 'violet' },
    ])
  expect(await page.evaluate(() => location.hash)).toBe('#/habits')
})

test('the form of a habit that another PC deletes stays until its writer gives it up', async () => {
  const { page } = app
  await rows(
    "INSERT INTO habits (id, title, status, created_at) VALUES ('gone', 'Stretch', 'active', '2026')",
  )
  await page.waitForSelector('main ::-p-text(Stretch)')
  await page.evaluate(() => (location.hash = '#/habits/gone'))
  await press('Edit')
  await page.waitForSelector('[role="dialog"] input:focus')
  await page.keyboard.type('Touch my toes')
  await rows("DELETE FROM habits WHERE id = 'gone'")
  await press('Keep editing')
  await page.keyboard.down('Control')
  await page.keyboard.press('Enter')
  await page.keyboard.up('Control')
  await page.waitForSelector('::-p-text(Could not save that.)')
  expect(await page.$eval('[role="dialog"] input', (field) => field.value)).toBe('Touch my toes')
})
