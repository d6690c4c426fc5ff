/*
 * Builds the rug and the sleeping cat. The cat's body and tail are rods along flat arcs, and its
 * stripes and head are placed by the same radii and heights, so a change to one arc has to be
 * carried over to the parts that sit on it. The head is made round its own centre and then moved
 * into place as a whole.
 */
import type { Shape, Triple } from '@/garden/scene/shapes/shapes.ts'
import { drum, egg, hoop, moved, rod, turned } from '../furnitureShapes.ts'
import { roomPalette as c } from '../roomPalette.ts'

/**
 * Each smaller disc is 0.005 higher than the last, so it shows on top without flicker. The
 * highest, 0.026, must stay below the 0.032 at which groundShade lays its patch, or the rug would
 * cover the shade.
 */
export const rug = (): Shape[] => [
  drum([0.95, 0.95, 0.016], c.terracotta, { edge: 0.008 }, 56),
  drum([0.68, 0.68, 0.021], c.cream, { edge: 0.006 }, 48),
  drum([0.4, 0.4, 0.026], c.mustard, { edge: 0.006 }, 40),
]

/** Points on a flat arc round the middle, from one angle to another. */
const arc = (radius: number, y: number, from: number, to: number, points: number): Triple[] =>
  Array.from({ length: points }, (_, index) => {
    // Both ends are included, so at least two points are needed: with one the division is 0 / 0.
    // From 2.75 to 1.1 in nine points, the fifth lies at 1.925.
    const angle = from + ((to - from) * index) / (points - 1)
    return [Math.cos(angle) * radius, y, Math.sin(angle) * radius]
  })

const fur = { coat: c.orange, stripe: '#d06f2c', light: '#ffe6c8', nose: '#e58a8a' }

/** Looks along +z and rests on its chin; round its own middle. */
function catHead(): Shape[] {
  // Multiplying x and the sideways tilt by the side makes each pair a mirror image.
  const sides = [-1, 1]
  return [
    egg([0.118, 0.098, 0.105], fur.coat, {}, 20),
    ...sides.map((side) =>
      drum(
        [0.05, 0.006, 0.085],
        fur.coat,
        { p: [side * 0.066, 0.06, -0.012], rot: [0.1, 0, -side * 0.3], edge: 0.005 },
        12,
      ),
    ),
    ...sides.map((side) =>
      drum(
        [0.03, 0.004, 0.058],
        fur.nose,
        { p: [side * 0.064, 0.066, 0.016], rot: [0.1, 0, -side * 0.3], edge: 0.003 },
        8,
      ),
    ),
    ...sides.map((side) => egg([0.036, 0.028, 0.03], fur.light, { p: [side * 0.024, -0.034, 0.09] }, 10)),
    egg([0.013, 0.009, 0.01], fur.nose, { p: [0, -0.012, 0.108] }, 8),
    // Asleep: each eye is a small bow.
    ...sides.map((side) =>
      rod(
        [
          [side * 0.032, 0.014, 0.1],
          [side * 0.05, 0.003, 0.097],
          [side * 0.068, 0.014, 0.086],
        ],
        [0.005, 0.005],
        '#5b3424',
        {},
        6,
      ),
    ),
    ...[-0.028, 0, 0.028].map((x) =>
      egg([0.008, 0.008, 0.045], fur.stripe, { p: [x, 0.09, 0.022], rot: [0.35, 0, 0] }, 8),
    ),
  ]
}

/** Curled up on its cushion, the chin on its tail. */
export function cat(): Shape[] {
  // The level of the hollow in the cushion, not of the room's floor.
  const floor = 0.1
  // The hoops ring the body's own centre line, radius 0.165 and height floor + 0.09. The turn of
  // -pi / 2 - angle sets each one square across the arc. At 0.131 + 0.014 they reach 0.145, just
  // beyond the body's greatest thickness of 0.14.
  const stripes = [-0.75, -1.25, -1.75, -2.25].map((angle) =>
    hoop(0.131, 0.014, fur.stripe, {
      p: [Math.cos(angle) * 0.165, floor + 0.09, Math.sin(angle) * 0.165],
      rot: [0, -Math.PI / 2 - angle, Math.PI / 2],
    }),
  )
  // The body runs from 0.55 backwards to -3.9, which leaves the front open for head and tail, and
  // the egg fills the hole in the middle. The light tip starts at 1.12, slightly before the tail
  // ends at 1.1, with the same radius of 0.034, so the joint stays closed.
  return [
    turned(
      [
        [0, 0],
        [0.34, 0],
        [0.4, 0.03],
        [0.42, 0.075],
        [0.4, 0.12],
        [0.35, 0.135],
        [0.28, 0.1],
        [0, 0.085],
      ],
      c.plum,
      {},
      40,
    ),
    rod(arc(0.165, floor + 0.09, 0.55, -3.9, 12), [0.09, 0.125, 0.138, 0.14, 0.135, 0.11], fur.coat, {}, 18),
    egg([0.17, 0.12, 0.17], fur.coat, { p: [0, floor + 0.04, 0] }),
    ...stripes,
    ...moved(catHead(), [0.115, floor + 0.125, 0.2], 0.25),
    rod(arc(0.3, floor + 0.05, 2.75, 1.1, 9), [0.03, 0.038, 0.038, 0.034], fur.coat, {}, 12),
    rod(arc(0.3, floor + 0.05, 1.12, 0.86, 4), [0.034, 0.028], fur.light, {}, 12),
  ]
}
