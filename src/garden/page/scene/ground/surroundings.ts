import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  Color,
  CylinderGeometry,
  IcosahedronGeometry,
  PlaneGeometry,
  Vector3,
} from 'three'
import { mergeGeometries, mergeVertices } from 'three/examples/jsm/utils/BufferGeometryUtils.js'
import {
  ball,
  merged,
  type Place,
  placed,
  pole,
  type Shape,
  type Tint,
  tinted,
  type Triple,
} from '../../../scene/shapes/shapes.ts'
import { gardenCameraBounds, gardenGroundSize, groundMiddle } from './groundSize.ts'
import { noise } from './noise.ts'
import { block, wood } from './woodShapes.ts'

/** How bright the meadow is at a place, about 1. */
export const meadowLight = (x: number, z: number): number =>
  0.8 + 0.22 * noise(x / 3.1 + 9, z / 3.1) + 0.1 * noise(x * 1.7, z * 1.7 + 30)

/** The meadow, in light and shade only: the phase of the day brings the green. */
export function meadow(): Shape {
  const shape = new PlaneGeometry(gardenGroundSize, gardenGroundSize, 60, 60).rotateX(-Math.PI / 2)
  shape.translate(groundMiddle, 0, groundMiddle)
  shape.deleteAttribute('uv')
  const corners = shape.getAttribute('position')
  const colours = new Float32Array(corners.count * 3)
  for (let corner = 0; corner < corners.count; corner += 1) {
    const light = meadowLight(corners.getX(corner), corners.getZ(corner))
    colours.set([light, light, light * 0.92], corner * 3)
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
    tier(0.95, 1.15, 1.05, ['#3f7d4a', '#7db266']),
    tier(0.74, 1, 1.65, ['#478a4e', '#8cc06d']),
    tier(0.5, 0.9, 2.2, ['#519653', '#a5d07a']),
  ])
}

/** Balls of leaves or blossoms that the light takes for one soft cloud. */
export function crown(
  puffs: readonly (readonly [x: number, y: number, z: number, size: number])[],
  tint: Tint,
): Shape {
  const cloud = tinted(
    merged(puffs.map(([x, y, z, size]) => ball(size, '#ffffff', { p: [x, y, z] }, 12))),
    tint,
  )
  const { x, y, z } = cloud.boundingBox!.getCenter(new Vector3())
  const corners = cloud.getAttribute('position')
  const normals = cloud.getAttribute('normal')
  const normal = new Vector3()
  const outwards = new Vector3()
  for (let corner = 0; corner < corners.count; corner += 1) {
    outwards
      .fromBufferAttribute(corners, corner)
      .sub({ x, y: y - 0.3, z })
      .normalize()
    normal.fromBufferAttribute(normals, corner).multiplyScalar(0.45).add(outwards).normalize()
    normals.setXYZ(corner, normal.x, normal.y, normal.z)
  }
  return cloud
}

/** An old fruit tree in blossom. */
export function blossomTree(): Shape {
  const fallen = Array.from({ length: 46 }, (_, index) => {
    const [angle, reach] = [index * 2.4, 0.3 + 1.25 * Math.sqrt(index / 46)]
    return ball(
      0.035,
      '#ffd9e0',
      { p: [reach * Math.cos(angle), 0.02, reach * Math.sin(angle)], scale: [1, 0.25, 0.7] },
      5,
    )
  })
  return merged([
    pole(0.11, 0.2, 1.1, ['#5b4032', '#8d6a52'], { p: [0, 0.5, 0], rot: [0, 0, 0.06] }, 9),
    pole(0.05, 0.1, 0.8, ['#6b4c3b', '#8d6a52'], { p: [0.24, 1.2, 0.02], rot: [0, 0, -0.7] }, 7),
    pole(0.05, 0.09, 0.8, ['#6b4c3b', '#8d6a52'], { p: [-0.26, 1.2, 0.06], rot: [0.15, 0, 0.6] }, 7),
    crown(
      [
        [0, 1.95, 0, 0.62],
        [0.55, 1.62, 0.1, 0.5],
        [-0.55, 1.65, 0.16, 0.52],
        [0.08, 1.6, 0.5, 0.48],
        [0.02, 1.62, -0.5, 0.48],
        [0.36, 2.05, -0.26, 0.4],
        [-0.34, 2.12, -0.1, 0.4],
        [0.24, 2.1, 0.34, 0.36],
        [0.82, 1.5, -0.18, 0.3],
        [-0.84, 1.52, -0.1, 0.3],
        [-0.3, 1.48, 0.58, 0.3],
        [0.1, 2.4, 0.02, 0.34],
        [-0.5, 1.9, 0.4, 0.28],
        [0.62, 1.92, 0.26, 0.26],
      ],
      ['#e08ba3', '#fff0f1'],
    ),
    ...fallen,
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
  return tinted(joined, ['#a08f7f', '#e6dac6']).translate(0, 0.08, 0)
}

/** A flat stone to step on. */
export const steppingStone = (): Shape =>
  placed(ball(0.36, ['#a79c8b', '#ddd2bf'], {}, 11), { scale: [1, 0.16, 0.82], p: [0, 0.01, 0] })

/**
 * Triangles that take the light of the ground below them, so that grass and meadow are one. White, or nearly: each copy
 * brings its own colour.
 */
function groundLit(
  triangles: readonly (readonly [Triple, Triple, Triple])[],
  tints: readonly string[],
): Shape {
  const shape = new BufferGeometry()
  const corners = triangles.flat()
  shape.setAttribute('position', new BufferAttribute(new Float32Array(corners.flat()), 3))
  shape.setAttribute('normal', new BufferAttribute(new Float32Array(corners.flatMap(() => [0, 1, 0])), 3))
  const colours = corners.flatMap((_, corner) => new Color(tints[corner % tints.length]).toArray())
  shape.setAttribute('color', new BufferAttribute(new Float32Array(colours), 3))
  return shape
}

/** A handful of grass. */
export function tuft(): Shape {
  const blades = Array.from({ length: 8 }, (_, index) => {
    const angle = index * 2.4
    const [x, z] = [Math.cos(angle), Math.sin(angle)]
    const foot = 0.03 + 0.012 * index
    const tall = 0.2 - 0.011 * index
    const [left, right, tip]: readonly Triple[] = [
      [foot * x - 0.017 * z, 0, foot * z + 0.017 * x],
      [foot * x + 0.017 * z, 0, foot * z - 0.017 * x],
      [(foot + 0.07) * x, tall, (foot + 0.07) * z],
    ]
    return [
      [left!, right!, tip!],
      [right!, left!, tip!],
    ] as const
  })
  return groundLit(blades.flat(), ['#eef1e8', '#eef1e8', '#ffffff'])
}

/** A small flower of the meadow, seen from above. */
export function wildflower(): Shape {
  const height = 0.15
  const petals = Array.from({ length: 6 }, (_, index) => {
    const [from, to] = [index, index + 0.86].map((step) => (step / 6) * Math.PI * 2)
    return [
      [0, height, 0],
      [0.075 * Math.cos(to!), height + 0.018, 0.075 * Math.sin(to!)],
      [0.075 * Math.cos(from!), height + 0.018, 0.075 * Math.sin(from!)],
    ] as const
  })
  const heart = Array.from({ length: 5 }, (_, index) => {
    const [from, to] = [index, index + 1].map((step) => (step / 5) * Math.PI * 2)
    return [
      [0, height + 0.04, 0],
      [0.024 * Math.cos(to!), height + 0.024, 0.024 * Math.sin(to!)],
      [0.024 * Math.cos(from!), height + 0.024, 0.024 * Math.sin(from!)],
    ] as const
  })
  return mergeGeometries([
    groundLit(petals, ['#e9e3ea', '#ffffff', '#ffffff']),
    groundLit(heart, ['#f3b62c']),
  ])
}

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
  const count = Math.round(length / 0.3)
  const pickets = Array.from({ length: count + 1 }, (_, index) => {
    const isPost = index % 7 === 0 || index === count
    const height = isPost ? 0.74 : 0.6 + 0.03 * noise(fromX + index, fromZ)
    const [x, , z] = at((index / count) * length)
    return isPost
      ? lath(0.11, 0.11, height, { p: [x, 0, z], rot: [0, turn, 0] })
      : lath(0.12, 0.03, height, { p: [x, 0, z], rot: [0, turn, 0] })
  })
  return [...rails, ...pickets]
}

/** Upright, with a pointed top. */
function lath(width: number, depth: number, height: number, place: Place): Shape {
  const shape = new BoxGeometry(width, height, depth, 2, 1, 1)
  shape.deleteAttribute('uv')
  const corners = shape.getAttribute('position')
  for (let corner = 0; corner < corners.count; corner += 1)
    if (Math.abs(corners.getX(corner)) < 0.001 && corners.getY(corner) > 0)
      corners.setY(corner, corners.getY(corner) + 0.07)
  return placed(tinted(shape.translate(0, height / 2, 0), wood.fence), place)
}
