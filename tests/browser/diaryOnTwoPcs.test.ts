/*
 * Follows a protected diary through the cloud: between two PCs, over a network that is cut, and
 * through signing out and in again. The PIN locks the diary, while the passphrase turns on its
 * encrypted sync, and the tests check how the two get along. Each test makes its own account and
 * opens its own apps, so none depends on another. Two apps play two PCs that meet only through the
 * cloud.
 */
import { expect, test } from 'vitest'
import { newAccount } from '../cloud.ts'
import { openNetwork } from '../network.ts'
import { fill, openPc, openSettings, press, seen, signIn } from './cloudPc.ts'
import { eventually } from './eventually.ts'
import type { RunningApp } from './launchApp.ts'

/** A PC whose diary has an entry and a PIN. */
async function keepDiary(app: RunningApp, words: string, pin: string): Promise<void> {
  const { page } = app
  await page.evaluate(() => (location.hash = '#/diary?new=free'))
  await page.locator('::-p-aria([name="Title"])').click()
  await page.keyboard.type(words)
  await seen(app, 'Saved')
  await protect(app, pin)
}

/**
 * Needs the diary page with an open diary that has no PIN, because it begins at the Protect
 * button. The recovery code has to be confirmed before Done can end the dialog.
 */
async function protect(app: RunningApp, pin: string): Promise<void> {
  const { page } = app
  await page.locator('main header ::-p-text(Protect)').click()
  await page.locator('::-p-text(Choose a PIN)').click()
  await page.locator('::-p-aria([name="PIN"])').fill(pin)
  await page.locator('::-p-aria([name="Repeat PIN"])').fill(pin)
  await page.keyboard.press('Enter')
  await page.locator('::-p-text(I saved my recovery code)').click()
  await press(app, 'Done')
}

async function keepDataAndSignOut(app: RunningApp): Promise<void> {
  await openSettings(app)
  await press(app, 'Sign out')
  await press(app, 'Keep data on this PC')
  await seen(app, 'Your data is still on this PC.')
}

/**
 * Returns only when the page confirms the sync, so it fits a passphrase that is accepted. The last
 * test fills in the wrong one by hand for that reason.
 */
async function enterPassphrase(app: RunningApp, passphrase: string): Promise<void> {
  await openSettings(app, 'diary-sync')
  await fill(app, 'Diary passphrase', passphrase)
  await fill(app, 'Confirm passphrase', passphrase)
  await press(app, 'Turn on diary sync')
  await seen(app, 'Diary syncs encrypted')
}

test('two diaries with two PINs become one, and the other PIN opens all of it', async () => {
  const { email, password } = await newAccount()
  const [first, second] = await Promise.all([openPc(), openPc()])
  // Both diaries get their PINs before either PC signs in, so each is already encrypted in its own
  // way when they meet.
  await Promise.all([keepDiary(first, 'Harbour lights', '2468'), keepDiary(second, 'Mountain path', '1357')])
  // One after the other: the first PC turns its sync on before the second joins, so the second is
  // the one that finds entries under another PIN.
  for (const app of [first, second]) {
    await signIn(app, email, password)
    await enterPassphrase(app, 'a walk by the sea')
  }

  await second.page.evaluate(() => (location.hash = '#/diary'))
  await seen(second, 'Some entries use another diary PIN')
  await seen(second, 'The recovery code that you noted for this PC stops working then.')
  // This PIN belongs to neither diary. It must be refused and leave the field ready for the right
  // one.
  await second.page.locator('::-p-aria([name="PIN from your other device"])').fill('1111')
  await second.page.keyboard.press('Enter')
  await seen(second, 'That is not the PIN from your other devices.')
  await second.page.locator('::-p-aria([name="PIN from your other device"])').fill('2468')
  await second.page.keyboard.press('Enter')
  await seen(second, 'This PC now uses the PIN from your other devices.')
  await seen(second, 'Harbour lights')
  await seen(second, 'Mountain path')

  await first.page.evaluate(() => (location.hash = '#/diary'))
  // Asks for a sync now, so the test need not wait for the app to start one.
  await first.page.evaluate(() => window.AppBridge!.sync.now())
  await seen(first, 'Mountain path')
  // The conflict is settled on the second PC alone. The first keeps its PIN and must not be asked.
  expect(await first.page.$('::-p-text(Some entries use another diary PIN)')).toBeNull()
})

test('a PIN that is turned off and on again without a network is the one that opens the diary, on the next PC too', async () => {
  const { email, password } = await newAccount()
  const line = await openNetwork()
  // Only this PC reaches the cloud through the line that can be cut. The second one below connects
  // directly.
  const first = await openPc({ env: { PELLMORA_CLOUD_URL: line.url } })
  await keepDiary(first, 'Harbour lights', '2468')
  await signIn(first, email, password)
  await enterPassphrase(first, 'a walk by the sea')
  // Syncs again every 500 ms until a run reports nothing pending and no conflict. The steps after
  // it can then count on the cloud having everything.
  const cycle = () =>
    expect
      .poll(() => first.page.evaluate(() => window.AppBridge!.sync.now()), { interval: 500 })
      .toMatchObject({ state: 'synced', pending: 0, vaultConflict: false })
  // Brings the diary under its first PIN into the cloud before the line is cut, so there is an
  // older state that the new PIN has to replace.
  await cycle()

  line.turn('offline')
  await first.page.evaluate(() => (location.hash = '#/diary'))
  await press(first, 'Privacy settings')
  await press(first, 'Turn off…')
  await press(first, 'Turn off and decrypt')
  // The cloud still holds the diary under 2468 at this point, while this PC has decrypted it and
  // locked it anew with 1357.
  await protect(first, '1357')
  line.turn('fine')
  await cycle()

  const second = await openPc()
  await signIn(second, email, password)
  await enterPassphrase(second, 'a walk by the sea')
  await second.page.evaluate(() => (location.hash = '#/diary'))
  await seen(second, 'Your diary is locked')
  // No PIN was ever chosen on this PC, so the lock came from the cloud, and it must open with the
  // PIN that was set offline.
  await second.page.keyboard.type('1357')
  await second.page.keyboard.press('Enter')
  await seen(second, 'Harbour lights')
})

test('a diary that somebody has opened locks itself on every page', async () => {
  const { email, password } = await newAccount()
  const app = await openPc()
  const { page } = app
  await keepDiary(app, 'Harbour lights', '2468')
  await signIn(app, email, password)
  const goTo = (path: string) => page.evaluate((to) => (location.hash = `#${to}`), path)

  const leaveItAlone = async () => {
    await goTo('/')
    // The PC has slept, and no timer runs before the mouse that wakes it.
    await page.evaluate(() => {
      // The clock runs ten hours ahead (36,000,000 ms) for a single event. Listeners are called
      // within dispatchEvent, so they see the later time, and the real clock is back before other
      // code runs. The original function is kept first because the replacement calls it.
      const { now } = Date
      Date.now = () => now() + 36_000_000
      window.dispatchEvent(new Event('mousemove'))
      Date.now = now
    })
  }
  // Minimises the window while a note is half typed in a dialog. The dialog must close by itself,
  // and the note turns up in the diary at the end of the test.
  const minimise = async () => {
    await goTo('/wellness')
    await page.locator('main ::-p-text(One good thing)').click()
    await page.waitForSelector('[role="dialog"] input[type="text"]')
    await page.keyboard.type('Rain on the ro')
    await page.evaluate(() => window.AppBridge!.minimizeApp())
    // Neither lost nor left there to be read.
    await eventually(async () => expect(await page.$('[role="dialog"]')).toBeNull())
    await app.startAgain()
  }
  // Each round starts from an open diary, leaves it in one way and must find it locked. The PIN at
  // the end of a round opens it for the next one.
  for (const leave of [leaveItAlone, minimise, () => keepDataAndSignOut(app)]) {
    // Another page alone locks nothing.
    await goTo('/tasks')
    await page.waitForSelector('main h1 ::-p-text(Tasks)')
    await goTo('/diary')
    await seen(app, 'Harbour lights')
    await leave()
    await goTo('/diary')
    await seen(app, 'Your diary is locked')
    await page.keyboard.type('2468')
    await page.keyboard.press('Enter')
  }
  await seen(app, 'One good thing')
  // The two rows are the first entry and the note that was cut short. Null in both means that
  // neither text is stored in the plain column.
  expect(await page.evaluate(() => window.AppBridge!.dbQuery('SELECT content FROM diary_entries'))).toEqual([
    { content: null },
    { content: null },
  ])
})

test('after a new sign-in the diary asks for its passphrase, and the cloud no longer says that all is well', async () => {
  const { email, password } = await newAccount()
  const app = await openPc()
  const goToDiary = () => app.page.evaluate(() => (location.hash = '#/diary'))
  await signIn(app, email, password)
  await goToDiary()
  await press(app, 'Set a passphrase')
  await enterPassphrase(app, 'a walk by the sea')
  // Only the beginning of the label is compared, so whatever follows "Saved" does not matter.
  await app.page.waitForSelector('[aria-label^="Cloud sync: Saved"]')

  await keepDataAndSignOut(app)
  await signIn(app, email, password)
  // The account is signed in again but the passphrase is not known yet, so the status must name
  // that and not claim that everything is saved.
  await app.page.waitForSelector('[aria-label="Cloud sync: Your diary needs its passphrase"]')
  await goToDiary()
  await seen(app, 'Your diary needs its passphrase to sync.')
  await press(app, 'Enter passphrase')
  await fill(app, 'Diary passphrase', 'a walk by the lake')
  await fill(app, 'Confirm passphrase', 'a walk by the lake')
  await app.page.keyboard.press('Enter')
  await app.page.waitForSelector('[data-code=wrong_passphrase]')
  // After the refusal the focus must be in a field, so that the passphrase can be typed again at
  // once.
  expect(await app.page.evaluate(() => document.activeElement?.tagName)).toBe('INPUT')
  await enterPassphrase(app, 'a walk by the sea')
  await app.page.waitForSelector('[aria-label^="Cloud sync: Saved"]')
  await goToDiary()
  await seen(app, 'How was today?')
  // Once the right passphrase is in, no request for it may be left on the diary page.
  expect(await app.page.$('::-p-text(passphrase)')).toBeNull()
})
