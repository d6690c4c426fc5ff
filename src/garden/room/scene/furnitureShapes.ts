import {
  BufferAttribute,
  BufferGeometry,
  CatmullRomCurve3,
  LatheGeometry,
  SphereGeometry,
  TorusGeometry,
  Vector2,
  Vector3,
} from 'three'
import { mergeVertices } from 'three/examples/jsm/utils/BufferGeometryUtils.js'
import type { Soft } from '@/garden/scene/shapes/box.ts'
import {
  ball,
  placed,
  tinted,
  type Place,
  type Shape,
  type Tint,
  type Triple,
} from '@/garden/scene/shapes/shapes.ts'

/** What furniture is built of, beside the shapes that the plants are made of. Things stand on their `p`. */

/** Shared corners, so that the light runs smoothly over them. */
function smooth(shape: BufferGeometry): BufferGeometry {
  shape.deleteAttribute('uv')
  shape.deleteAttribute('normal')
  const joined = mergeVertices(shape, 1e-5)
  joined.computeVertexNormals()
  return joined
}

const finish = (shape: BufferGeometry, tint: Tint, place: Place): Shape => placed(tinted(shape, tint), place)

/** Radius and height of each point, from the bottom up. */
type Profile = readonly (readonly [radius: number, height: number])[]

export const turned = (profile: Profile, tint: Tint, place: Place = {}, sides = 28): Shape =>
  finish(
    new LatheGeometry(
      profile.map(([radius, height]) => new Vector2(radius, height)),
      sides,
    ),
    tint,
    place,
  )

/** A drum, or with another radius at its top a bucket, with softened edges. */
export function drum(
  [bottom, top, height]: readonly [bottom: number, top: number, height: number],
  tint: Tint,
  { edge = 0.012, ...place }: Soft = {},
  sides = 28,
): Shape {
  const soft = Math.min(edge, height / 2, bottom || edge, top || edge)
  const corner = (radius: number, y: number, inwards: number): Profile =>
    [0, 0.5, 1].map((share) => {
      const angle = (share * Math.PI) / 2
      const along = inwards > 0 ? Math.sin(angle) : Math.cos(angle)
      const up = inwards > 0 ? 1 - Math.cos(angle) : Math.sin(angle) - 1
      return [Math.max(0, radius - soft + soft * along), y + soft * up]
    })
  return turned(
    [[0, 0], ...corner(bottom, 0, 1), ...corner(top, height, -1), [0, height]],
    tint,
    place,
    sides,
  )
}

/** A ball with a width, height and depth of its own; `p` is its centre. */
export const egg = (radii: Triple, tint: Tint, place: Place = {}, around = 16): Shape =>
  ball(1, tint, { ...place, scale: radii }, around)

/** `p` is its centre; it lies flat. */
export const hoop = (radius: number, thickness: number, tint: Tint, place: Place = {}): Shape =>
  finish(new TorusGeometry(radius, thickness, 8, 28).rotateX(Math.PI / 2), tint, place)

/** A stuffed cushion: square from above, thin towards its seams. `p` is its centre. */
export function cushion([width, height, depth]: Triple, tint: Tint, place: Place = {}): Shape {
  const squared = (value: number, power: number) => Math.sign(value) * Math.abs(value) ** power
  const sphere = new SphereGeometry(1, 32, 14)
  const position = sphere.getAttribute('position')
  const point = new Vector3()
  for (let index = 0; index < position.count; index += 1) {
    point.fromBufferAttribute(position, index)
    const across = Math.hypot(point.x, point.z) || 1
    const reach = across ** 0.6
    position.setXYZ(
      index,
      (squared(point.x / across, 0.42) * reach * width) / 2,
      (squared(point.y, 0.9) * height) / 2,
      (squared(point.z / across, 0.42) * reach * depth) / 2,
    )
  }
  return finish(smooth(sphere), tint, place)
}

/** A soft rod through the points, as thick at each as the radius there; between them it swells evenly. */
export function rod(
  points: readonly Triple[],
  radii: readonly number[],
  tint: Tint,
  place: Place = {},
  sides = 10,
): Shape {
  const curve = new CatmullRomCurve3(points.map((point) => new Vector3(...point)))
  const steps = Math.max(8, points.length * 5)
  const { normals, binormals } = curve.computeFrenetFrames(steps)
  const radiusAt = (share: number) => {
    const place = share * (radii.length - 1)
    const from = Math.min(Math.floor(place), radii.length - 2)
    const mix = place - from
    const eased = mix * mix * (3 - 2 * mix)
    return radii[from]! * (1 - eased) + radii[from + 1]! * eased
  }
  const skin = new SphereGeometry(1, sides, steps + 4)
  const position = skin.getAttribute('position')
  const rows = steps + 5
  for (let row = 0; row < rows; row += 1) {
    // Two rows at each end round it off.
    const inner = Math.min(Math.max((row - 2) / steps, 0), 1)
    const fromEnd = Math.min(row, rows - 1 - row)
    const thickness = fromEnd >= 2 ? 1 : [0.001, 0.75][fromEnd]!
    const radius = radiusAt(inner)
    const beyond = fromEnd >= 2 ? 0 : [0.9, 0.6][fromEnd]! * radius * (row < 2 ? -1 : 1)
    const frame = Math.round(inner * steps)
    const middle = curve.getPointAt(inner).addScaledVector(curve.getTangentAt(inner), beyond)
    for (let side = 0; side <= sides; side += 1) {
      const angle = (side / sides) * Math.PI * 2
      const point = middle
        .clone()
        .addScaledVector(normals[frame]!, Math.cos(angle) * radius * thickness)
        .addScaledVector(binormals[frame]!, -Math.sin(angle) * radius * thickness)
      position.setXYZ(row * (sides + 1) + side, point.x, point.y, point.z)
    }
  }
  return finish(smooth(skin), tint, place)
}

/** A thin sheet over rows of points, each row as long as the first; both sides are drawn, equally bright. */
export function sheet(rows: readonly (readonly Triple[])[], tint: Tint, place: Place = {}): Shape {
  const across = rows[0]!.length
  const faces = rows.slice(1).flatMap((_, row) =>
    Array.from({ length: across - 1 }, (__, column) => {
      const a = row * across + column
      return [a, a + 1, a + across, a + 1, a + across + 1, a + across]
    }).flat(),
  )
  const shape = new BufferGeometry()
  shape.setAttribute('position', new BufferAttribute(new Float32Array(rows.flat(2)), 3))
  shape.setIndex(faces)
  shape.computeVertexNormals()
  shape.setIndex([...faces, ...faces.toReversed()])
  return finish(shape, tint, place)
}

export const moved = (shapes: readonly Shape[], p: Triple, turn = 0): Shape[] =>
  shapes.map((shape) => placed(shape, { p, rot: [0, turn, 0] }))
