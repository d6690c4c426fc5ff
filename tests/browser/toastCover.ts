import type { Page } from 'puppeteer-core'
import { expect } from 'vitest'
import { eventually } from './eventually.ts'

/**
 * Looks at every frame from now on, because a toast does not stay until a slow test comes. The check that it answers
 * holds once a toast was there together with the things that match, and lay on none of them: toasts make way within a
 * moment for what comes after them.
 */
export async function watchToasts(page: Page, selector: string): Promise<() => Promise<void>> {
  const watch = await page.evaluateHandle((things) => {
    const seen = { covered: null as readonly (string | null)[] | null, isOver: false }
    const look = () => {
      const toasts = [...document.querySelectorAll('[data-toasts] > *')]
        .filter((toast) => getComputedStyle(toast).visibility === 'visible')
        .map((toast) => toast.getBoundingClientRect())
      const inUse = [...document.querySelectorAll(things)]
      if (toasts.length > 0 && inUse.length > 0)
        seen.covered = inUse
          .filter((thing) => {
            const box = thing.getBoundingClientRect()
            return toasts.some(
              (toast) =>
                toast.left < box.right &&
                toast.right > box.left &&
                toast.top < box.bottom &&
                toast.bottom > box.top,
            )
          })
          .map((thing) => thing.getAttribute('aria-label') ?? thing.textContent)
      if (!seen.isOver) requestAnimationFrame(look)
    }
    look()
    return seen
  }, selector)
  return async () => {
    await eventually(async () => expect(await watch.evaluate(({ covered }) => covered)).toEqual([]))
    await watch.evaluate((seen) => void (seen.isOver = true))
  }
}

export const expectClearOfToasts = async (page: Page, selector: string) =>
  (await watchToasts(page, selector))()

/** The check that it answers holds once the next "Undo" takes presses, which it did not when it came. */
export async function watchNextUndo(page: Page): Promise<() => Promise<void>> {
  /** Whether a press on the button would meet it, in each frame in which it is there. */
  const watch = await page.evaluateHandle(() => {
    const met: boolean[] = []
    const look = () => {
      const undo = [...document.querySelectorAll('[data-toasts] button')].find(
        ({ textContent }) => textContent === 'Undo',
      )
      const { left, top, width, height } = undo?.getBoundingClientRect() ?? new DOMRect()
      if (undo) met.push(document.elementFromPoint(left + width / 2, top + height / 2) === undo)
      if (!met.at(-1)) requestAnimationFrame(look)
    }
    look()
    return met
  })
  return async () => {
    await eventually(async () => expect(await watch.evaluate((met) => met.at(-1))).toBe(true))
    expect(await watch.evaluate(([first]) => first)).toBe(false)
  }
}
