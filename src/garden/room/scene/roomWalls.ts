import { BoxGeometry } from 'three'
import { merged, tinted, type Shape, type Triple } from '@/garden/scene/shapes/shapes.ts'
import { partitionColumn, roomDepth } from '../roomGeometry.ts'
import { box } from '@/garden/scene/shapes/box.ts'
import { rod, sheet } from './furnitureShapes.ts'
import { roomPalette as c } from './roomPalette.ts'
import { secondRoom } from './secondRoom.ts'

export const wallHeight = 3
const thickness = 0.12
const paper = '#f7ead8'
/** Of the second room. */
const greenPaper = '#c9d6bd'

/** The sides of a box in the order in which its geometry holds them. */
const sides = ['right', 'left', 'top', 'bottom', 'front', 'back'] as const
type Side = (typeof sides)[number]

/** A piece of wall between two corners, with these sides only. */
const slab = (from: Triple, to: Triple, ...shown: readonly Side[]): Shape =>
  papered(paper, from, to, ...shown)

function papered(tint: string, from: Triple, to: Triple, ...shown: readonly Side[]): Shape {
  const [width, height, depth] = [to[0] - from[0], to[1] - from[1], to[2] - from[2]]
  const shape = new BoxGeometry(width, height, depth)
  const faces = [...shape.index!.array]
  shape.setIndex(sides.flatMap((side, at) => (shown.includes(side) ? faces.slice(at * 6, at * 6 + 6) : [])))
  shape.clearGroups()
  shape.translate(from[0] + width / 2, from[1] + height / 2, from[2] + depth / 2)
  return tinted(shape, tint)
}

/**
 * The left wall in pieces round its window, corner to corner, since any other joint lets light through. No wall has an
 * outside, where nobody looks.
 */
function wallRoundWindow(): Shape[] {
  const heights = [0, 1, 2.2, wallHeight]
  const lengths = [0, 2, 4, roomDepth]
  return [0, 1, 2].flatMap((row) =>
    [0, 1, 2].flatMap((column) => {
      if (row === 1 && column === 1) return []
      const shown: Side[] = ['right']
      if (row === 2 || column === 1) shown.push('top')
      if (row === 2 && column === 1) shown.push('bottom')
      if (column === 2 || row === 1) shown.push('front')
      if (row === 1 && column === 2) shown.push('back')
      return slab(
        [-thickness, heights[row]!, lengths[column]!],
        [0, heights[row + 1]!, lengths[column + 1]!],
        ...shown,
      )
    }),
  )
}

/** A curtain in folds, from its rail to the sill. */
const curtain = (from: number, to: number): Shape => {
  const across = 24
  const heights = [1.01, 1.4, 1.9, 2.36]
  const rows = heights.map((y) =>
    Array.from({ length: across + 1 }, (_, step): Triple => {
      const along = step / across
      return [0.075 + 0.022 * Math.sin(along * Math.PI * 7), y, from + (to - from) * along]
    }),
  )
  return sheet(rows.toReversed(), ['#e9b79c', '#f3d0ba'])
}

const curtains = (): Shape[] => [
  rod(
    [
      [0.075, 2.37, 1.82],
      [0.075, 2.37, 4.18],
    ],
    [0.016, 0.016],
    c.woodDark,
  ),
  curtain(1.88, 2.2),
  curtain(3.8, 4.12),
]

const windowFrame = (): Shape[] => [
  box([0.05, 1.2, 0.05], c.white, { p: [-0.06, 1, 3], edge: 0.012 }),
  box([0.05, 0.05, 2], c.white, { p: [-0.06, 1.575, 3], edge: 0.012 }),
  ...[2.02, 3.98].map((z) => box([0.07, 1.2, 0.05], c.white, { p: [-0.06, 1, z], edge: 0.01 })),
  box([0.07, 0.05, 2], c.white, { p: [-0.06, 2.15, 3], edge: 0.01 }),
  box([0.26, 0.045, 2.16], c.white, { p: [0.01, 0.9575, 3], edge: 0.018 }),
]

/** Full height behind the doorway, and low in front of it, so that both rooms are seen. */
function partition(): Shape[] {
  const from = partitionColumn + 0.5 - 0.08
  const to = partitionColumn + 0.5 + 0.08
  return [
    slab([from, 0, 0], [to, wallHeight, 2], 'left', 'right', 'top', 'front'),
    slab([from, 0, 4], [to, 0.9, roomDepth], 'left', 'right', 'front', 'back'),
    box([0.24, 0.05, 2.08], c.woodDark, { p: [partitionColumn + 0.5, 0.9, 5], edge: 0.02 }),
    papered(greenPaper, [to, 0, 0], [to + 0.005, wallHeight, 2], 'right'),
    papered(greenPaper, [to, 0, 4], [to + 0.005, 0.9, roomDepth], 'right'),
    box([0.22, wallHeight, 0.06], c.woodDark, { p: [partitionColumn + 0.5, 0, 2], edge: 0.02 }),
    box([0.18, 2.2, 0.06], c.woodDark, { p: [partitionColumn + 0.5, 0, 4], edge: 0.02 }),
    box([0.18, 0.09, 2.1], c.woodDark, { p: [partitionColumn + 0.5, 2.18, 3], edge: 0.02 }),
  ]
}

export function backWall(width: number): Shape {
  const [from, to] = [
    [-thickness, 0, -thickness],
    [width, wallHeight, 0],
  ] as const
  if (width <= partitionColumn + 1) return slab(from, to, 'front', 'top', 'right')
  const seam = partitionColumn + 0.5
  return merged([
    slab(from, [seam, wallHeight, 0], 'front', 'top'),
    papered(greenPaper, [seam, 0, -thickness], to, 'front', 'top', 'right'),
    ...secondRoom(),
  ])
}

export const leftWall = (): Shape => merged([...wallRoundWindow(), ...windowFrame(), ...curtains()])

/** The woodwork along the floor and, with two rooms, the wall between them. */
export function woodwork(width: number): Shape {
  const skirting = { edge: 0.012 }
  return merged([
    box([width, 0.12, 0.035], c.woodDark, { p: [width / 2, 0, 0.0175], ...skirting }),
    box([0.035, 0.12, roomDepth], c.woodDark, { p: [0.0175, 0, roomDepth / 2], ...skirting }),
    // The floor lies on a board, whose edge is seen from the open sides.
    box([width + 0.24, 0.2, roomDepth + 0.24], c.woodDark, {
      p: [width / 2, -0.21, roomDepth / 2],
      edge: 0.04,
    }),
    ...(width > partitionColumn + 1 ? partition() : []),
  ])
}
