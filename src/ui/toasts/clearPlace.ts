import type { Rect, Size } from '../menus/placement.ts'
import type { HeldAreas } from './heldAreas.ts'

/** How far toasts stand from the middle of the window, and from its lower edge. */
export type ToastPlace = { readonly aside: number; readonly rise: number }

export const usualPlace: ToastPlace = { aside: 0, rise: 24 }

/** Between toasts and what they keep clear of, the edges of the window included. */
const gap = 8
/** For one more toast, such as what a finished task earns. */
const oneMore = 52
/** Above the highest bar. What reaches higher does not stand at the lower edge. */
const highestRise = 200

export function isClear(place: ToastPlace, toasts: Size, room: Size, held: readonly Rect[]): boolean {
  const left = (room.width - toasts.width) / 2 + place.aside
  const bottom = room.height - place.rise
  const [right, top] = [left + toasts.width, bottom - toasts.height]
  return held.every(
    (rect) => rect.left >= right || rect.right <= left || rect.top >= bottom || rect.bottom <= top,
  )
}

/**
 * The nearest place beside or just above what is held, if possible with room over the list in use for one more toast; the
 * usual one where the lower edge has no other.
 */
export function findClearPlace(toasts: Size, room: Size, { fixed, inUse }: HeldAreas): ToastPlace {
  const spare = (room.width - toasts.width) / 2
  const way = ({ aside, rise }: ToastPlace) => Math.abs(aside) + Math.abs(rise - usualPlace.rise)
  const others = [...fixed, ...inUse]
    .flatMap(({ left, top, right }) => [
      { ...usualPlace, aside: left - gap - toasts.width - spare },
      { ...usualPlace, aside: right + gap - spare },
      { ...usualPlace, rise: room.height - top + gap },
    ])
    .filter(({ aside, rise }) => Math.abs(aside) <= spare - gap && rise <= highestRise)
    .sort((one, other) => way(one) - way(other))
  const places = [usualPlace, ...others].filter((place) => isClear(place, toasts, room, fixed))
  const grown = { ...toasts, height: toasts.height + oneMore }
  return places.find((place) => isClear(place, grown, room, inUse)) ?? places[0] ?? usualPlace
}
