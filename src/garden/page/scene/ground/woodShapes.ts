import { RoundedBoxGeometry } from 'three/examples/jsm/geometries/RoundedBoxGeometry.js'
import { mergeVertices } from 'three/examples/jsm/utils/BufferGeometryUtils.js'
import {
  placed,
  tinted,
  type Place,
  type Shape,
  type Tint,
  type Triple,
} from '../../../scene/shapes/shapes.ts'

/** A box with soft edges that stands on its place. */
export function block([width, height, depth]: Triple, tint: Tint, place: Place = {}, edge = 0.02): Shape {
  const shape = new RoundedBoxGeometry(width, height, depth, 1, edge).translate(0, height / 2, 0)
  shape.deleteAttribute('uv')
  return placed(tinted(mergeVertices(shape), tint), place)
}

export const wood = {
  bed: ['#8a5a38', '#c08a58'],
  post: ['#7c4f31', '#b58052'],
  fence: ['#ecdcc2', '#fffaf0'],
} as const
