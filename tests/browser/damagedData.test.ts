import { mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { afterAll, beforeAll, expect, onTestFinished, test } from 'vitest'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'

const folder = mkdtempSync(join(tmpdir(), 'pellmora-damaged-'))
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

const restoreFrom = async (content: unknown) => {
  const path = join(folder, 'backup.json')
  writeFileSync(path, JSON.stringify(content))
  await app.page.evaluate((answer) => window.AppBridge!.invoke('test-dialog-answer', answer), path)
  await app.page.locator('::-p-text(Restore a backup)').click()
}

test('data that cannot be opened is no empty app: it says so, and a backup brings everything back', async () => {
  const { page } = app
  await page.waitForSelector('::-p-text(Your data could not be opened)')
  await page.waitForSelector(`::-p-text(${join(folder, 'productivity.db')})`)

  await restoreFrom({ tables: { tasks: [{ id: 't' }] } })
  await page.waitForSelector('::-p-text(incomplete entry without a name)')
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

/** Started while another program held its file. */
async function heldApp(name: string, sql: string) {
  const userData = join(folder, name)
  mkdirSync(userData)
  const holder = new Database(join(userData, 'productivity.db'))
  holder.exec(sql)
  holder.exec('BEGIN EXCLUSIVE')
  const held = await launchApp({ userData, newcomer: true })
  onTestFinished(() => held.close())
  await held.page.waitForSelector('::-p-text(another program holds the file)')
  holder.exec('COMMIT')
  holder.close()
  return held.page
}

test.each([
  ['held', 'Try again'],
  ['no-backup-chosen', 'Restore a backup'],
])(
  'a file that another program holds is said in the window, and opens once that has let go: %s',
  async (name, button) => {
    const page = await heldApp(
      name,
      "CREATE TABLE labels (id TEXT PRIMARY KEY, name TEXT); INSERT INTO labels VALUES ('l', 'Here')",
    )
    await Promise.all([page.waitForNavigation(), page.locator(`::-p-text(${button})`).click()])
    expect(await page.evaluate(() => window.AppBridge!.dbQuery('SELECT name FROM labels'))).toEqual([
      { name: 'Here' },
    ])
  },
)

test('a restore over data that open again says first what it does to the cloud', async () => {
  const page = await heldApp(
    'synced',
    "CREATE TABLE sync_state (key TEXT PRIMARY KEY, value TEXT); INSERT INTO sync_state VALUES ('last_synced_at', '2026-01-01T08:00:00.000Z')",
  )
  await page.locator('::-p-text(Restore a backup)').click()
  await page.waitForSelector('::-p-text(your cloud copy and all your other devices go back)')
  await Promise.all([page.waitForNavigation(), page.locator('::-p-text(Cancel)').click()])
  expect(await page.$('::-p-text(Your data could not be opened)')).toBe(null)
})
