/*
 * Follows a focus session into the small timer window that the page opens when
 * PELLMORA_PLAIN_WINDOWS is set. The clock in it must run, Pause must work, and the way back to
 * the full app must close it. The app belongs to this one test and is closed even when the test
 * fails.
 */
import { expect, onTestFinished, test } from 'vitest'
import { launchApp } from './launchApp.ts'

test('where the desktop keeps no window on top, the browser does it for the timer', async () => {
  const app = await launchApp({ env: { PELLMORA_PLAIN_WINDOWS: '1' } })
  onTestFinished(() => app.close())
  const { page } = app
  await page.evaluate(() => void (location.hash = '#/focus'))
  const press = (name: string) => page.locator(`::-p-aria([name="${name}"][role="button"])`).click()
  await press('Start focus')
  await press("I'm ready to focus")
  // The wait begins before the press, so a window that opens quickly is not missed.
  const opened = page.browser().waitForTarget((target) => target.opener() === page.target())
  await press('Pin mini timer')
  const timer = (await (await opened).page())!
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
