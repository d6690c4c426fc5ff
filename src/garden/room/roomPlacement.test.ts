/*
 * Checks the rules of where a thing may stand, the search for a free spot, and the way a pointer
 * position becomes a cell. Rooms are written as short tuples, which the helpers turn into
 * catalogue things and placed rows. Most cases compare the reason of the verdict, where an empty
 * string means that the spot is allowed.
 */
import { expect, test } from 'vitest'
import { findRoomItem, type RoomThing } from './roomCatalogue.ts'
import { checkRoomPlacement, findFreeSpot, snapToCell } from './roomPlacement.ts'

type Spot = readonly [itemId: string, x: number, z: number, rot?: number]

const item = (id: string): RoomThing => findRoomItem(id)!
/**
 * The ids follow the order of the list, row-0 first, so a test can name a row to ignore.
 */
const standing = (spots: readonly Spot[]) =>
  spots.map(([item_id, x, z, rot = 0], index) => ({ id: `row-${index}`, item_id, x, z, rot }))
const check = ([id, x, z, rot = 0]: Spot, others: readonly Spot[] = [], expanded = false) =>
  checkRoomPlacement({ item: item(id), x, z, rot, placed: standing(others), expanded }).reason

// A bookshelf is 2 by 1: at x 5 it also needs column 6, past the last one, 5, but turned it covers
// only column 5. Rugs and floor things don't block each other, nor do floor things and paintings.
// An id that the catalogue doesn't know blocks nothing.
test.each<readonly [string, Spot, readonly Spot[], string]>([
  ['a bookshelf past the right side', ['room-bookshelf', 5, 0], [], 'Outside the room'],
  ['the same, turned', ['room-bookshelf', 5, 0, 1], [], ''],
  ['a rug under a bed', ['room-rug', 2, 2], [['room-bed', 2, 2]], ''],
  ['a rug over a rug', ['room-rug', 2, 2], [['room-rug', 3, 3]], 'Something is in the way'],
  ['a vase on a chair', ['vase:tulip', 2, 2], [['room-chair', 2, 2]], 'Something is in the way'],
  ['a chair on a vase', ['room-chair', 2, 2], [['vase:tulip:rare', 2, 2]], 'Something is in the way'],
  ['a chair on something unknown', ['room-chair', 2, 2], [['room-piano', 2, 2]], ''],
  ['a chair under a painting', ['room-chair', 2, 0], [['room-painting', 2, 0]], ''],
  ['a painting over the window', ['room-painting', 0, 2, 1], [], 'That spot is the window'],
  ['a painting in the air', ['room-painting', 2, 1], [], 'Paintings hang on a wall'],
  [
    'a painting on a painting',
    ['room-painting', 2, 0],
    [['room-painting', 2, 0]],
    'Something already hangs there',
  ],
  ['paintings on both walls of a corner', ['room-painting', 0, 0], [['room-painting', 0, 0, 1]], ''],
])('in one room: %s', (_, spot, others, reason) => {
  expect(check(spot, others)).toBe(reason)
})

// The second room widens the grid from 6 to 11 columns, with the wall in column 6 and its doorway
// at z 2 and 3. The bed at 6, 4 meets that wall with its first cell; at 5, 4 it first runs down
// column 5 to z 6, which is outside.
test.each<readonly [string, Spot, string]>([
  ['a painting in the second room', ['room-painting', 10, 0], ''],
  ['a painting on the edge of the wall between', ['room-painting', 6, 0], 'Paintings hang on a wall'],
  ['a desk through the wall', ['room-desk', 5, 0], "That's the wall between rooms"],
  ['a chair in the doorway', ['room-chair', 6, 2], ''],
  // The cells are looked at column by column, so the wall is met before the far side is.
  ['a bed through the wall and out of the front', ['room-bed', 6, 4], "That's the wall between rooms"],
  ['a bed out of the front, then through the wall', ['room-bed', 5, 4], 'Outside the room'],
])('with two rooms: %s', (_, spot, reason) => {
  expect(check(spot, [], true)).toBe(reason)
})

// The old and the new place of the desk share the cell 2, 1, so without ignoreId the move would be
// refused.
test('a thing never blocks itself', () => {
  const room = { placed: standing([['room-desk', 1, 1]]), expanded: false, ignoreId: 'row-0' }
  expect(checkRoomPlacement({ item: item('room-desk'), x: 2, z: 1, rot: 0, ...room }).ok).toBe(true)
})

test('a new thing is offered the first free spot away from the walls, turned if it must be', () => {
  const free = (id: string, others: readonly Spot[] = []) =>
    findFreeSpot({ item: item(id), placed: standing(others), expanded: false })
  expect(free('room-bed')).toEqual({ x: 1, z: 1, rot: 0 })
  expect(free('room-chair', [['room-bed', 1, 1]])).toEqual({ x: 3, z: 1, rot: 0 })
  expect(free('room-painting', [['room-painting', 0, 0]])).toEqual({ x: 1, z: 0, rot: 0 })
  // The three beds fill z 1 to 3 across the whole room. Only two rows are left in front of them,
  // enough for a bed that is turned to 3 by 2.
  const beds: Spot[] = [
    ['room-bed', 0, 1],
    ['room-bed', 2, 1],
    ['room-bed', 4, 1],
  ]
  expect(free('room-bed', beds)).toEqual({ x: 1, z: 4, rot: 1 })
  // The chair stands in every spot the turned bed could take from column 1 on. Columns 0 to 2 are
  // still empty, but a spot against the left wall is not offered.
  expect(free('room-bed', [...beds, ['room-chair', 3, 4]])).toBeNull()
})

// The unturned bed is 2 by 3, so its corner is 3.2 - 1 = 2.2 and 2.6 - 1.5 = 1.1, rounded to 2, 1.
// Turned, it gives 1.7 and 1.6, rounded to 2, 2. A painting ignores the rotation passed in and
// takes that of the nearer wall.
test('the pointer carries a thing by its centre and a painting along the nearer wall', () => {
  expect(snapToCell(item('room-bed'), { x: 3.2, z: 2.6 }, 0)).toEqual({ x: 2, z: 1, rot: 0 })
  expect(snapToCell(item('room-bed'), { x: 3.2, z: 2.6 }, 1)).toEqual({ x: 2, z: 2, rot: 1 })
  expect(snapToCell(item('room-painting'), { x: 3.2, z: 0.1 }, 1)).toEqual({ x: 3, z: 0, rot: 0 })
  expect(snapToCell(item('room-painting'), { x: 0.1, z: 4.7 }, 0)).toEqual({ x: 0, z: 4, rot: 1 })
})
