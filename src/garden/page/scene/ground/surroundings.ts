import { CylinderGeometry, IcosahedronGeometry, PlaneGeometry } from 'three'
import { mergeVertices } from 'three/examples/jsm/utils/BufferGeometryUtils.js'
import {
  ball,
  blade,
  merged,
  placed,
  pole,
  ring,
  type Shape,
  tinted,
  type Triple,
} from '../../../scene/shapes/shapes.ts'
import { gardenCameraBounds, gardenGroundSize, groundMiddle } from './groundSize.ts'
import { noise } from './noise.ts'
import { block, wood } from './woodShapes.ts'
import { BufferAttribute } from 'three'

/** The meadow, in light and shade only: the phase of the day brings the green. */
export function meadow(): Shape {
  const shape = new PlaneGeometry(gardenGroundSize, gardenGroundSize, 60, 60).rotateX(-Math.PI / 2)
  shape.translate(groundMiddle, 0, groundMiddle)
  shape.deleteAttribute('uv')
  const corners = shape.getAttribute('position')
  const colours = new Float32Array(corners.count * 3)
  for (let corner = 0; corner < corners.count; corner += 1) {
    const [x, z] = [corners.getX(corner), corners.getZ(corner)]
    const wide = noise(x / 3.1 + 9, z / 3.1)
    const fine = noise(x * 1.7, z * 1.7 + 30)
    const light = 0.8 + 0.22 * wide + 0.1 * fine
    colours.set([light * (0.96 + 0.1 * wide), light, light * 0.92], corner * 3)
  }
  shape.setAttribute('color', new BufferAttribute(colours, 3))
  return shape
}

/** What the meadow lies on: turf, earth and stones, cut out like a piece of cake. */
export const earth = (): Shape =>
  merged([
    block(
      [gardenGroundSize, 0.44, gardenGroundSize],
      ['#6d7f45', '#8fae62'],
      { p: [groundMiddle, -0.45, groundMiddle] },
      0.12,
    ),
    block(
      [gardenGroundSize - 0.5, 1.3, gardenGroundSize - 0.5],
      ['#54382a', '#8a6041'],
      { p: [groundMiddle, -1.7, groundMiddle] },
      0.3,
    ),
  ])

/** Soft tiers round a short trunk. */
export function tree(): Shape {
  const tier = (radius: number, height: number, y: number, tint: readonly [string, string]) => {
    const shape = new CylinderGeometry(0.06, radius, height, 11, 3)
    shape.deleteAttribute('uv')
    const corners = shape.getAttribute('position')
    for (let corner = 0; corner < corners.count; corner += 1) {
      const [x, z] = [corners.getX(corner), corners.getZ(corner)]
      const low = corners.getY(corner) < -height * 0.4 ? 1 : 0
      const wave = 1 + 0.07 * Math.sin(Math.atan2(z, x) * 5 + y * 7)
      corners.setXYZ(
        corner,
        x * wave * (1 - low * 0.08),
        corners.getY(corner) + low * 0.05 * Math.sin(Math.atan2(z, x) * 5),
        z * wave * (1 - low * 0.08),
      )
    }
    shape.computeVertexNormals()
    return tinted(shape, tint).translate(0, y, 0)
  }
  return merged([
    pole(0.11, 0.16, 0.7, ['#5d3f2b', '#8a6244'], { p: [0, 0.3, 0] }, 8),
    tier(0.95, 1.15, 1.05, ['#2f6a47', '#5d9a5d']),
    tier(0.74, 1, 1.65, ['#37764c', '#6aa863']),
    tier(0.5, 0.9, 2.2, ['#3f8252', '#83bd6e']),
  ])
}

export function rock(): Shape {
  const shape = new IcosahedronGeometry(0.36, 1)
  shape.deleteAttribute('uv')
  shape.deleteAttribute('normal')
  const joined = mergeVertices(shape)
  const corners = joined.getAttribute('position')
  for (let corner = 0; corner < corners.count; corner += 1) {
    const push =
      0.82 + 0.36 * noise(corners.getX(corner) * 5 + 7, corners.getZ(corner) * 5 + corners.getY(corner) * 3)
    corners.setXYZ(
      corner,
      corners.getX(corner) * push,
      corners.getY(corner) * push * 0.7,
      corners.getZ(corner) * push,
    )
  }
  joined.computeVertexNormals()
  return tinted(joined, ['#8b857c', '#d3cbbd']).translate(0, 0.08, 0)
}

/** A flat stone to step on. */
export const steppingStone = (): Shape =>
  placed(ball(0.36, ['#a79c8b', '#ddd2bf'], {}, 11), { scale: [1, 0.16, 0.82], p: [0, 0.01, 0] })

/** A few blades; white, so that each tuft has the green of its place. */
export const tuft = (): Shape =>
  merged(
    ring(5, (index) =>
      blade({
        length: 0.17 + 0.05 * (index % 3),
        width: 0.035,
        lean: 0.18 + 0.1 * (index % 2),
        curl: 0.7,
        rows: 2,
        tint: ['#a9b59a', '#ffffff'],
      }),
    ),
  )

/** A small flower of the meadow, with white petals that take any colour. */
export const wildflower = (): Shape =>
  merged([
    pole(0.007, 0.009, 0.13, '#7fa06a', { p: [0, 0.065, 0] }, 4),
    ...ring(6, () =>
      blade({ length: 0.05, width: 0.035, lean: 1.2, curl: 0.2, rows: 1, tint: '#ffffff' }).translate(
        0,
        0.13,
        0,
      ),
    ),
    ball(0.017, '#f6c445', { p: [0, 0.137, 0] }, 6),
  ])

const gate = 1.6

/** A picket fence round the whole garden, open where the path comes in. */
export function fence(): Shape {
  const { minX, maxX, minZ, maxZ } = gardenCameraBounds
  const inset = 0.45
  const corners: readonly (readonly [from: Triple, to: Triple])[] = [
    [
      [minX + inset, 0, minZ + inset],
      [maxX - inset, 0, minZ + inset],
    ],
    [
      [minX + inset, 0, minZ + inset],
      [minX + inset, 0, maxZ - inset],
    ],
    [
      [maxX - inset, 0, minZ + inset],
      [maxX - inset, 0, maxZ - inset],
    ],
    [
      [minX + inset, 0, maxZ - inset],
      [groundMiddle - gate / 2, 0, maxZ - inset],
    ],
    [
      [groundMiddle + gate / 2, 0, maxZ - inset],
      [maxX - inset, 0, maxZ - inset],
    ],
  ]
  return merged(corners.flatMap(([from, to]) => fenceRun(from, to)))
}

function fenceRun([fromX, , fromZ]: Triple, [toX, , toZ]: Triple): Shape[] {
  const length = Math.hypot(toX - fromX, toZ - fromZ)
  const turn = Math.atan2(-(toZ - fromZ), toX - fromX)
  const at = (along: number): Triple => [
    fromX + ((toX - fromX) * along) / length,
    0,
    fromZ + ((toZ - fromZ) * along) / length,
  ]
  const middle = at(length / 2)
  const rails = [0.2, 0.44].map((y) =>
    pole(
      0.025,
      0.025,
      length,
      wood.fence[1],
      { p: [middle[0], y, middle[2]], rot: [0, turn, Math.PI / 2] },
      4,
    ),
  )
  const count = Math.round(length / 0.36)
  const pickets = Array.from({ length: count + 1 }, (_, index) => {
    const isPost = index % 6 === 0 || index === count
    const size = isPost ? 0.07 : 0.045
    const height = isPost ? 0.72 : 0.58 + 0.03 * (index % 2)
    // A pointed lath of four sides.
    const [x, , z] = at((index / count) * length)
    return merged([
      pole(size, size, height, wood.fence, { p: [x, height / 2, z], rot: [0, turn + Math.PI / 4, 0] }, 4),
      pole(
        0.005,
        size,
        0.07,
        wood.fence[1],
        { p: [x, height + 0.035, z], rot: [0, turn + Math.PI / 4, 0] },
        4,
      ),
    ])
  })
  return [...rails, ...pickets]
}
