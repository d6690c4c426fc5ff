import { afterAll, beforeAll, expect, test } from 'vitest'
import type { Row } from '@bridge/appBridge.ts'
import { launchApp, type RunningApp } from './launchApp.ts'

let app: RunningApp

const query = (sql: string) =>
  app.page.evaluate((text) => window.AppBridge!.dbQuery(text) as Promise<Row[]>, sql)
const ledger = () =>
  query("SELECT source, source_id, coins FROM reward_ledger WHERE source <> 'badge' ORDER BY seq")
const hasStarted = async () => (await query("SELECT key FROM reward_meta WHERE key = 'freezes'")).length

beforeAll(async () => {
  app = await launchApp()
})
afterAll(() => app?.close())

test('a finished task pays once, and an undone one pays back', async () => {
  const { page } = app
  // Only work from then on is paid.
  await expect.poll(hasStarted).toBe(1)
  const made = new Date(Date.now() - 3_600_000).toISOString()
  await query(`INSERT INTO tasks (id, title, category, status, created_at, updated_at)
    VALUES ('draft', 'Write the draft', 'Work', 'pending', '${made}', '${made}')`)
  await page.evaluate(() => {
    // The header tells what a hidden sidebar cannot.
    localStorage.setItem('app-settings', JSON.stringify({ sidebar: { mode: 'auto' } }))
    location.hash = '#/tasks'
  })
  await page.reload()
  const coins = (count: number) => page.waitForSelector(`header [aria-label^="${count} coins, level 1"]`)

  await page.locator('[aria-label^="Work: "]').click()
  await page.locator('[aria-label="Work tasks"] [aria-label^="Mark "]').click()
  await page.waitForSelector('::-p-text(+4 coins for a task)')
  await coins(4)
  expect(await ledger()).toEqual([{ source: 'task', source_id: 'draft', coins: 4 }])

  await page.reload()
  await coins(4)
  expect(await ledger()).toHaveLength(1)

  await query("DELETE FROM task_completions WHERE task_id = 'draft'")
  await coins(0)
  expect(await ledger()).toEqual([
    { source: 'task', source_id: 'draft', coins: 4 },
    { source: 'reverse', source_id: 'task:draft', coins: -4 },
  ])
})
