import { expect, test } from 'vitest'
import { dragged, newPlacement, type DragMode } from './placement.ts'
import { renderSticker, searchStickers, stickerGroups } from './stickerGroups.ts'

test('six groups of eight stickers, each with an id of its own', () => {
  expect(stickerGroups.map(({ items }) => items.length)).toEqual([8, 8, 8, 8, 8, 8])
  const ids = stickerGroups.flatMap(({ items }) => items.map(({ id }) => id))
  expect(new Set(ids).size).toBe(48)
  for (const id of ids) expect(renderSticker(id)).not.toMatch(/undefined|NaN/)
  expect(renderSticker('"><script>')).toBe('')
})

test.each([
  ['cold', ['Snowy', 'Ice cream']],
  ['heart', ['Loved', 'Heart']],
  ['  HAPPY ', ['Happy']],
  ['zebra', []],
])('searching "%s"', (text, names) => expect(searchStickers(text).map(({ name }) => name)).toEqual(names))

const start = { ...newPlacement('art', 'sun'), x: 50, y: 100, size: 96, rot: 0 }
const layer = { left: 10, top: 20, width: 400 }

test.each<[DragMode, number, number, object]>([
  ['move', 40, 30, { x: 60, y: 130 }],
  ['move', -9000, -9000, { x: 2, y: 0 }],
  ['move', 9000, 0, { x: 98 }],
  ['resize', 50, 10, { size: 146 }],
  ['resize', -90, -90, { size: 32 }],
  ['resize', 900, 0, { size: 320 }],
  // From the centre: above, right, below, left.
  ['turn', 0, -50, { rot: 0 }],
  ['turn', 50, 0, { rot: 90 }],
  ['turn', 0, 50, { rot: 180 }],
  ['turn', -50, 0, { rot: 270 }],
])('%s by %i, %i', (mode, dx, dy, expected) => {
  const from = { x: 210, y: 120 }
  expect(dragged({ mode, from, start, layer }, { x: from.x + dx, y: from.y + dy })).toMatchObject(expected)
})
