/*
 * Builds a tinted box with rounded edges, raised by half its height so that its foot and not its
 * middle lies at the origin before it is placed.
 */
import { RoundedBoxGeometry } from 'three/examples/jsm/geometries/RoundedBoxGeometry.js'
import { mergeVertices } from 'three/examples/jsm/utils/BufferGeometryUtils.js'
import { placed, tinted, type Place, type Shape, type Tint, type Triple } from './shapes.ts'

export type Soft = Place & {
  /** Radius of the edges. */
  readonly edge?: number
}

/** Stands on its `p`. */
export function box([width, height, depth]: Triple, tint: Tint, { edge = 0.02, ...place }: Soft = {}): Shape {
  // An edge can't be rounder than half the thinnest side: a board 0.02 thick gets 0.01.
  const radius = Math.min(edge, width / 2, height / 2, depth / 2)
  const shape = new RoundedBoxGeometry(width, height, depth, radius > 0.03 ? 3 : 1, radius)
  shape.deleteAttribute('uv')
  return placed(tinted(mergeVertices(shape.translate(0, height / 2, 0)), tint), place)
}
