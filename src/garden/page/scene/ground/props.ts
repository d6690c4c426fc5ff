import { TorusGeometry } from 'three'
import { box } from '../../../scene/shapes/box.ts'
import { merged, placed, pole, type Shape, tinted } from '../../../scene/shapes/shapes.ts'
import { wood } from './woodTints.ts'

const iron = ['#3c3a3c', '#5d5a5a'] as const

/** A lantern on a post. The glass is a shape of its own, since it shines. */
export const lanternPost = (): Shape =>
  merged([
    box([0.12, 1.15, 0.12], wood.post, { edge: 0.03 }),
    box([0.5, 0.07, 0.08], wood.post, { p: [0.16, 1.08, 0] }),
    pole(0.008, 0.008, 0.12, iron[0], { p: [0.34, 1.03, 0] }, 4),
    pole(0.03, 0.12, 0.07, iron, { p: [0.34, 0.95, 0] }, 6),
    pole(0.1, 0.08, 0.03, iron, { p: [0.34, 0.7, 0] }, 6),
    ...[0, 1, 2].map((index) => {
      const angle = (index / 3) * Math.PI * 2
      return pole(
        0.007,
        0.007,
        0.2,
        iron[0],
        { p: [0.34 + 0.085 * Math.cos(angle), 0.81, 0.085 * Math.sin(angle)] },
        4,
      )
    }),
  ])
export const lanternGlass = (): Shape => pole(0.075, 0.065, 0.19, '#ffffff', { p: [0.34, 0.81, 0] }, 8)

const tin = ['#4f8f8b', '#8cc7bd'] as const

export const wateringCan = (): Shape =>
  merged([
    pole(0.17, 0.19, 0.3, tin, { p: [0, 0.15, 0] }, 16),
    pole(0.175, 0.175, 0.025, tin[1], { p: [0, 0.3, 0] }, 16),
    pole(0.15, 0.15, 0.01, '#33605e', { p: [0, 0.312, 0] }, 16),
    pole(0.022, 0.035, 0.42, tin, { p: [0.3, 0.26, 0], rot: [0, 0, -0.85] }, 8),
    pole(0.065, 0.025, 0.07, tin[1], { p: [0.48, 0.42, 0], rot: [0, 0, -0.85] }, 10),
    placed(tinted(bow(0.13, 0.016), tin[1]), { p: [-0.02, 0.31, 0] }),
    placed(tinted(bow(0.12, 0.016), tin), { p: [-0.17, 0.17, 0], rot: [0, 0, Math.PI / 2] }),
  ])

function bow(radius: number, thickness: number): Shape {
  const shape = new TorusGeometry(radius, thickness, 6, 12, Math.PI)
  shape.deleteAttribute('uv')
  return shape
}

const clay = ['#a9573a', '#dc8a63'] as const

const pot = (size: number): Shape =>
  merged([
    pole(0.15, 0.105, 0.2, clay, { p: [0, 0.1, 0] }, 14),
    pole(0.17, 0.165, 0.05, clay[1], { p: [0, 0.215, 0] }, 14),
    pole(0.14, 0.14, 0.01, '#4c3324', { p: [0, 0.237, 0] }, 14),
  ]).scale(size, size, size)

/** Clay pots, waiting for their turn. */
export const pots = (): Shape =>
  merged([
    pot(1),
    placed(pot(0.78), { p: [0.33, 0, 0.13] }),
    placed(pot(0.85), { p: [0.12, 0.14, -0.34], rot: [1.5, 0, 0.5] }),
  ])

/** A seat for two, with its back to the trees. */
export function bench(): Shape {
  const legs = [-0.62, 0.62].flatMap((x) => [
    box([0.08, 0.4, 0.08], wood.post, { p: [x, 0, 0.2] }),
    box([0.08, 0.86, 0.08], wood.post, { p: [x, 0, -0.2], rot: [-0.1, 0, 0] }),
  ])
  const seat = [-0.12, 0.04, 0.2].map((z) => box([1.44, 0.045, 0.14], wood.bed, { p: [0, 0.4, z] }))
  const back = [0.58, 0.74].map((y) =>
    box([1.44, 0.11, 0.04], wood.bed, { p: [0, y, -0.22 - (y - 0.5) * 0.12], rot: [-0.1, 0, 0] }),
  )
  return merged([...legs, ...seat, ...back])
}
