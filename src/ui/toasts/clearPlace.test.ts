import { expect, it } from 'vitest'
import { findClearPlace } from './clearPlace.ts'

const toasts = { width: 300, height: 44 }
const room = { width: 1000, height: 700 }
const rect = (left: number, top: number, right: number, bottom: number) => ({ left, top, right, bottom })

const ticks = [300, 350, 400, 450, 500, 550, 600, 650].map((top) => rect(340, top, 370, top + 40))

it.each([
  ['in the middle of the lower edge', [rect(0, 0, 1000, 600)], { aside: 0, rise: 24 }],
  ['above a bar that stands there', [rect(400, 640, 600, 700)], { aside: 0, rise: 68 }],
  [
    'above two bars, one on the other',
    [rect(0, 640, 1000, 700), rect(0, 590, 1000, 630)],
    { aside: 0, rise: 118 },
  ],
  ['beside something high, on the nearer side', [rect(300, 100, 520, 700)], { aside: 178, rise: 24 }],
  ['at the lower edge of a full window all the same', [rect(0, 60, 1000, 700)], { aside: 0, rise: 24 }],
] as const)('toasts stand %s', (_, held, place) => {
  expect(findClearPlace(toasts, room, { fixed: held, inUse: [] })).toEqual(place)
})

it.each([
  ['beside the ticks of a list in use', [], { aside: 28, rise: 24 }],
  ['over them rather than over a bar', [rect(0, 640, 1000, 700)], { aside: 0, rise: 68 }],
] as const)('toasts stand %s', (_, fixed, place) => {
  expect(findClearPlace(toasts, room, { fixed, inUse: ticks })).toEqual(place)
})

it('stays under a dialog, in the room that it leaves', () => {
  expect(
    findClearPlace({ width: 500, height: 44 }, room, {
      fixed: [rect(200, 24, 800, 620)],
      inUse: [],
    }),
  ).toEqual({
    aside: 0,
    rise: 24,
  })
})
