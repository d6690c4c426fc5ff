/*
 * Builds the fixed furnishing of the second room's back wall: a band of upright boards, a shelf
 * with things on it, and a string of lights above. All of it is laid out along x between the
 * partition's right face and the full width of the room, with z measured from the wall at 0. The
 * pieces are gathered into one flat list, which backWall merges into its own shape when the room
 * is wide enough for a partition.
 */
import { box } from '@/garden/scene/shapes/box.ts'
import type { Shape, Triple } from '@/garden/scene/shapes/shapes.ts'
import { partitionColumn, roomWidth } from '../roomGeometry.ts'
import { drum, egg, moved, rod, turned } from './furnitureShapes.ts'
import { smallPlant } from './models/plants.ts'
import { roomPalette as c } from './roomPalette.ts'

/** What the second room has of its own on its back wall, all of it above or behind what the user puts there. */

const from = partitionColumn + 0.58
const to = roomWidth(true)
const middle = (from + to) / 2

/**
 * The boards run from 0.1 to 0.96. Their feet go behind the 0.12 high skirting and their tops into
 * the rail that starts at 0.95, so no gap shows at either end.
 */
const boards = (): Shape[] => {
  const count = 14
  const width = (to - from) / count
  return [
    ...Array.from({ length: count }, (_, index) =>
      box([width - 0.008, 0.86, 0.024], '#fbf4e6', {
        p: [from + width * (index + 0.5), 0.1, 0.012],
        edge: 0.008,
      }),
    ),
    box([to - from, 0.045, 0.05], c.woodLight, { p: [middle, 0.95, 0.025], edge: 0.012 }),
  ]
}

const jar = (tint: string): Shape[] => [
  drum([0.07, 0.075, 0.15], tint, { edge: 0.02 }, 16),
  drum([0.05, 0.05, 0.03], c.woodLight, { p: [0, 0.15, 0] }, 14),
]

/**
 * The profile runs up the outside, over the rim and back down the inside to the axis, which gives
 * the bowl a thickness.
 */
const bowl = (): Shape =>
  turned(
    [
      [0, 0],
      [0.06, 0],
      [0.13, 0.09],
      [0.12, 0.092],
      [0.05, 0.02],
      [0, 0.02],
    ],
    c.blue,
  )

/** A plant that lets its shoots hang down. */
function trailing(): Shape[] {
  // The tips end at -0.16, -0.30, -0.23 and -0.16, so that neighbours differ in length.
  const shoots = [-0.09, -0.02, 0.06, 0.12].map((x, index): readonly Triple[] => [
    [x * 0.4, 0.16, 0.02],
    [x, 0.2, 0.1],
    [x * 1.4, 0.02, 0.15],
    [x * 1.5, -0.16 - 0.07 * ((index * 2) % 3), 0.14],
  ])
  // The first point of a shoot lies in the pot and stays bare. The other three carry a pair of
  // leaves each: 4 × 3 × 2 = 24 leaves.
  return [
    drum([0.07, 0.09, 0.14], c.terracotta, { edge: 0.014 }, 18),
    ...shoots.map((points) => rod(points, [0.007, 0.005], c.leafDark, {}, 5)),
    ...shoots.flatMap((points, shoot) =>
      points.slice(1).flatMap(([x, y, z], at) =>
        [-1, 1].map((side) =>
          egg(
            [0.036, 0.012, 0.026],
            (shoot + at) % 2 ? c.leaf : c.leafDark,
            {
              p: [x + side * 0.03, y + side * 0.02, z + 0.01],
              rot: [0.7, 0, side * 0.5],
            },
            7,
          ),
        ),
      ),
    ),
  ]
}

/**
 * The upper face of the board. Things stand at this height, so the board itself is placed its own
 * thickness of 0.05 lower.
 */
const shelfTop = 2.28

function shelf(): Shape[] {
  const spines = [c.terracotta, c.mustard, c.sage, c.plum, c.blue, c.cream]
  const books = spines.map((tint, index) =>
    box([0.05, 0.2 + 0.025 * (index % 3), 0.15], tint, {
      p: [middle + 0.35 + index * 0.055, shelfTop, 0.14],
      edge: 0.008,
    }),
  )
  // The small plant is doubled before it is moved; the other way round, its distance from the
  // origin would double too.
  return [
    box([3.5, 0.05, 0.27], c.wood, { p: [middle, shelfTop - 0.05, 0.135], edge: 0.014 }),
    ...[-1.4, 0, 1.4].map((x) =>
      box([0.045, 0.17, 0.2], c.woodDark, { p: [middle + x, shelfTop - 0.22, 0.1], edge: 0.012 }),
    ),
    ...moved(trailing(), [middle - 1.45, shelfTop, 0.14]),
    ...moved(jar('#d9e3d2'), [middle - 1, shelfTop, 0.13]),
    ...moved(jar('#f0cfa0'), [middle - 0.78, shelfTop, 0.14]),
    ...moved([bowl()], [middle - 0.3, shelfTop, 0.14]),
    ...books,
    ...moved(
      smallPlant().map((part) => part.scale(2, 2, 2)),
      [middle + 0.95, shelfTop, 0.14],
    ),
    ...moved(trailing(), [middle + 1.45, shelfTop, 0.14], 0.5),
  ]
}

/** The bulbs of a string of lights that hangs in three bows. */
export const bulbs: readonly Triple[] = Array.from({ length: 19 }, (_, index): Triple => {
  // 19 bulbs leave 18 steps, six to a bow: indexes 0, 6, 12 and 18 hang at 2.9, and index 3 at the
  // lowest, 2.74.
  const along = index / 18
  return [from + 0.1 + (to - from - 0.2) * along, 2.9 - 0.16 * Math.abs(Math.sin(along * Math.PI * 3)), 0.05]
})

/**
 * The wire runs through the same points that place the bulbs, so the two stay together when the
 * bows change.
 */
export const secondRoom = (): Shape[] => [
  ...boards(),
  ...shelf(),
  rod(bulbs, [0.006, 0.006], c.woodDark, {}, 4),
  ...bulbs.map(([x, y, z]) => egg([0.022, 0.03, 0.022], '#ffe6a8', { p: [x, y - 0.03, z] }, 8)),
]
