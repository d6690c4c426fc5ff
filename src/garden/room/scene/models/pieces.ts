/*
 * Builds the hard furniture out of boxes, turned profiles, drums and eggs, each builder returning
 * a fresh list of shapes round the model's own origin. Boxes and drums stand on their `p`, so a
 * part's height plus its `p` gives the level for whatever rests on it. Neighbouring parts often
 * sink a little into each other, which hides the joints. The lamp and the desk each have a second
 * builder for the part that shines, and its numbers must agree with those of the solid part.
 */
import type { Shape } from '@/garden/scene/shapes/shapes.ts'
import { box } from '@/garden/scene/shapes/box.ts'
import { drum, egg, hoop, moved, turned } from '../furnitureShapes.ts'
import { roomPalette as c } from '../roomPalette.ts'
import { smallPlant } from './plants.ts'
import { book } from './seats.ts'

/**
 * The drum inside fills the open cup up to 0.086, just under the rim. The hoop lies flat by
 * default, so a quarter turn stands it up as a handle, and its inner side disappears in the drum.
 */
const mug = (): Shape[] => [
  turned(
    [
      [0, 0],
      [0.045, 0],
      [0.055, 0.015],
      [0.056, 0.1],
      [0.05, 0.104],
      [0.046, 0.09],
    ],
    c.white,
    {},
    18,
  ),
  drum([0.047, 0.047, 0.086], '#a9673a', {}, 14),
  hoop(0.028, 0.008, c.white, { p: [0.062, 0.054, 0], rot: [Math.PI / 2, 0, 0] }),
]

/**
 * The top starts at 0.5 and is 0.045 thick, so the mug and the book stand at 0.545.
 */
export const sideTable = (): Shape[] => [
  turned(
    [
      [0, 0],
      [0.21, 0],
      [0.22, 0.02],
      [0.1, 0.045],
      [0.035, 0.075],
      [0.028, 0.3],
      [0.04, 0.5],
      [0, 0.5],
    ],
    c.woodDark,
  ),
  drum([0.34, 0.36, 0.045], c.woodLight, { p: [0, 0.5, 0], edge: 0.02 }, 40),
  ...moved(mug(), [0.12, 0.545, 0.1], -0.6),
  ...book([-0.09, 0.545, -0.06], 0.35),
]

/**
 * The pole runs from 0.03, inside the foot, to 1.35, which is hidden within the shade's span of
 * 1.14 to 1.48.
 */
export const lampPole = (): Shape[] => [
  turned(
    [
      [0, 0],
      [0.17, 0],
      [0.18, 0.015],
      [0.165, 0.032],
      [0.03, 0.045],
      [0, 0.05],
    ],
    c.ink,
  ),
  drum([0.014, 0.014, 1.32], c.ink, { p: [0, 0.03, 0] }, 10),
  egg([0.026, 0.026, 0.026], c.mustard, { p: [0, 1.5, 0] }, 10),
]

/** A shade seen from both sides: its inside is what shines from below. */
export const lampShade = (): Shape[] => [
  turned(
    [
      [0.25, 1.14],
      [0.256, 1.146],
      [0.16, 1.48],
      [0.152, 1.48],
      [0.246, 1.14],
      [0.25, 1.14],
    ],
    c.cream,
    {},
    36,
  ),
]

/**
 * The bookshelf picks from these with a literal % 7, so the count here and that number must change
 * together.
 */
const spines = [c.terracotta, c.blue, c.mustard, c.sage, c.plum, c.cream, '#5d7488']

export function bookshelf(): Shape[] {
  const back = -0.26
  const sides = [-1, 1].map((x) =>
    box([0.06, 1.6, 0.38], c.woodDark, { p: [x * 0.87, 0, back], edge: 0.018 }),
  )
  // Each board's upper face lies at y + 0.02, thus at 0.08, 0.5, 0.92 and 1.34. The books start
  // from the same levels through 0.08 + shelf * 0.42.
  const shelves = [0.06, 0.48, 0.9, 1.32].map((y) =>
    box([1.7, 0.04, 0.35], c.wood, { p: [0, y - 0.02, back], edge: 0.008 }),
  )
  // Four shelves of nine slots. The filter leaves out shelf 0 slot 0, shelf 1 slot 5 and shelf 3
  // slot 4, so the gaps look casual yet are the same on every build.
  const books = Array.from({ length: 36 }, (_, index) => ({ shelf: Math.floor(index / 9), slot: index % 9 }))
    .filter(({ shelf, slot }) => (7 * shelf + 3 * slot) % 11 !== 0)
    .flatMap(({ shelf, slot }) => {
      // The highest shelf has room for small books only.
      const height = (0.26 + 0.04 * ((shelf + slot) % 3)) * (shelf === 3 ? 0.74 : 1)
      // Neighbours differ by one step and books above each other by three, so equal colours never
      // touch.
      const colour = spines[(3 * shelf + slot) % 7]!
      // Widths are 0.1, 0.125 or 0.15, below the slot spacing of 0.18, so books cannot overlap.
      const width = 0.1 + 0.025 * ((2 * shelf + slot) % 3)
      const at = [-0.72 + slot * 0.18, 0.08 + shelf * 0.42, back + 0.02] as const
      // The cream band is 0.002 wider than the book and stands 0.002 out at the front; flush faces
      // would flicker.
      return [
        box([width, height, 0.24], colour, { p: at, edge: 0.012 }),
        box([width + 0.002, 0.018, 0.2], c.cream, {
          p: [at[0], at[1] + height * 0.72, at[2] + 0.022],
          edge: 0.002,
        }),
      ]
    })
  return [
    ...sides,
    box([1.74, 1.56, 0.03], c.wood, { p: [0, 0.02, back - 0.17], edge: 0.004 }),
    ...shelves,
    box([1.84, 0.05, 0.4], c.woodDark, { p: [0, 1.59, back], edge: 0.02 }),
    ...books,
  ]
}

export function desk(): Shape[] {
  const z = -0.1
  const legs = [-1, 1].flatMap((x) =>
    [-1, 1].map((side) => drum([0.018, 0.026, 0.68], c.ink, { p: [x * 0.78, 0, z + side * 0.28] }, 10)),
  )
  // Each drawer front is centred on the cabinet's front face, so half of its 0.02 depth shows.
  const drawers = [0.37, 0.52].flatMap((y) => [
    box([0.38, 0.135, 0.02], c.wood, { p: [0.55, y, z + 0.27], edge: 0.008 }),
    egg([0.018, 0.018, 0.018], c.mustard, { p: [0.55, y + 0.07, z + 0.295] }, 8),
  ])
  const keys = Array.from({ length: 4 }, (_, row) =>
    box([0.38, 0.012, 0.024], c.white, { p: [-0.1, 0.742, z + 0.125 + row * 0.031], edge: 0.004 }),
  )
  return [
    ...legs,
    box([1.7, 0.05, 0.7], c.woodLight, { p: [0, 0.68, z], edge: 0.022 }),
    box([0.44, 0.32, 0.54], c.woodDark, { p: [0.55, 0.36, z], edge: 0.015 }),
    ...drawers,
    drum([0.12, 0.115, 0.016], c.ink, { p: [-0.1, 0.73, z - 0.17] }),
    drum([0.018, 0.018, 0.18], c.ink, { p: [-0.1, 0.735, z - 0.18] }, 10),
    box([0.72, 0.43, 0.035], c.ink, { p: [-0.1, 0.84, z - 0.17], edge: 0.017 }),
    box([0.42, 0.014, 0.15], c.grey, { p: [-0.1, 0.73, z + 0.17], edge: 0.006 }),
    ...keys,
    egg([0.032, 0.018, 0.046], c.white, { p: [0.2, 0.737, z + 0.17] }, 12),
    ...moved(smallPlant(), [0.64, 0.73, z - 0.14]),
  ]
}

/**
 * The -0.1 repeats the desk's own z and must move with it. The monitor's front lies at -0.2525 and
 * this panel reaches -0.249, so it shows by 0.0035.
 */
export const deskScreen = (): Shape[] => [
  box([0.67, 0.375, 0.004], '#bfe0f5', { p: [-0.1, 0.868, -0.1 - 0.151], edge: 0.001 }),
]

/** Hangs 1.65 up, its back at z = 0. */
export function painting(): Shape[] {
  const [middle, z] = [1.65, 0.024]
  // A box stands on its `p`, so half the height is taken off to make y the bar's centre, measured
  // from the middle of the picture.
  const bar = (width: number, height: number, x: number, y: number) =>
    box([width, height, 0.05], c.woodDark, { p: [x, middle + y - height / 2, 0.025], edge: 0.012 })
  // The layers step forwards: the warm ground ends at z 0.029, the disc at 0.031, the blue at
  // 0.035 and the pale strokes at 0.038. The blue therefore covers the disc's lower rim, and the
  // frame, 0.05 deep, stands proud of them all.
  return [
    bar(0.82, 0.06, 0, 0.28),
    bar(0.82, 0.06, 0, -0.28),
    bar(0.06, 0.62, 0.38, 0),
    bar(0.06, 0.62, -0.38, 0),
    box([0.72, 0.33, 0.01], ['#fbc774', '#e2714f'], { p: [0, middle - 0.07, z], edge: 0.001 }),
    egg([0.075, 0.075, 0.006], '#fff0c9', { p: [0.09, middle + 0.01, z + 0.001] }, 20),
    box([0.72, 0.2, 0.006], ['#3f6690', '#7ba3bd'], { p: [0, middle - 0.26, z + 0.008], edge: 0.001 }),
    ...[0.14, 0.1, 0.17, 0.08].map((width, index) =>
      box([width, 0.012, 0.004], '#ffe2a8', {
        p: [0.09 + (index % 2) * 0.02, middle - 0.1 - index * 0.04, z + 0.012],
        edge: 0.001,
      }),
    ),
  ]
}
