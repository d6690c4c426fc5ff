import { expect, it } from 'vitest'
import { findClearPlace } from './clearPlace.ts'

const toasts = { width: 300, height: 44 }
const room = { width: 1000, height: 700 }
const rect = (left: number, top: number, right: number, bottom: number) => ({ left, top, right, bottom })

it.each([
  ['in the middle of the lower edge', [rect(0, 0, 1000, 600)], 0, 'bottom'],
  ['beside what is held there, on the nearer side', [rect(300, 600, 520, 700)], 192, 'bottom'],
  ['at the upper edge over a full lower one', [rect(0, 500, 1000, 700)], 0, 'top'],
  ['as usual where everything is held', [rect(0, 0, 1000, 700)], 0, 'bottom'],
] as const)('toasts stand %s', (_, held, aside, edge) => {
  expect(findClearPlace(toasts, room, held)).toEqual({ aside, edge })
})

it('stays under a dialog, in the room that it leaves', () => {
  expect(findClearPlace({ width: 500, height: 60 }, room, [rect(200, 24, 800, 620)], true)).toEqual({
    aside: 0,
    edge: 'bottom',
  })
})
