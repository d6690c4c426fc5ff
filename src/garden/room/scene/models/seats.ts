/*
 * Builds what one sits or lies on, from the legs up: a hard frame, then softer layers that each
 * begin slightly below the top of the one beneath. Those overlaps close the gaps that rounded
 * edges and leaning legs would leave. The legs and the book are helpers that take sizes or a
 * place; the book also lies on the side table.
 */
import type { Shape, Triple } from '@/garden/scene/shapes/shapes.ts'
import { box } from '@/garden/scene/shapes/box.ts'
import { cushion, drum } from '../furnitureShapes.ts'
import { roomPalette as c } from '../roomPalette.ts'

/** For a table or a bench. */
export const book = (at: Triple, turn: number): Shape[] => [
  box([0.22, 0.045, 0.16], c.blue, { p: at, rot: [0, turn, 0], edge: 0.008 }),
  box([0.205, 0.03, 0.15], c.white, {
    p: [at[0] + 0.012, at[1] + 0.0075, at[2] + 0.008],
    rot: [0, turn, 0],
    edge: 0.002,
  }),
]

/** Four legs that lean outwards a little. */
const legs = (width: number, depth: number, height: number, colour: string, thickness = 0.03): Shape[] =>
  [-1, 1].flatMap((x) =>
    [-1, 1].map((z) =>
      drum(
        [thickness * 0.7, thickness, height],
        colour,
        { p: [(x * width) / 2, 0, (z * depth) / 2], rot: [-z * 0.06, 0, x * 0.06] },
        10,
      ),
    ),
  )

export function chair(): Shape[] {
  // The posts lean back by 0.12, and the rails below take the same tilt. Their z has to follow the
  // lean: 0.24 above the posts' feet gives about -0.229, and the lower rail is at -0.232.
  const posts = [-1, 1].map((x) =>
    drum([0.024, 0.02, 0.52], c.wood, { p: [x * 0.2, 0.44, -0.2], rot: [-0.12, 0, 0] }, 10),
  )
  // The legs are 0.44 high but the seat begins at 0.42, which buries their slanted ends.
  return [
    ...legs(0.4, 0.4, 0.44, c.woodDark),
    box([0.5, 0.05, 0.48], c.wood, { p: [0, 0.42, 0], edge: 0.024 }),
    cushion([0.44, 0.09, 0.42], c.sage, { p: [0, 0.495, 0.005] }),
    ...posts,
    box([0.48, 0.13, 0.035], c.wood, { p: [0, 0.83, -0.252], rot: [-0.12, 0, 0], edge: 0.017 }),
    box([0.4, 0.05, 0.026], c.wood, { p: [0, 0.68, -0.232], rot: [-0.12, 0, 0], edge: 0.012 }),
  ]
}

export function armchair(): Shape[] {
  const light = '#86aed0'
  // The inner faces lie at x 0.26 on either side, which is exactly the room that the seat cushion
  // of 0.52 fills.
  const arms = [-1, 1].map((x) => box([0.15, 0.4, 0.66], c.blue, { p: [x * 0.335, 0.13, 0.02], edge: 0.07 }))
  // A cushion lies flat by default; the tilt of 1.25, about 72 degrees, stands the mustard one
  // against the back with its face to the front.
  return [
    ...legs(0.58, 0.52, 0.15, c.woodDark, 0.032),
    box([0.68, 0.2, 0.66], c.blue, { p: [0, 0.13, 0.02], edge: 0.06 }),
    box([0.78, 0.76, 0.19], c.blue, { p: [0, 0.15, -0.27], rot: [-0.1, 0, 0], edge: 0.09 }),
    ...arms,
    box([0.52, 0.15, 0.54], light, { p: [0, 0.31, 0.06], edge: 0.06 }),
    cushion([0.34, 0.15, 0.32], c.mustard, { p: [0.07, 0.6, -0.1], rot: [1.25, 0.18, 0.12] }),
  ]
}

export function windowSeat(): Shape[] {
  // Centred on the body's front at z 0.3, so 0.01 of each door stands out, with gaps of 0.07
  // between them.
  const doors = [-0.6, 0, 0.6].map((x) => box([0.53, 0.24, 0.02], c.white, { p: [x, 0.09, 0.3], edge: 0.01 }))
  // The seat pad ends at 0.385 + 0.11 = 0.495, the height at which the book lies.
  return [
    box([1.84, 0.05, 0.56], c.woodLight, { p: [0, 0, 0], edge: 0.01 }),
    box([1.88, 0.36, 0.6], c.cream, { p: [0, 0.03, 0], edge: 0.03 }),
    ...doors,
    box([1.82, 0.11, 0.58], c.mustard, { p: [0, 0.385, 0.005], edge: 0.05 }),
    cushion([0.46, 0.17, 0.42], c.sage, { p: [-0.62, 0.69, -0.16], rot: [1.2, 0.12, 0] }),
    cushion([0.42, 0.16, 0.4], c.terracotta, { p: [-0.24, 0.67, -0.13], rot: [1.15, -0.14, 0.08] }),
    ...book([0.5, 0.495, 0.05], 0.5),
  ]
}

export function bed(): Shape[] {
  // The small turn takes the sign of x, so the two mirror each other. The tilt lifts the edge by
  // the headboard.
  const pillows = [-1, 1].map((x) =>
    cushion([0.72, 0.2, 0.46], c.cream, { p: [x * 0.41, 0.58, -0.98], rot: [0.22, x * 0.05, 0] }),
  )
  // The blanket is 1.76 wide over a mattress of 1.68, so it hangs down 0.04 on each side. The
  // cream fold is wider by another 0.01 and covers the blanket's upper end.
  return [
    ...legs(1.64, 2.6, 0.16, c.woodDark, 0.05),
    box([1.8, 0.2, 2.74], c.wood, { p: [0, 0.12, 0.02], edge: 0.04 }),
    box([1.84, 0.96, 0.1], c.woodDark, { p: [0, 0, -1.36], edge: 0.045 }),
    box([1.68, 0.24, 2.6], c.white, { p: [0, 0.26, 0.03], edge: 0.09 }),
    box([1.76, 0.25, 1.62], c.sage, { p: [0, 0.285, 0.56], edge: 0.1 }),
    box([1.77, 0.06, 0.32], c.cream, { p: [0, 0.5, -0.3], edge: 0.03 }),
    ...pillows,
  ]
}
