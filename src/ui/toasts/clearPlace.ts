import type { Rect, Size } from '../menus/placement.ts'

/** How far toasts stand from the middle of the window, and at which of its edges. */
export type ToastPlace = { readonly aside: number; readonly edge: 'bottom' | 'top' }

export const usualPlace: ToastPlace = { aside: 0, edge: 'bottom' }

/** Where to look, with the distance to the window's edge. Dialogs leave room for one toast under them. */
const edges = [
  { edge: 'bottom', gap: 24 },
  { edge: 'top', gap: 8 },
] as const
const edgesInDialog = [{ edge: 'bottom', gap: 12 }] as const

/** Between toasts and what they keep clear of, and to the sides of the window. */
const distance = 8
const step = 16

/** The place nearest to the middle of the lower edge that covers nothing held; the usual one where there is none. */
export function findClearPlace(
  toasts: Size,
  room: Size,
  held: readonly Rect[],
  inDialog = false,
): ToastPlace {
  const middle = (room.width - toasts.width) / 2
  for (const { edge, gap } of inDialog ? edgesInDialog : edges) {
    const top = edge === 'top' ? gap : room.height - gap - toasts.height
    const inRow = held.filter(
      (rect) => rect.top < top + toasts.height + distance && rect.bottom > top - distance,
    )
    const isClear = (left: number) =>
      !inRow.some((rect) => rect.left < left + toasts.width + distance && rect.right > left - distance)
    for (let aside = 0; aside <= middle - distance; aside += step) {
      if (isClear(middle + aside)) return { aside, edge }
      if (isClear(middle - aside)) return { aside: -aside, edge }
    }
  }
  return usualPlace
}
