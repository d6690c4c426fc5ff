import { BoxGeometry } from 'three'
import {
  merged,
  type Place,
  placed,
  pole,
  type Shape,
  tinted,
  type Triple,
} from '../../../scene/shapes/shapes.ts'
import { gardenCameraBounds, groundMiddle } from './groundSize.ts'
import { noise } from './noise.ts'
import { wood } from './woodTints.ts'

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
