import { expect, it } from 'vitest'
import { placeTourCard } from './spotlight.ts'

const card = { width: 320, height: 200 }
const room = { width: 1280, height: 800 }
const spot = (left: number, top: number, width: number, height: number) => ({ left, top, width, height })

it.each([
  ['beside the sidebar', spot(0, 0, 232, 800), 'right', 'right'],
  ['under the search button', spot(900, 10, 260, 36), 'bottom', 'bottom'],
  ['over a card at the bottom', spot(300, 560, 500, 220), 'bottom', 'top'],
  ['to the left of something at the right edge', spot(1000, 300, 270, 100), 'right', 'left'],
  ['in the middle when the target fills the window', spot(0, 0, 1280, 800), 'bottom', 'center'],
  ['in the middle without a target', null, 'right', 'center'],
] as const)('places the card %s, inside the window', (_, target, preferred, side) => {
  const place = placeTourCard(target, card, preferred, room)
  expect(place.side).toBe(side)
  expect(place.left).toBeGreaterThanOrEqual(12)
  expect(place.top).toBeGreaterThanOrEqual(12)
  expect(place.left + card.width).toBeLessThanOrEqual(room.width - 12)
  expect(place.top + card.height).toBeLessThanOrEqual(room.height - 12)
  if (!target || side === 'center') return
  const apart =
    place.left >= target.left + target.width ||
    place.left + card.width <= target.left ||
    place.top >= target.top + target.height ||
    place.top + card.height <= target.top
  expect(apart).toBe(true)
})
