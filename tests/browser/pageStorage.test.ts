import { existsSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { setTimeout as pause } from 'node:timers/promises'
import { expect, test } from 'vitest'
import { launchApp } from './launchApp.ts'
import { browserOf } from './processes.ts'

test('full page storage is told, and a running session outlives it', async () => {
  const app = await launchApp()
  const { page } = app
  try {
    await page.evaluate(() => {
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
  } finally {
    await app.close()
  }
})

test('a power cut takes no setting that is older than a moment', async () => {
  const userData = mkdtempSync(join(tmpdir(), 'pellmora-cut-'))
  try {
    const before = await launchApp({ userData })
    await before.page.evaluate(() => {
      localStorage.setItem('theme', 'light')
      localStorage.setItem('task_windows', 'open')
      localStorage.removeItem('task_windows')
    })
    await pause(1000)
    for (const id of [browserOf(before), before.processId]) process.kill(id, 'SIGKILL')
    await before.close()

    const after = await launchApp({ userData })
    const kept = () =>
      after.page.evaluate(() => [localStorage.getItem('theme'), localStorage.getItem('task_windows')])
    expect(await kept()).toEqual(['light', null])
    expect(await after.page.$eval('html', (root) => root.dataset.theme)).toBe('light')
    // What is handed back once must not come back over later changes.
    await after.page.evaluate(() => localStorage.setItem('theme', 'dark'))
    await after.page.reload()
    expect(await kept()).toEqual(['dark', null])
    await after.close()
    expect(existsSync(join(userData, 'page-storage.json'))).toBe(false)
  } finally {
    rmSync(userData, { recursive: true, force: true, maxRetries: 5, retryDelay: 100 })
  }
})
