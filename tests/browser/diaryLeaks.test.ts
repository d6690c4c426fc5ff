/*
 * Searches the disk for what a diary may leave behind once the app has closed. The first test runs
 * the app twice on one data folder: first to write, protect and change the PIN, then over browser
 * files planted between the two runs. The second test crashes a page and looks for a dump in a
 * config folder of its own.
 */
import { mkdirSync, mkdtempSync, readdirSync, readFileSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { expect, onTestFinished, test } from 'vitest'
import { filesWith } from './filesWith.ts'
import { launchApp, removeFolder, type RunningApp } from './launchApp.ts'

const press = ({ page }: RunningApp, name: string) =>
  page.locator(`::-p-aria([name="${name}"][role="button"])`).click()

/**
 * Leaves the diary only after the expected message has appeared, and returns when the field is
 * gone. The next step then starts from a diary page that is opened anew.
 */
async function checkIn({ page }: RunningApp, words: string, saved: string): Promise<void> {
  await page.evaluate(() => (location.hash = '#/diary?new=checkin'))
  await page.locator('::-p-aria([name="Title"])').fill(`${words} title`)
  await page.locator('::-p-aria([name="A few words"])').fill(words)
  await page.waitForSelector(`::-p-text(${saved})`)
  await page.evaluate(() => (location.hash = '#/tasks'))
  await page.waitForFunction(() => !document.querySelector('[aria-label="A few words"]'))
}

async function typePin({ page }: RunningApp, pin: string, fields: readonly string[]): Promise<void> {
  for (const field of fields) await page.locator(`::-p-aria([name="${field}"])`).fill(pin)
  await page.keyboard.press('Enter')
}

test('no file holds a word of a protected diary or its PIN, and what older starts left goes', async () => {
  const userData = mkdtempSync(join(tmpdir(), 'pellmora-leaks-'))
  onTestFinished(() => removeFolder(userData))
  // The first word is written before the diary is protected and the second one after. The first
  // PIN is replaced by the second, and neither the old nor the new one may be found.
  const secrets = ['Quittenbaum', 'Mirabellengarten', '90417263', '58203941']

  const app = await launchApp({ userData })
  await checkIn(app, 'Quittenbaum', 'Saved')
  await app.page.evaluate(() => (location.hash = '#/diary'))
  await press(app, 'Protect')
  await press(app, 'Choose a PIN')
  await typePin(app, '90417263', ['PIN', 'Repeat PIN'])
  await app.page.locator('::-p-text(I saved my recovery code)').click()
  await press(app, 'Done')
  await press(app, 'Privacy settings')
  await typePin(app, '58203941', ['New PIN', 'Repeat'])
  await app.page.waitForSelector('::-p-text(PIN changed)')
  await press(app, 'Close')
  await checkIn(app, 'Mirabellengarten', 'Saved, encrypted')
  // The search comes after closing, so what the app writes or removes on its way out is covered
  // too.
  await app.close()
  for (const secret of secrets) expect(filesWith(userData, secret)).toEqual([])

  const profile = join(userData, 'browser', 'Default')
  const preferences = join(profile, 'Preferences')
  const read = () => JSON.parse(readFileSync(preferences, 'utf8')) as Record<string, unknown>
  // Switches the setting on by hand, so the check at the end shows that a start switches it off.
  writeFileSync(preferences, JSON.stringify({ ...read(), credentials_enable_service: true }))
  for (const [folder, file] of [
    ['', 'Login Data'],
    ['Sessions', 'Tabs_1'],
    ['Sessions_Encrypted', 'Tabs_1'],
  ] as const) {
    mkdirSync(join(profile, folder), { recursive: true })
    // These files hold a word and a PIN from the list, so the second search fails if the next
    // start leaves them as they are.
    writeFileSync(join(profile, folder, file), 'Mirabellengarten 58203941')
  }
  const again = await launchApp({ userData })
  await again.close()
  for (const secret of secrets) expect(filesWith(userData, secret)).toEqual([])
  expect(read()).toMatchObject({ credentials_enable_service: false })
})

test('a page that crashes leaves no report with what it held', async () => {
  const home = mkdtempSync(join(tmpdir(), 'pellmora-crash-'))
  onTestFinished(() => removeFolder(home))
  const app = await launchApp({ env: { XDG_CONFIG_HOME: home } })
  // The listener has to be there before the crash is asked for, or the event could pass unheard.
  const crashed = new Promise((resolve) => app.page.once('error', resolve))
  const session = await app.page.createCDPSession()
  // This is not awaited, since a crashed page may never answer. The catch keeps a rejection from
  // failing the test.
  void session.send('Page.crash').catch(() => undefined)
  await crashed
  await app.close()
  expect(readdirSync(home, { recursive: true }).filter((file) => String(file).endsWith('.dmp'))).toEqual([])
})
