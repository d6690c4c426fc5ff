import { BoxGeometry } from 'three'
import { merged, tinted, type Shape, type Tint, type Triple } from '@/garden/scene/shapes/shapes.ts'
import { partitionColumn, roomDepth } from '../roomGeometry.ts'
import { box } from './furnitureShapes.ts'
import { roomPalette as c } from './roomPalette.ts'

export const wallHeight = 3
const thickness = 0.12
const paper: Tint = ['#f0dfc8', '#f8ecda']
const cut = '#e4cfb4'

/** The sides of a box in the order in which its geometry holds them. */
const sides = ['right', 'left', 'top', 'bottom', 'front', 'back'] as const
type Side = (typeof sides)[number]

/**
 * A piece of wall between two corners. Its outside is left out: whoever turns the view behind a wall looks through it
 * into the room.
 */
function slab(from: Triple, to: Triple, outside?: Side): Shape {
  const [width, height, depth] = [to[0] - from[0], to[1] - from[1], to[2] - from[2]]
  const shape = new BoxGeometry(width, height, depth)
  const faces = [...shape.index!.array]
  if (outside) faces.splice(sides.indexOf(outside) * 6, 6)
  shape.setIndex(faces)
  shape.clearGroups()
  shape.translate(from[0] + width / 2, from[1] + height / 2, from[2] + depth / 2)
  return tinted(shape, height > 0.5 ? paper : cut)
}

/** The left wall stands round its window. */
const leftWall = (): Shape[] => [
  slab([-thickness, 0, 0], [0, 1, roomDepth], 'left'),
  slab([-thickness, 2.2, 0], [0, wallHeight, roomDepth], 'left'),
  slab([-thickness, 1, 0], [0, 2.2, 2], 'left'),
  slab([-thickness, 1, 4], [0, 2.2, roomDepth], 'left'),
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
    slab([from, 0, 0], [to, wallHeight, 2]),
    slab([from, 0, 4], [to, 0.9, roomDepth]),
    box([0.24, 0.05, 2.08], c.woodDark, { p: [partitionColumn + 0.5, 0.9, 5], edge: 0.02 }),
    box([0.22, wallHeight, 0.06], c.woodDark, { p: [partitionColumn + 0.5, 0, 2], edge: 0.02 }),
  ]
}

/** Everything of the room that never moves, but for its floor. */
export function roomWalls(width: number): Shape {
  const skirting = { edge: 0.012 }
  return merged([
    slab([-thickness, 0, -thickness], [width, wallHeight, 0], 'back'),
    ...leftWall(),
    ...windowFrame(),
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
