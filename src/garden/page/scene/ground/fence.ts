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
import { clearing, clearingMiddle } from '../../../scene/country/clearing.ts'
import { noise } from '../../../scene/country/noise.ts'
import { wood } from './woodTints.ts'

const gate = 1.6

type Run = readonly [from: Triple, to: Triple]

/** Round the whole garden, open where the path comes in. */
function runs(): readonly Run[] {
  const { minX, maxX, minZ, maxZ } = clearing
  const inset = 0.45
  return [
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
      [clearingMiddle - gate / 2, 0, maxZ - inset],
    ],
    [
      [clearingMiddle + gate / 2, 0, maxZ - inset],
      [maxX - inset, 0, maxZ - inset],
    ],
  ]
}

export const fence = (): Shape => merged(runs().flatMap(picketRun))

const lengthOf = ([from, to]: Run): number => Math.hypot(to[0] - from[0], to[2] - from[2])
const picketsOf = (run: Run): number => Math.round(lengthOf(run) / 0.3)
const isPost = (index: number, count: number): boolean => index % 7 === 0 || index === count

const pointOn = ([from, to]: Run, share: number): Triple => [
  from[0] + (to[0] - from[0]) * share,
  0,
  from[2] + (to[2] - from[2]) * share,
]

export const fencePosts = (): readonly Triple[] =>
  runs().flatMap((run) => {
    const count = picketsOf(run)
    return Array.from({ length: count + 1 }, (_, index) => index)
      .filter((index) => isPost(index, count))
      .map((index) => pointOn(run, index / count))
  })

function picketRun(run: Run): Shape[] {
  const [[fromX, , fromZ], [toX, , toZ]] = run
  const length = lengthOf(run)
  const turn = Math.atan2(-(toZ - fromZ), toX - fromX)
  const middle = pointOn(run, 0.5)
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
  const count = picketsOf(run)
  const pickets = Array.from({ length: count + 1 }, (_, index) => {
    const post = isPost(index, count)
    const height = post ? 0.74 : 0.6 + 0.03 * noise(fromX + index, fromZ)
    const [x, , z] = pointOn(run, index / count)
    return post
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
