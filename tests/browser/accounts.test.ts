import { existsSync, mkdtempSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { mailedCode, newAccount, newEmail, theCloud } from '../cloud.ts'
import { fill, openPc, openSettings, press, seen, signIn } from './cloudPc.ts'
import { filesWith } from './filesWith.ts'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'

const titles = ({ page }: RunningApp) =>
  page.evaluate(async () => {
    const rows = await window.AppBridge!.dbQuery('SELECT title FROM tasks ORDER BY title')
    return (rows as { title: string }[]).map(({ title }) => title)
  })

const addTask = ({ page }: RunningApp, title: string) =>
  page.evaluate(
    (name) =>
      window.AppBridge!.dbQuery(
        "INSERT INTO tasks (id, title, status, created_at) VALUES (?, ?, 'pending', '2026-01-01')",
        [name, name],
      ),
    title,
  )

test('an account brings what one PC holds to the next, and a forgotten password is no end', async () => {
  const email = newEmail()
  const first = await openPc()
  await addTask(first, 'Water the ferns')
  await openSettings(first)
  await press(first, 'Create account')
  await fill(first, 'Email', email)
  await fill(first, 'Password', 'marigold')
  await first.page.keyboard.press('Enter')
  await first.page.waitForSelector('[aria-label="Digit 1 of 6"]:focus')
  await first.page.keyboard.type(await mailedCode(email))
  await seen(first, 'Your account is ready.')
  await press(first, 'Done')
  await first.page.waitForSelector('[aria-label^="Cloud sync: Saved to cloud"]')

  const second = await openPc()
  await openSettings(second)
  await press(second, 'Sign in')
  await press(second, 'Forgot password?')
  await fill(second, 'Email', email)
  await second.page.keyboard.press('Enter')
  await second.page.waitForSelector('[aria-label="Digit 1 of 6"]:focus')
  await second.page.keyboard.type(await mailedCode(email))
  await fill(second, 'New password', 'buttercup')
  await second.page.keyboard.press('Enter')
  await seen(second, 'Your password is changed.')
  await press(second, 'Done')
  await expect.poll(() => titles(second)).toEqual(['Water the ferns'])

  await press(second, 'Sign out')
  await press(second, 'Remove from this PC')
  await press(second, 'Remove and sign out')
  await seen(second, "This PC's copy was removed")
  expect(await titles(second)).toEqual([])
  expect(await second.page.$('[aria-label^="Cloud sync"]')).toBeNull()

  await signIn(second, email, 'buttercup')
  await expect.poll(() => titles(second)).toEqual(['Water the ferns'])
  await press(second, 'Sign out')
  await press(second, 'Keep data on this PC')
  await seen(second, 'Your data is still on this PC.')
  expect(await titles(second)).toEqual(['Water the ferns'])
})

test('no file holds a word of somebody who has removed their data and closed the application', async () => {
  const { email, password } = await newAccount()
  const userData = mkdtempSync(join(tmpdir(), 'pellmora-removed-'))
  onTestFinished(() => removeFolder(userData))
  const first = await openPc({ userData })
  await first.page.evaluate(() => {
    localStorage.setItem('user-profile', JSON.stringify({ name: 'Quillon Marsh' }))
    localStorage.setItem('focus_linked_task', JSON.stringify({ id: 't', title: 'Write to Quillon' }))
    localStorage.setItem('grove-card-profile', JSON.stringify(['card', 'Quillon Marsh', '']))
    localStorage.setItem('theme', 'light')
  })
  await first.page.reload()
  await signIn(first, email, password)
  await first.page.waitForSelector('[aria-label^="Cloud sync: Saved to cloud"]')
  await first.close()

  const again = await openPc({ userData })
  await openSettings(again)
  await again.page.waitForSelector('[aria-label^="Cloud sync: Saved to cloud"]')
  for (const name of ['Sign out', 'Remove from this PC', 'Remove and sign out']) await press(again, name)
  await seen(again, "This PC's copy was removed")
  await again.page.evaluate(() => (location.hash = '#/focus'))
  await again.page.waitForSelector('nav [aria-current="page"][href$="/focus"]')
  await seen(again, 'Start')
  expect(await again.page.evaluate(() => document.body.textContent)).not.toContain('Quillon')
  await again.close()
  expect([filesWith(userData, 'Quillon'), filesWith(userData, email)]).toEqual([[], []])

  // What belongs to the PC is still there, and back in the browser's own files after a start.
  const next = await openPc({ userData })
  expect(await next.page.evaluate(() => localStorage.getItem('theme'))).toBe('light')
  await next.close()
  expect(existsSync(join(userData, 'page-storage.json'))).toBe(false)
})

test('a newcomer signs in over the welcome screen, which keeps its keys to itself meanwhile, and goes on to Today', async () => {
  const app = await openPc({ newcomer: true })
  await press(app, 'Already use Pellmora? Sign in')
  await app.page.waitForSelector('input[type=email]:focus')
  await app.page.keyboard.press('Escape')
  await app.page.waitForSelector('input[type=email]', { hidden: true })
  await seen(app, 'Take the 2-minute tour')

  const { email, password } = await newAccount()
  await press(app, 'Already use Pellmora? Sign in')
  await fill(app, 'Email', email)
  await fill(app, 'Password', password)
  await app.page.keyboard.press('Enter')
  await seen(app, 'You are signed in.')
  await app.page.waitForSelector('::-p-text(Take the 2-minute tour)', { hidden: true })
  await app.page.keyboard.press('Escape')
  await app.page.waitForSelector('[role=dialog]', { hidden: true })
  expect(await app.page.evaluate(() => location.hash)).toMatch(/^(#\/)?$/)
})

test("without a keyring the account's row says why nobody stays signed in", async () => {
  const { url, key } = await theCloud()
  const app = await launchApp({ env: { PELLMORA_CLOUD_URL: url, PELLMORA_CLOUD_KEY: key } })
  onTestFinished(() => app.close())
  await openSettings(app)
  await seen(app, 'no unlocked keyring')
})

test('without a cloud nobody is invited to sign in', async () => {
  const app = await launchApp()
  onTestFinished(() => app.close())
  await openSettings(app)
  await seen(app, 'so there are no accounts')
  expect(await app.page.$('::-p-aria([name="Sign in"])')).toBeNull()
})
