/*
 * Checks the capture box and the mini timer in an app that runs with PELLMORA_PLAIN_WINDOWS set.
 * The main page serves both tests: it takes the focus away from the box, and it opens the timer.
 */
import { setTimeout as pause } from 'node:timers/promises'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { launchApp, type RunningApp } from './launchApp.ts'

/** On a desktop that places no windows for us. */
let app: RunningApp
beforeAll(async () => {
  app = await launchApp({ env: { PELLMORA_PLAIN_WINDOWS: '1' } })
})
afterAll(() => app?.close())

test('the capture box takes back a focus that it loses in its first half second, and goes with a later one', async () => {
  const { page } = app
  const box = () => app.windowPage('capture')
  // Tells whether the box has the focus again within a second of losing it.
  const takesBack = async () => {
    // The promise is kept and not awaited yet, because the box has to be listening when the main
    // page takes the focus in the next step.
    const isBack = (await box()).evaluate(
      () =>
        new Promise((end) => {
          addEventListener('blur', () => addEventListener('focus', () => end(true)))
          setTimeout(end, 1000, false)
        }),
    )
    await page.bringToFront()
    // A box that closes meanwhile makes the evaluation fail, which counts as not taking the focus
    // back.
    return isBack.catch(() => false)
  }
  // Twice, which is more than a look now and then can notice. A busy machine may need another try.
  await expect
    .poll(async () => {
      // Each try shows the box anew and so gets a new first half second.
      await page.evaluate(() => window.AppBridge!.invoke('test-show-capture'))
      return (await takesBack()) && (await takesBack())
    })
    .toBe(true)
  const last = await box()
  // After this pause the first half second is over, and the next loss of focus has to close the
  // box.
  await pause(500)
  await page.bringToFront()
  await expect.poll(() => last.isClosed()).toBe(true)
})

test('where the desktop keeps no window on top, the browser does it for the timer', async () => {
  const { page } = app
  await page.evaluate(() => void (location.hash = '#/focus'))
  const press = (name: string) => page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
  await press('Start focus')
  await press("I'm ready to focus")
  const opened = page.browser().waitForTarget((target) => target.opener() === page.target())
  await press('Pin mini timer')
  const timer = (await (await opened).page())!
  // Reads the first time such as "24:59" from the window, or undefined while none is shown.
  const clock = () => timer.$eval('main', (window) => /\d\d:\d\d/.exec(window.textContent ?? '')?.[0])
  const before = await clock()
  await expect.poll(clock).not.toBe(before)
  expect(await timer.$eval('main', (window) => getComputedStyle(window).display)).toBe('flex')
  await timer.locator('::-p-aria([name="Pause"][role="button"])').click()
  await timer.waitForSelector('::-p-aria([name="Resume"][role="button"])')
  await timer.locator('::-p-aria([name="Open the full app"][role="button"])').click()
  await expect.poll(() => page.evaluate(() => window.AppBridge!.getMiniMode())).toBe(false)
  await expect.poll(() => timer.isClosed()).toBe(true)
})
