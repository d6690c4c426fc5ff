import type { GrowthStage } from '@/garden/model/growth.ts'
import { ball, blade, merged, placed, ring, shade, stalk, type Shape } from '../shapes/shapes.ts'
import { flowerHead } from './flowerHeads.ts'
import { leafRing, seedLeaves } from './leaves.ts'
import { green, stemHeight, type PlantColours } from './plantColours.ts'

export type PlantLook = {
  readonly stage: GrowthStage
  /** Growth from 0 to 1. */
  readonly fraction: number
  readonly thirsty: boolean
}

const GROUND = 0.02

const mound = (radius: number, height: number): Shape =>
  ball(radius, [shade(green.soil, -0.2), shade(green.soil, 0.08)], { scale: [1, height / radius, 1] }, 12)

const seed = (): Shape =>
  merged([
    mound(0.17, 0.07),
    ball(0.044, ['#cdb88a', '#f0e2bd'], {
      p: [0.01, 0.085, 0.02],
      rot: [0.3, 0, 1.1],
      scale: [0.75, 1.25, 0.75],
    }),
  ])

const sprout = (species: string, stem: string, leaf: string): Shape =>
  merged([mound(0.15, 0.05), stalk(0.17, 0.017, stem, 0.01), seedLeaves(species, leaf).translate(0, 0.16, 0)])

function bud({ bloom, petal, stem }: PlantColours, height: number): Shape {
  if (bloom === 'spike')
    return merged(
      [-1, 0, 1].map((side) =>
        merged([
          stalk(height * (1 - 0.07 * Math.abs(side)), 0.011, stem),
          ball(0.032, [stem, shade(stem, 0.25)], {
            p: [0, height * (1 - 0.07 * Math.abs(side)), 0],
            scale: [1, 2.1, 1],
          }),
        ]).rotateZ(side * -0.13),
      ),
    )
  const tall = bloom === 'cup' ? 1.5 : bloom === 'disc' ? 0.8 : 1.1
  const size = bloom === 'disc' || bloom === 'cluster' ? 0.09 : 0.062
  const tint = bloom === 'disc' ? green.dark : petal
  return placed(
    merged([
      ball(size, [shade(tint, -0.15), shade(tint, 0.06)], { scale: [1, tall, 1] }),
      ...ring(5, () =>
        blade({
          length: size * 1.7,
          width: size * 1.05,
          belly: 0.4,
          lean: 0.55,
          curl: -0.75,
          tint: green.dark,
          rows: 3,
        }).translate(0, -size * tall * 1.02, 0.006),
      ),
    ]),
    { p: [0, height, 0], rot: [0.18, 0, 0] },
  )
}

/** The whole plant as one shape, standing on the origin. */
export function plantShape(colours: PlantColours, { stage, fraction, thirsty }: PlantLook): Shape {
  if (stage === 'seed') return seed()
  const leaf = thirsty ? green.thirsty : colours.id === 'hydrangea' ? green.dark : green.leaf
  const stem = thirsty ? green.thirsty : colours.stem
  if (stage === 'sprout') return sprout(colours.id, stem, leaf).translate(0, GROUND, 0)

  const spiked = colours.bloom === 'spike'
  const height = stemHeight(colours.id) * (0.3 + 0.7 * Math.min(1, Math.max(0, fraction)))
  const leaves = leafRing({
    species: colours.id,
    count: stage === 'leafy' ? 4 : 6,
    stem: height,
    tint: leaf,
    thirsty,
  })
  const tint = [shade(stem, -0.2), stem] as const
  const parts = [leaves]
  if (stage === 'leafy')
    parts.push(spiked ? stalk(height * 0.8, 0.01, tint) : stalk(height, 0.02, tint, 0.02))
  else if (!spiked) parts.push(stalk(height, 0.02, tint, 0.02))
  if (stage === 'bud') parts.push(bud({ ...colours, stem }, height))
  if (stage === 'bloom') parts.push(flowerHead(colours, height))
  return merged(parts).translate(0, GROUND, 0)
}
