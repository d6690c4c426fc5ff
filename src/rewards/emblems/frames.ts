import type { BadgeRarity } from '../badges/badges.ts'
import { circlePath } from '@/ui/icons/circlePath.ts'
import { pointAt } from './motifs/shapes.ts'

type Point = readonly [x: number, y: number]

const ring = (count: number, radiusOf: (k: number) => number): Point[] =>
  Array.from({ length: count }, (_, k) => pointAt(32, 31, radiusOf(k), (k * 360) / count - 90))

const between = ([x, y]: Point, [toX, toY]: Point, share: number): string =>
  `${(x + (toX - x) * share).toFixed(1)} ${(y + (toY - y) * share).toFixed(1)}`

/** A closed shape whose corners are rounded off from the given share of each side on. */
const rounded = (corners: readonly Point[], share: number): string =>
  corners
    .map((corner, k) => {
      const before = corners.at(k - 1)!
      const after = corners[(k + 1) % corners.length]!
      return `${k ? 'L' : 'M'}${between(corner, before, share)}Q${corner.map((value) => value.toFixed(1)).join(' ')} ${between(corner, after, share)}`
    })
    .join('') + 'Z'

/** The outline tells how rare a badge is, also without its colour. On a grid of 64 units. */
export const frames: Readonly<Record<BadgeRarity, string>> = {
  common: circlePath(32, 31, 27),
  rare: rounded(
    ring(6, () => 31),
    0.2,
  ),
  epic: rounded(
    ring(16, (k) => (k % 2 ? 26 : 31.5)),
    0.32,
  ),
  legendary: rounded(
    ring(32, (k) => (k % 2 ? 27 : 31)),
    0.42,
  ),
}
