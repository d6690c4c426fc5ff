import type { Page } from 'puppeteer-core'
import { expect } from 'vitest'
import { eventually } from './eventually.ts'

/** The names of what a toast lies on, out of the things that match. */
const covered = (page: Page, selector: string): Promise<readonly string[]> =>
  page.$$eval(selector, (things) => {
    const toasts = [...document.querySelectorAll('[data-toasts] > *')]
      .filter((toast) => getComputedStyle(toast).visibility === 'visible')
      .map((toast) => toast.getBoundingClientRect())
    if (toasts.length === 0 || things.length === 0) throw new Error('There is no toast, or nothing to cover.')
    return things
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
  })

/** Within a moment: toasts make way for what comes after them. */
export const expectClearOfToasts = (page: Page, selector: string) =>
  eventually(async () => expect(await covered(page, selector)).toEqual([]))
