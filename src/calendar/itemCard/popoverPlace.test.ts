/*
 * Checks where a card of fixed size lands in a fixed window for anchors in the open, near the
 * edges and missing.
 */
import { expect, test } from 'vitest'
import { placeItemPopover } from './popoverPlace.ts'

const room = { width: 1000, height: 700 }
const box = { width: 300, height: 200 }
const anchor = (left: number, top: number, width = 100) => ({
  left,
  right: left + width,
  top,
  bottom: top + 40,
})

// The second row: 900 + 10 + 300 = 1210 passes the limit of 988, so the card goes left, to 800 -
// 300 - 10 = 490. The third is lifted to 700 - 200 - 12 = 488.
test.each([
  ['right of its item', anchor(200, 100), { left: 310, top: 100 }],
  ['left of an item at the right edge', anchor(800, 100), { left: 490, top: 100 }],
  ['lifted at the lower edge', anchor(200, 650), { left: 310, top: 488 }],
  ['below the upper edge', anchor(200, -30), { left: 310, top: 12 }],
  ['over an item as wide as the window', anchor(40, 100, 940), { left: 40, top: 100 }],
  ['inside the left edge', anchor(-50, 100, 1000), { left: 12, top: 100 }],
  ['in the upper middle without an item', null, { left: 510, top: 700 / 3 }],
])('stands %s', (_, rect, place) => {
  expect(placeItemPopover(rect, box, room)).toEqual(place)
})
