import {
  BufferAttribute,
  BufferGeometry,
  Color,
  CylinderGeometry,
  Euler,
  Matrix4,
  Quaternion,
  SphereGeometry,
  Vector3,
} from 'three'
import { mergeGeometries } from 'three/examples/jsm/utils/BufferGeometryUtils.js'

/**
 * Models are put together from coloured shapes and merged, so that each is drawn in one go. The colours stand in the
 * corners of the shapes: `litMaterial` shows them.
 */
export type Shape = BufferGeometry

export type Triple = readonly [x: number, y: number, z: number]

/** One colour, or one at the lower and one at the upper end. */
export type Tint = string | readonly [low: string, high: string]

export type Place = {
  readonly p?: Triple
  readonly rot?: Triple
  readonly scale?: number | Triple
}

const tints = (tint: Tint): readonly [Color, Color] =>
  typeof tint === 'string' ? [new Color(tint), new Color(tint)] : [new Color(tint[0]), new Color(tint[1])]

/** Colours each corner by its height, from 0 to 1. */
export function colour(shape: Shape, tint: Tint, heightOf: (corner: number) => number): Shape {
  const [low, high] = tints(tint)
  const count = shape.getAttribute('position').count
  const colours = new Float32Array(count * 3)
  const mixed = new Color()
  for (let corner = 0; corner < count; corner++)
    mixed.lerpColors(low, high, heightOf(corner)).toArray(colours, corner * 3)
  shape.setAttribute('color', new BufferAttribute(colours, 3))
  shape.deleteAttribute('uv')
  return shape
}

/** Colours a shape from its lowest to its highest point. */
export function tinted(shape: Shape, tint: Tint): Shape {
  shape.computeBoundingBox()
  const { min, max } = shape.boundingBox!
  const corners = shape.getAttribute('position')
  const height = max.y - min.y || 1
  return colour(shape, tint, (corner) => (corners.getY(corner) - min.y) / height)
}

export function placed(shape: Shape, { p = [0, 0, 0], rot = [0, 0, 0], scale = 1 }: Place): Shape {
  const size = typeof scale === 'number' ? new Vector3(scale, scale, scale) : new Vector3(...scale)
  const turn = new Quaternion().setFromEuler(new Euler(...rot))
  return shape.applyMatrix4(new Matrix4().compose(new Vector3(...p), turn, size))
}

export function merged(shapes: readonly Shape[]): Shape {
  const whole = mergeGeometries([...shapes])
  for (const shape of shapes) shape.dispose()
  return whole
}

export const ball = (radius: number, tint: Tint, place: Place = {}, around = 10): Shape =>
  placed(tinted(new SphereGeometry(radius, around, Math.max(6, around - 3)), tint), place)

export const pole = (
  top: number,
  bottom: number,
  height: number,
  tint: Tint,
  place: Place = {},
  around = 6,
): Shape => placed(tinted(new CylinderGeometry(top, bottom, height, around), tint), place)

/** A stalk from the ground to `height`, bowed a little to one side on its way. */
export function stalk(height: number, radius: number, tint: Tint, bow = 0): Shape {
  const shape = new CylinderGeometry(radius * 0.7, radius, height, 6, 4, true)
  const corners = shape.getAttribute('position')
  for (let corner = 0; corner < corners.count; corner++) {
    const along = corners.getY(corner) / height + 0.5
    corners.setX(corner, corners.getX(corner) + bow * Math.sin(Math.PI * along))
  }
  shape.translate(0, height / 2, 0)
  shape.computeVertexNormals()
  return tinted(shape, tint)
}

/** Lets light from above fall on a shape as if it were that much flatter: no leaf or petal turns black from any side. */
export function softened(shape: Shape, share: number): Shape {
  const normals = shape.getAttribute('normal')
  const normal = new Vector3()
  for (let corner = 0; corner < normals.count; corner++) {
    normal.fromBufferAttribute(normals, corner).multiplyScalar(1 - share)
    normal.y += share
    normal.normalize()
    normals.setXYZ(corner, normal.x, normal.y, normal.z)
  }
  return shape
}

/** Copies of a shape round the upright axis, each made for its number. */
export const ring = (count: number, make: (index: number) => Shape, from = 0): readonly Shape[] =>
  Array.from({ length: count }, (_, index) => make(index).rotateY(from + (index / count) * Math.PI * 2))

/** The same colour in more or less light: -1 is black, 1 a warm white. */
export function shade(tint: string, by: number): string {
  const colour = new Color(tint)
  return `#${(by < 0 ? colour.multiplyScalar(1 + by) : colour.lerp(new Color('#fffbe8'), by)).getHexString()}`
}
