import type { Rect, Size } from '../menus/placement.ts'

/** How far toasts stand from the middle of the window, and from its lower edge. */
export type ToastPlace = { readonly aside: number; readonly rise: number }

/** What toasts keep clear of. Whether it can be pressed at all is costly to learn, and asked only where a toast would lie. */
export type HeldArea = Rect & { readonly isInUse?: () => boolean }

export const usualPlace: ToastPlace = { aside: 0, rise: 24 }

/** Between toasts and what they keep clear of. */
const distance = 8
/** Between toasts and the edges of the window. */
const margin = 8
const step = 8

/** How much of what is held the toasts would cover, in square pixels; nothing when they stand clear of it. */
export function coveredBy(place: ToastPlace, toasts: Size, room: Size, held: readonly HeldArea[]): number {
  const left = (room.width - toasts.width) / 2 + place.aside - distance
  const top = room.height - place.rise - toasts.height - distance
  const right = left + toasts.width + 2 * distance
  const bottom = top + toasts.height + 2 * distance
  let area = 0
  for (const rect of held) {
    const width = Math.min(right, rect.right) - Math.max(left, rect.left)
    const height = Math.min(bottom, rect.bottom) - Math.max(top, rect.top)
    if (width > 0 && height > 0 && rect.isInUse?.() !== false) area += width * height
  }
  return area
}

/** All places for toasts of this size, the nearest to the usual one first. */
function listPlaces(widest: number, highest: number): readonly ToastPlace[] {
  const found = [{ ...usualPlace, way: 0 }]
  for (let rise = margin; rise <= highest; rise += step)
    for (let aside = 0; aside <= widest; aside += step) {
      const way = Math.hypot(aside, rise - usualPlace.rise)
      found.push({ aside, rise, way }, { aside: -aside, rise, way })
    }
  return found.sort((a, b) => a.way - b.way).map(({ aside, rise }) => ({ aside, rise }))
}

let known = { widest: 0, highest: 0, list: listPlaces(0, 0) }
function places(toasts: Size, room: Size): readonly ToastPlace[] {
  const widest = (room.width - toasts.width) / 2 - margin
  const highest = room.height - toasts.height - margin
  if (widest !== known.widest || highest !== known.highest)
    known = { widest, highest, list: listPlaces(widest, highest) }
  return known.list
}

/** The place nearest to the usual one that covers nothing held; in a full window the one that covers least. */
export function findClearPlace(toasts: Size, room: Size, held: readonly HeldArea[]): ToastPlace {
  let best = usualPlace
  let least = coveredBy(usualPlace, toasts, room, held)
  if (least === 0) return best
  for (const place of places(toasts, room)) {
    const area = coveredBy(place, toasts, room, held)
    if (area < least) [best, least] = [place, area]
    if (area === 0) break
  }
  return best
}
