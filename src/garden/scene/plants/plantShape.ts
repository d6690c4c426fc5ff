/*
 * Assembles a plant for one growth stage and merges it into a single geometry. Seed and sprout
 * return early and ignore the fraction. Later stages turn it into one height, which leaves, stem
 * and bud or flower all receive, so that the parts meet. They are built up from 0, and the
 * finished plant is lifted by GROUND at the end.
 */
import type { GrowthStage } from '@/garden/model/growth.ts'
import { blade } from '../shapes/petals.ts'
import { ball, merged, placed, ring, shade, stalk, type Shape } from '../shapes/shapes.ts'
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

/**
 * A ball flattened about the origin, so its lower half lies below the ground. `mound(0.2, 0.08)`
 * scales y by 0.4 and rises to 0.08.
 */
const mound = (radius: number, height: number): Shape =>
  ball(radius, [shade(green.soil, -0.4), green.soil], { scale: [1, height / radius, 1] }, 12)

const seed = (): Shape =>
  merged([
    mound(0.2, 0.08),
    ball(0.05, ['#cdb88a', '#f0e2bd'], {
      p: [0.01, 0.095, 0.02],
      rot: [0.3, 0, 1.1],
      scale: [0.75, 1.25, 0.75],
    }),
  ])

/**
 * The leaves start at 0.18, just below the stalk's 0.19, so that no gap opens between them.
 */
const sprout = (species: string, stem: string, leaf: string): Shape =>
  merged([mound(0.17, 0.055), stalk(0.19, 0.02, stem, 0.01), seedLeaves(species, leaf).translate(0, 0.18, 0)])

function bud({ bloom, petal, stem }: PlantColours, height: number): Shape {
  // A spike's bud brings its own three stalks, which is why plantShape adds no stem for it. The
  // outer two reach 0.93 of the height and are tilted together with their tips, about the foot.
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
  const tall = bloom === 'cup' ? 1.5 : bloom === 'disc' ? 0.85 : 1.15
  const size = bloom === 'disc' || bloom === 'cluster' ? 0.1 : 0.07
  const tint = bloom === 'disc' ? green.dark : petal
  const sepal = () =>
    blade({
      length: size * 2,
      width: size * 1.2,
      belly: 0.4,
      lean: 1.2,
      curl: bloom === 'disc' ? -0.7 : -1.5,
      tint: [green.dark, green.leaf],
      rows: 3,
    }).translate(0, -size * tall, 0)
  // The ball sits only half its size above the stem's end, so that it covers the join. For a tulip
  // the centre is 0.035 up and the ball reaches 0.105 down, swallowing about 0.07 of stem.
  return placed(
    merged([
      ball(size, [shade(tint, -0.15), shade(tint, 0.1)], { scale: [1, tall, 1] }, 12),
      ball(size * 1.06, green.dark, { p: [0, -size * tall * 0.42, 0], scale: [0.94, tall * 0.62, 0.94] }),
      ...ring(6, sepal),
    ]),
    { p: [0, height + size * 0.5, 0], rot: [0.22, 0, 0] },
  )
}

/** The whole plant as one shape, standing on the origin. */
export function plantShape(colours: PlantColours, { stage, fraction, thirsty }: PlantLook): Shape {
  if (stage === 'seed') return seed()
  const leaf = thirsty ? green.thirsty : colours.id === 'hydrangea' ? green.dark : green.leaf
  const stem = thirsty ? green.thirsty : colours.stem
  if (stage === 'sprout') return sprout(colours.id, stem, leaf).translate(0, GROUND, 0)

  const spiked = colours.bloom === 'spike'
  // Growth starts at 0.3 of the full stem. A tulip at 0.5 stands 0.6 × 0.65 = 0.39 high, and a
  // fraction outside 0 to 1 is clamped.
  const height = stemHeight(colours.id) * (0.3 + 0.7 * Math.min(1, Math.max(0, fraction)))
  // The count must stay above 1, because leafRing divides by one less.
  const leaves = leafRing({
    species: colours.id,
    count: stage === 'leafy' ? 4 : 6,
    stem: height,
    tint: leaf,
    thirsty,
  })
  const tint = [shade(stem, -0.2), stem] as const
  const parts = [leaves]
  if (stage === 'leafy') {
    // The young leaves below sit at 0.95 of this, so they overlap the top of the stem.
    const tall = spiked ? height * 0.8 : height
    parts.push(stalk(tall, spiked ? 0.01 : 0.02, tint, spiked ? 0 : 0.02))
    // The youngest leaves, still unfolding.
    parts.push(
      seedLeaves(colours.id, leaf)
        .scale(0.65, 0.65, 0.65)
        .translate(0, tall * 0.95, 0),
    )
  } else if (!spiked) parts.push(stalk(height, 0.02, tint, 0.02))
  // Passes the stem colour chosen above, so that a thirsty bud on a spike has thirsty stalks.
  if (stage === 'bud') parts.push(bud({ ...colours, stem }, height))
  if (stage === 'bloom') parts.push(flowerHead(colours, height))
  return merged(parts).translate(0, GROUND, 0)
}
