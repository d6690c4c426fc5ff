import type { SampleRow } from './fillStore.ts'

type Placed = readonly [itemId: string, x: number, z: number, rot?: number]

const placed: readonly Placed[] = [
  ['room-bed', 0, 0, 3],
  ['room-window', 0, 2, 3],
  ['room-desk', 0, 4, 3],
  ['room-chair', 1, 4, 1],
  ['room-bookshelf', 3, 0],
  ['room-plant', 5, 0],
  ['room-painting', 1, 0],
  ['room-rug', 3, 2],
  ['room-armchair', 4, 2],
  ['room-lamp', 5, 2],
  ['room-sidetable', 5, 3],
  ['room-cat', 3, 3],
  ['vase:tulip', 2, 5],
]
const stored = ['room-chair', 'vase:lavender:rare', 'vase:daisy', 'vase:daisy']

/** A room that somebody has furnished over a few months. */
export const sampleRoom = (at: (days: number, time: string) => string): readonly SampleRow[] => [
  { id: 'starter-cactus', item_id: 'room-cactus', placed: 1, x: 5, z: 5, created_at: at(-90, '09:00') },
  ...placed.map(([item_id, x, z, rot = 0], index) => ({
    id: `room-${index}`,
    item_id,
    placed: 1,
    x,
    z,
    rot,
    created_at: at(index - 60, '18:00'),
  })),
  ...stored.map((item_id, index) => ({
    id: `stored-${index}`,
    item_id,
    placed: 0,
    created_at: at(index - 9, '18:00'),
  })),
]
