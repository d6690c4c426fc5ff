import type { Rect } from '../menus/placement.ts'

export type HeldAreas = {
  /** The bars, buttons, popovers and dialogs that stand in the lower half of the window. */
  readonly fixed: readonly Rect[]
  /** The buttons of the list in which one was pressed last: the next one may follow. */
  readonly inUse: readonly Rect[]
}

/** Whole things, of which not even a corner is covered. */
const wholes = '[data-keep-clear], [role="toolbar"], [data-dialog] > [role="dialog"]'

const lists = 'ul, ol, [role="list"], [role="table"]'
let listInUse: Element | null = null
globalThis.document?.addEventListener(
  'click',
  ({ target }) => (listInUse = target instanceof Element ? target.closest(lists) : null),
  true,
)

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

export function heldAreas(toasts: Element): HeldAreas {
  const fixed: Rect[] = []
  const inUse: Rect[] = []
  for (const element of document.querySelectorAll(`${wholes}, button`)) {
    const rect = element.getBoundingClientRect()
    const isLow = rect.bottom > window.innerHeight / 2 && rect.top < window.innerHeight
    if (!isLow || toasts.contains(element)) continue
    const areas = element.matches(wholes) || !scrolls(element) ? fixed : listInUse?.contains(element) && inUse
    if (areas && isOnTop(element, rect, toasts)) areas.push(rect)
  }
  return { fixed, inUse }
}
