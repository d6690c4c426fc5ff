/*
 * Builds a vase of flowers as one merged shape. The species' id picks the glaze, its bloom decides
 * how many flowers stand in the vase and how they are set, and its colours go to the heads, stems
 * and leaves. Flowers, leaves and water all take their height from one neck level, while the
 * vase's profile has its heights written out, so the two must be kept in step.
 */
import type { GardenSpecies } from '@/garden/model/species.ts'
import { rareTint } from '@/garden/model/vases.ts'
import { flowerHead } from '@/garden/scene/plants/flowerHeads.ts'
import type { PlantColours } from '@/garden/scene/plants/plantColours.ts'
import { blade } from '@/garden/scene/shapes/petals.ts'
import { merged, placed, shade, type Shape } from '@/garden/scene/shapes/shapes.ts'
import { drum, rod, turned } from '../furnitureShapes.ts'
import { roomPalette as c } from '../roomPalette.ts'

/**
 * The place in this list is the sum of the id's character codes modulo the length, so 'a', code
 * 97, gives 97 % 5 = 2, the blue. Adding or reordering glazes changes the vases of existing
 * species.
 */
const glazes = [c.cream, c.sage, c.blue, c.terracotta, c.mustard]
const gold = '#ffdf70'
const neck = 0.55

/** A species always stands in the same vase. */
const glazeOf = (species: string): string =>
  glazes[[...species].reduce((sum, letter) => sum + letter.charCodeAt(0), 0) % glazes.length]!

/**
 * The band reaches 0.268 where the belly is 0.26, so it lies on the outside. The water disc is
 * wider than the wall's inner end at 0.086 and closes the vase, which has nothing modelled below
 * it.
 */
const vase = (glaze: string, band: string): Shape[] => [
  turned(
    [
      [0, 0],
      [0.13, 0],
      [0.15, 0.015],
      [0.2, 0.07],
      [0.245, 0.14],
      [0.26, 0.21],
      [0.245, 0.285],
      [0.19, 0.365],
      [0.13, 0.43],
      [0.1, 0.49],
      [0.1, 0.54],
      [0.122, 0.582],
      [0.116, 0.59],
      [0.1, 0.575],
      [0.086, 0.53],
    ],
    [shade(glaze, -0.1), glaze],
  ),
  turned(
    [
      [0.256, 0.18],
      [0.266, 0.19],
      [0.268, 0.212],
      [0.262, 0.235],
      [0.252, 0.243],
    ],
    band,
  ),
  drum([0.092, 0.092, 0.01], '#9cc8dc', { p: [0, neck - 0.02, 0] }, 16),
]

/** Where each flower leans: round the vase, and out of the upright. */
const fan = [
  { round: 0.3, lean: 0.1, length: 0.4 },
  { round: 0.9, lean: 0.52, length: 0.32 },
  { round: -0.5, lean: 0.5, length: 0.34 },
  { round: 2.5, lean: 0.48, length: 0.36 },
  { round: -2.2, lean: 0.46, length: 0.38 },
]
/**
 * Serves both 'disc' and 'spike' blooms; spikes leave `length` unused.
 */
const threes = [
  { round: 2.9, lean: 0.2, length: 0.42 },
  { round: 1.15, lean: 0.46, length: 0.32 },
  { round: -0.55, lean: 0.44, length: 0.34 },
]

const headSize = { disc: 0.56, daisy: 0.6, cup: 0.66, ball: 0.62, cluster: 0.62, spike: 0.6 } as const

function flowers(colours: PlantColours): Shape[] {
  // Spikes get no rod here: the heads start at 0.43, below the water. Their sizes grow with the
  // index, 0.8, 0.88 and 0.96.
  if (colours.bloom === 'spike')
    return threes.map(({ round, lean }, index) =>
      placed(flowerHead(colours, 0.62), { rot: [lean * 0.8, 0, 0], scale: 0.8 + 0.08 * index })
        .rotateY(round)
        .translate(0, neck - 0.12, 0),
    )
  return (colours.bloom === 'disc' ? threes : fan).flatMap(({ round, lean, length }) => {
    // For lean 0.52 and length 0.32 the tip lies about 0.159 out and 0.278 above the neck. A
    // `round` of 0 points to the front, +z.
    const out = Math.sin(lean) * length
    const tip = [Math.sin(round) * out, neck + Math.cos(lean) * length, Math.cos(round) * out] as const
    const foot = [0, neck - 0.08, 0] as const
    // At half the rise the stem has gone only 0.38 of the way out, so it leaves the neck steeply
    // and bends over later.
    const bend = [tip[0] * 0.38, neck + (tip[1] - neck) * 0.5, tip[2] * 0.38] as const
    // The move to the tip comes last, since a turn about y after it would swing the head away from
    // its stem.
    return [
      rod([foot, bend, tip], [0.011, 0.009], colours.stem, {}, 6),
      // A head looks the way its stem leans, but never quite turns its back on the room.
      placed(flowerHead(colours, 0), { scale: headSize[colours.bloom] * 1.15, rot: [lean * 0.7, 0, 0] })
        .rotateY(round * 0.6)
        .translate(...tip),
    ]
  })
}

const leaves = (stem: string): Shape[] =>
  [-1, 1].map((side) =>
    placed(blade({ length: 0.24, width: 0.1, lean: 0.85, curl: 0.7, tint: [shade(stem, -0.2), stem] }), {
      p: [0, neck - 0.01, 0],
      rot: [0, side * 1.75, 0],
    }),
  )

/** A vase of picked flowers, standing on the origin. */
export function bouquet(species: GardenSpecies, rare: boolean): Shape {
  // A copy, so the species keeps its own colours. Id and stem are untouched, so a rare bouquet has
  // the usual glaze and differs in its petals, centres and gold band.
  const colours = rare
    ? { ...species, petal: rareTint(species.petal), center: rareTint(species.center) }
    : species
  return merged([
    ...vase(glazeOf(species.id), rare ? gold : c.woodLight),
    ...flowers(colours),
    ...leaves(species.stem),
  ])
}
