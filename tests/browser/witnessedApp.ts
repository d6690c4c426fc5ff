import { mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Page } from 'puppeteer-core'
import { expect } from 'vitest'
import { openDesktop, type Desktop } from './desktop.ts'
import { eventually } from './eventually.ts'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'
import { installWitness, recording } from './pageWitness.ts'
import type { RowAction } from './settingRows.ts'
import { openVirtualDisplay, type Display } from './virtualDisplay.ts'

export const folder = mkdtempSync(join(tmpdir(), 'pellmora-effects-'))
export let display: Display
export let app: RunningApp
export let page: Page
export let desktop: Desktop

/** As the page's clock has it. */
const clock = (hour: number, minutes = 0) => new Date(new Date().setHours(hour, minutes, 0, 0)).toISOString()
const today = () => new Date().toLocaleDateString('sv')

export const query = (sql: string, values: readonly string[] = []) =>
  page.evaluate((text, list) => window.AppBridge!.dbQuery(text, list), sql, values as string[])

/** One thing of each kind that reminders and counts speak of. */
async function seed(): Promise<void> {
  for (const table of ['tasks', 'task_completions', 'events', 'goals']) await query(`DELETE FROM ${table}`)
  await query(
    `INSERT INTO tasks (id, title, status, category, due_at, focus_date, is_today_focus, created_at, updated_at)
     VALUES ('due', 'Call the bank', 'pending', 'Work', ?, ?, 1, ?, ?)`,
    [clock(15, 45), today(), clock(9), clock(9)],
  )
  await query(
    `INSERT INTO tasks (id, title, status, category, created_at, updated_at)
     VALUES ('done', 'Water the fern', 'completed', 'Work', ?, ?)`,
    [clock(9), clock(12)],
  )
  await query(
    `INSERT INTO task_completions (id, task_id, title, completed_at) VALUES ('done today', 'done', 'Water the fern', ?)`,
    [clock(12)],
  )
  await query(
    `INSERT INTO tasks (id, title, status, category, focus_date, is_today_focus, created_at, updated_at)
     VALUES ('some day', 'Buy stamps', 'pending', 'Work', ?, 1, ?, ?)`,
    [today(), clock(9), clock(9)],
  )
  await query(`INSERT INTO events (id, title, start_at, end_at, created_at) VALUES ('tea', 'Tea', ?, ?, ?)`, [
    clock(16),
    clock(17),
    clock(9),
  ])
  await query(`INSERT INTO goals (id, title, status, created_at) VALUES ('sea', 'Swim', 'active', ?)`, [
    clock(9),
  ])
}

/** Begins afresh with these settings, as after a start. Finished tasks stay unless a row says otherwise. */
export async function begin(settings: object): Promise<void> {
  await seed()
  await page.evaluate(
    (text) => {
      // Without their stamp these settings would give way to those that the main process has kept.
      const changedAt = localStorage.getItem('app-settings-at')
      localStorage.clear()
      if (changedAt) localStorage.setItem('app-settings-at', changedAt)
      // The first visit to Habits opens a dialog, which holds keys back.
      localStorage.setItem('habits_intro_seen', 'true')
      localStorage.setItem('app-settings', text)
    },
    JSON.stringify({ autoDeleteDoneTasks: false, ...settings }),
  )
  await page.reload()
  await page.waitForSelector('[data-nav="tasks"]')
}

export const open = (route: string) => page.evaluate((hash) => void (location.hash = hash), `#${route}`)

export const look = <Answer>(question: () => Answer) => page.evaluate(question)
export const route = () => look(() => location.hash)

export async function change(row: string, act: RowAction): Promise<void> {
  await open(`/settings?row=${row}`)
  // The page follows the link, which moves the focus, and then shortens the address.
  await eventually(async () => expect(await route()).toBe('#/settings'))
  await act((await page.waitForSelector(`[data-setting="${row}"]`))!, page)
}

export const startSession = async (kind: 'focus' | 'break') => {
  await page.evaluate((command) => window.AppBridge!.invoke('test-mini-command', command), kind)
  await page.waitForSelector('[data-nav="focus"][data-live]')
}

export const focusSession = () => startSession('focus')

export const sidebar = () =>
  page.$eval('nav[aria-label="Main"]', (bar) =>
    bar.inert ? 'hidden' : bar.getBoundingClientRect().width > 150 ? 'wide' : 'rail',
  )

export const music = () =>
  look(() => {
    const player = window.witness.music
    return player && !player.paused ? Math.round(player.duration) : 'silence'
  })

export const ownMusic = {
  currentTrack: { id: 'river', name: 'River', type: 'file' },
  playlist: [
    { id: 'river', name: 'River', type: 'file', src: recording(60) },
    { id: 'harbour', name: 'Harbour', type: 'file', src: recording(90) },
  ],
}

export async function start(): Promise<void> {
  display = await openVirtualDisplay()
  app = await launchApp({ userData: folder })
  page = app.page
  desktop = await openDesktop(app.display)
  await page.evaluateOnNewDocument(installWitness)
}

export async function end(): Promise<void> {
  desktop?.close()
  await app?.close()
  display?.close()
  removeFolder(folder)
}
