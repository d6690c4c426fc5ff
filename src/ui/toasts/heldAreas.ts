import type { Rect } from '../menus/placement.ts'

/** Whole things, of which not even a corner is covered. */
const wholes = '[data-keep-clear], [role="toolbar"], [data-dialog] > [role="dialog"]'

/** What scrolls does not stand anywhere: it can be moved from under a toast. */
function scrolls({ parentElement: parent }: Element): boolean {
  if (!parent) return false
  const isLong = parent.scrollHeight > parent.clientHeight && getComputedStyle(parent).overflowY === 'auto'
  return isLong || scrolls(parent)
}

/** Not under a dialog. */
function isOnTop(element: Element, { left, top, right, bottom }: Rect, toasts: Element): boolean {
  const met = document
    .elementsFromPoint((left + right) / 2, (top + bottom) / 2)
    .find((other) => !toasts.contains(other))
  return met !== undefined && (element.contains(met) || met.contains(element))
}

/** The bars, buttons, popovers and dialogs that stand in the lower half of the window. */
export function heldAreas(toasts: Element): readonly Rect[] {
  return [...document.querySelectorAll(`${wholes}, button`)].flatMap((element) => {
    const rect = element.getBoundingClientRect()
    const isLow = rect.bottom > window.innerHeight / 2 && rect.top < window.innerHeight
    if (!isLow || toasts.contains(element)) return []
    return (element.matches(wholes) || !scrolls(element)) && isOnTop(element, rect, toasts) ? [rect] : []
  })
}
