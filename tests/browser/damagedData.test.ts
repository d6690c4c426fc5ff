/*
 * Starts the app on databases that it cannot use, and checks what the window says and what is left
 * on disk. The first two tests share one app on a damaged file and need their order: the second
 * restores a backup, after which the damage is gone. The last test gives each of its cases a
 * folder and an app of its own, with a file that another connection has locked.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import type { Page } from 'puppeteer-core'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'

const folder = mkdtempSync(join(tmpdir(), 'pellmora-damaged-'))
/**
 * The text is repeated over 8192 bytes, so the file has a size but no SQLite header.
 */
const damaged = Buffer.alloc(8192, 'not a database ')
let app: RunningApp

beforeAll(async () => {
  writeFileSync(join(folder, 'productivity.db'), damaged)
  app = await launchApp({ userData: folder, newcomer: true })
})
afterAll(async () => {
  await app?.close()
  removeFolder(folder)
})

const restoreFrom = async (content: unknown, page = app.page) => {
  const path = join(folder, 'backup.json')
  writeFileSync(path, JSON.stringify(content))
  // The path is handed over before the click, because the dialog takes its answer from there.
  await page.evaluate((answer) => window.AppBridge!.invoke('test-dialog-answer', answer), path)
  await page.locator('::-p-text(Restore a backup)').click()
}

test('a second start does not take the place of one that hangs, though nobody holds the data', async () => {
  process.kill(app.processId, 'SIGSTOP')
  // Runs even when an expectation fails. A stopped process could neither serve the next test nor
  // close.
  onTestFinished(() => void process.kill(app.processId, 'SIGCONT'))
  expect(await app.startAgain()).toBe(1)
  expect(app.log()).toContain('does not answer')
})

test('data that cannot be opened is no empty app: it says so, and a backup brings everything back', async () => {
  const { page } = app
  await page.waitForSelector('::-p-text(Your data could not be opened)')
  await page.waitForSelector(`::-p-text(${join(folder, 'productivity.db')})`)

  await restoreFrom({ tables: { tasks: [{ id: 't' }] } })
  await page.waitForSelector('::-p-text(incomplete entry without a name)')
  // A backup that is refused must leave the damaged file byte for byte as it was.
  expect(readFileSync(join(folder, 'productivity.db')).equals(damaged)).toBe(true)

  const task = { id: 't', title: 'Water the fern', category: 'Home', created_at: '2026-01-01T08:00:00.000Z' }
  await restoreFrom({
    tables: {
      tasks: [task],
      app_meta: [{ key: 'onboarding', value: '{"welcomed":"2020-01-01","tour":"done"}' }],
    },
    local: { theme: 'light' },
  })
  await page.waitForSelector('::-p-text(2 entries are back)')
  // After the restore the unreadable bytes must still exist under a new name, exactly once.
  const kept = readdirSync(folder).filter((name) => /^productivity\.damaged-.*\.db$/.test(name))
  expect(kept).toHaveLength(1)
  expect(readFileSync(join(folder, kept[0]!)).equals(damaged)).toBe(true)

  await page.locator('::-p-text(Open Pellmora)').click()
  await page.waitForSelector('[data-nav="tasks"]')
  expect(await page.evaluate(() => window.AppBridge!.dbQuery('SELECT title FROM tasks'))).toEqual([
    { title: 'Water the fern' },
  ])
  expect(await page.$eval('html', (root) => root.dataset.theme)).toBe('light')
})

const presses = {
  'Try again': (page: Page) => page.locator('::-p-text(Try again)').click(),
  'Restore a backup': async (page: Page) => {
    // The backup says Old where the held file says Here, so the query at the end would show if it
    // had been applied.
    await restoreFrom({ tables: { labels: [{ id: 'l', name: 'Old' }] } }, page)
    await page.waitForSelector('::-p-text(No backup was restored)')
    await page.locator('::-p-text(Open Pellmora)').click()
  },
}
test.each(Object.entries(presses))(
  'a file that another program holds is said in the window, and opens as it was once that has let go: %s',
  async (name, press) => {
    // The window shows its name, which must not read like a button.
    const userData = join(folder, String(name.length))
    // The names are 9 and 16 characters long, which gives each case its own folder.
    mkdirSync(userData)
    const holder = new Database(join(userData, 'productivity.db'))
    holder.exec(
      "CREATE TABLE labels (id TEXT PRIMARY KEY, name TEXT); INSERT INTO labels VALUES ('l', 'Here')",
    )
    // The row is committed before this lock is taken, so closing the holder frees the file without
    // losing it.
    holder.exec('BEGIN EXCLUSIVE')
    const { page, close } = await launchApp({ userData, newcomer: true })
    onTestFinished(close)
    await page.waitForSelector('::-p-text(another program holds the file)')
    holder.close()
    // The wait starts before the press, so that a quick navigation is not missed.
    await Promise.all([page.waitForNavigation(), press(page)])
    expect(await page.evaluate(() => window.AppBridge!.dbQuery('SELECT name FROM labels'))).toEqual([
      { name: 'Here' },
    ])
  },
)
