/*
 * Checks what becomes of the page's localStorage when it is full, when the processes are killed,
 * and when the display goes away. The tests share one folder of user data, and the later two
 * launch the app again on it to see what was kept. They depend on their order: each leaves a
 * running app in `app` for the next one, and the last is closed before the folder is removed.
 */
import { existsSync, mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'
import { browserOf, childrenOf, commandOf } from './processes.ts'

const userData = mkdtempSync(join(tmpdir(), 'pellmora-storage-'))
let app: RunningApp

beforeAll(async () => {
  app = await launchApp({ userData })
})
afterAll(async () => {
  await app?.close()
  removeFolder(userData)
})

test('full page storage is told, and a running session outlives it', async () => {
  const { page } = app
  await page.evaluate(() => {
    // Halves the size from 1,000,000 down to 1 and writes at each size until the storage refuses,
    // so that hardly a character is free at the end.
    for (let size = 1_000_000; size >= 1; size = Math.floor(size / 2))
      for (let part = 0; ; part++)
        try {
          localStorage.setItem(`filler-${size}-${part}`, 'x'.repeat(size))
        } catch {
          break
        }
    location.hash = '#/tasks'
  })
  await page.evaluate(() => window.AppBridge!.invoke('test-mini-command', 'start'))
  // The session begins while the storage is full, and its mode has to be stored all the same.
  await page.waitForFunction(() => localStorage.getItem('focus_mode') === 'running')
  await page.reload()
  await page.locator('::-p-text(Create a category)').click()
  await page.locator('[placeholder="e.g. Shopping"]').click()
  // Longer than what is set aside for the steps of a session.
  await page.keyboard.sendCharacter('x'.repeat(600))
  await page.locator('::-p-aria(Add category)').click()
  await page.waitForSelector('::-p-text(could not be kept)')
  expect(await page.$('::-p-text(Category created!)')).toBeNull()
  expect(await page.evaluate(() => localStorage.getItem('focus_mode'))).toBe('running')
})

test('a power cut takes no setting that is older than a moment', async () => {
  await app.page.evaluate(() => {
    localStorage.clear()
    localStorage.setItem('theme', 'light')
    // Set and taken away again, so that the removal has to outlive the cut as well and reads as
    // null afterwards.
    localStorage.setItem('task_windows', 'open')
    localStorage.removeItem('task_windows')
  })
  await pause(1000)
  // SIGKILL cannot be caught, so neither process can save anything on its way out.
  for (const id of [browserOf(app), app.processId]) process.kill(id, 'SIGKILL')
  await app.close()

  app = await launchApp({ userData })
  const kept = () =>
    app.page.evaluate(() => [localStorage.getItem('theme'), localStorage.getItem('task_windows')])
  expect(await kept()).toEqual(['light', null])
  expect(await app.page.$eval('html', (root) => root.dataset.theme)).toBe('light')
  // What is handed back once must not come back over later changes.
  await app.page.evaluate(() => localStorage.setItem('theme', 'dark'))
  await app.page.reload()
  expect(await kept()).toEqual(['dark', null])
  await app.close()
  expect(existsSync(join(userData, 'page-storage.json'))).toBe(false)
})

test('nor does the end of the desktop session, where the browser leaves in order', async () => {
  await app.close()
  app = await launchApp({ userData })
  const choose = (theme: string) => app.page.evaluate((name) => localStorage.setItem('theme', name), theme)
  await choose('dark')
  // The browser writes a first change soon, and the next ones up to a minute later.
  await pause(6000)
  await choose('light')
  await pause(1000)
  // The display is an Xvfb process that this test process started. Without it the app has to end
  // by itself, which `app.ended` waits for before the folder is used again.
  const displays = childrenOf({ processId: process.pid }).filter((id) => commandOf(id).startsWith('Xvfb'))
  for (const id of displays) process.kill(id)
  await app.ended
  await app.close()

  app = await launchApp({ userData })
  expect(await app.page.evaluate(() => localStorage.getItem('theme'))).toBe('light')
})
