import { expect } from 'vitest'
import type { RunningApp } from './launchApp.ts'

/** A look at another window, and back. */
export async function lookAway({ browser, page }: RunningApp): Promise<void> {
  const other = await browser.newPage()
  await expect.poll(() => page.evaluate(() => document.hasFocus())).toBe(false)
  await other.close()
  await page.bringToFront()
}
