import { clampInto, type Size } from '@/ui/menus/placement.ts'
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

/** Between the target and the card; between the card and the window's edges. */
const cardGap = 14
const edgeMargin = 12

type CardSide = TourSide | 'left' | 'top' | 'center'
export type CardPlace = { readonly top: number; readonly left: number; readonly side: CardSide }

/** On the preferred side where the card fits, else on the first side with room; over a target that fills the window. */
export function placeTourCard(spot: SpotRect | null, card: Size, preferred: TourSide, room: Size): CardPlace {
  const inside = (top: number, left: number, side: CardSide): CardPlace => ({
    top: clampInto(top, card.height, room.height, edgeMargin),
    left: clampInto(left, card.width, room.width, edgeMargin),
    side,
  })
  const center = inside((room.height - card.height) / 2, (room.width - card.width) / 2, 'center')
  if (!spot) return center

  const right = spot.left + spot.width
  const bottom = spot.top + spot.height
  const middleTop = spot.top + (spot.height - card.height) / 2
  const middleLeft = spot.left + (spot.width - card.width) / 2
  const needed = { width: card.width + cardGap + edgeMargin, height: card.height + cardGap + edgeMargin }
  const sides = {
    right: { fits: room.width - right >= needed.width, at: [middleTop, right + cardGap] },
    bottom: { fits: room.height - bottom >= needed.height, at: [bottom + cardGap, middleLeft] },
    left: { fits: spot.left >= needed.width, at: [middleTop, spot.left - cardGap - card.width] },
    top: { fits: spot.top >= needed.height, at: [spot.top - cardGap - card.height, middleLeft] },
  } as const
  const order = [preferred, preferred === 'right' ? 'left' : 'top', 'right', 'bottom', 'left', 'top'] as const
  const side = order.find((name) => sides[name].fits)
  return side ? inside(...sides[side].at, side) : center
}
