import { placeBeside, type Place, type Size } from '@/ui/menus/placement.ts'
import type { TourSide } from './tourSteps.ts'

/** In window coordinates. */
export type SpotRect = {
  readonly top: number
  readonly left: number
  readonly width: number
  readonly height: number
}

export const tourTargetSelector = (target: string): string => `[data-tour="${CSS.escape(target)}"]`

/** Null for something too small to point at, or wholly outside the window. */
export function visibleRect(element: Element): SpotRect | null {
  const { top, left, width, height } = element.getBoundingClientRect()
  const isOutside =
    top + height <= 0 || left + width <= 0 || top >= window.innerHeight || left >= window.innerWidth
  return width < 4 || height < 4 || isOutside ? null : { top, left, width, height }
}

export const sameRect = (one: SpotRect | null, other: SpotRect | null): boolean =>
  one === other ||
  (one !== null &&
    other !== null &&
    one.top === other.top &&
    one.left === other.left &&
    one.width === other.width &&
    one.height === other.height)

/** On the preferred side where the card fits, else on the first side with room; over a target that fills the window. */
export function placeTourCard(spot: SpotRect | null, card: Size, preferred: TourSide, room: Size): Place {
  // Nothing fits beside the whole window.
  const { left, top, width, height } = spot ?? { left: 0, top: 0, ...room }
  return placeBeside({ left, top, right: left + width, bottom: top + height }, card, room, {
    sides: [preferred, preferred === 'right' ? 'left' : 'top', 'right', 'bottom', 'left', 'top'],
    align: 'center',
    gap: 14,
    margin: 12,
    otherwise: 'center',
  })
}
