import { expect, onTestFinished, test } from 'vitest'
import { mailedCode, newEmail } from '../cloud.ts'
import { fill, openPc, openSettings, press, seen, signIn } from './cloudPc.ts'
import { launchApp, type RunningApp } from './launchApp.ts'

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

test('a newcomer signs in over the welcome screen, which keeps its keys to itself meanwhile', async () => {
  const app = await openPc({ newcomer: true })
  await press(app, 'Already use Pellmora? Sign in')
  await app.page.waitForSelector('input[type=email]:focus')
  await app.page.keyboard.press('Escape')
  await app.page.waitForSelector('input[type=email]', { hidden: true })
  await seen(app, 'Take the 2-minute tour')
})

test('without a cloud nobody is invited to sign in', async () => {
  const app = await launchApp()
  onTestFinished(() => app.close())
  await openSettings(app)
  await seen(app, 'so there are no accounts')
  expect(await app.page.$('::-p-aria([name="Sign in"])')).toBeNull()
})
