import { expect, it } from 'vitest'
import { findClearPlace } from './clearPlace.ts'

const toasts = { width: 300, height: 44 }
const room = { width: 1000, height: 700 }
const rect = (left: number, top: number, right: number, bottom: number) => ({ left, top, right, bottom })

it.each([
  ['in the middle of the lower edge', [rect(0, 0, 1000, 600)], { aside: 0, rise: 24 }],
  ['above a small thing that is held there', [rect(400, 640, 600, 700)], { aside: 0, rise: 72 }],
  ['beside a high one, on the nearer side', [rect(300, 100, 520, 700)], { aside: 184, rise: 24 }],
  ['at the upper edge over a full window', [rect(0, 60, 1000, 700)], { aside: 0, rise: 648 }],
  [
    'where they cover least when everything is held',
    [rect(0, 0, 1000, 700), rect(0, 400, 1000, 700)],
    { aside: 0, rise: 312 },
  ],
] as const)('toasts stand %s', (_, held, place) => {
  expect(findClearPlace(toasts, room, held)).toEqual(place)
})

it('stays under a dialog, in the room that it leaves', () => {
  expect(findClearPlace({ width: 500, height: 44 }, room, [rect(200, 24, 800, 620)])).toEqual({
    aside: 0,
    rise: 24,
  })
})
