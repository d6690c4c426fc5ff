import { blade } from '../shapes/petals.ts'
import { merged, placed, ring, shade, softened, type Shape, type Tint } from '../shapes/shapes.ts'

/** The foliage by which a plant is known before it blooms. */
type Foliage = {
  readonly leaf: (tint: Tint) => Shape
  /** How far out the lowest leaves lean, in radians. */
  readonly lean: number
  /** How far up the stem the highest leaf sits. */
  readonly rise: number
}

/** Pairs of small leaves along a rib, and one at its end. */
function feather(length: number, pairs: number, leaflet: number, width: number, tint: Tint): Shape {
  const parts = [blade({ length, width: 0.016, tip: 0.5, curl: 0.5, tint, rows: 3 })]
  for (let pair = 0; pair <= pairs; pair++) {
    const along = (pair + 1) / (pairs + 1)
    const angle = 0.5 * along * 0.5
    const size = leaflet * Math.sin(Math.PI * (0.25 + 0.6 * along))
    for (const side of pair === pairs ? [0] : [-1, 1])
      parts.push(
        placed(blade({ length: size, width, tint, rows: 2 }), {
          p: [0, along * length * Math.cos(angle), along * length * Math.sin(angle)],
          rot: [0.3, 0, -side * 0.95],
        }),
      )
  }
  return merged(parts)
}

const plain: Foliage = {
  leaf: (tint) => blade({ length: 0.24, width: 0.12, curl: 0.6, tint }),
  lean: 0.9,
  rise: 0.6,
}

const foliage: Readonly<Partial<Record<string, Foliage>>> = {
  sunflower: {
    leaf: (tint) => blade({ length: 0.25, width: 0.2, belly: 0.3, curl: 0.9, cup: 0.1, tint }),
    lean: 0.8,
    rise: 0.74,
  },
  daisy: {
    leaf: (tint) => blade({ length: 0.3, width: 0.12, belly: 0.72, tip: 0.2, curl: 0.5, tint }),
    lean: 0.8,
    rise: 0.08,
  },
  tulip: {
    leaf: (tint) => blade({ length: 0.52, width: 0.14, belly: 0.35, curl: 0.75, cup: 0.25, tint, rows: 7 }),
    lean: 0.14,
    rise: 0.05,
  },
  marigold: { leaf: (tint) => feather(0.27, 3, 0.12, 0.06, tint), lean: 0.7, rise: 0.72 },
  cosmos: { leaf: (tint) => feather(0.34, 4, 0.14, 0.02, tint), lean: 0.5, rise: 0.78 },
  poppy: { leaf: (tint) => feather(0.34, 3, 0.14, 0.085, tint), lean: 0.7, rise: 0.16 },
  lavender: {
    leaf: (tint) =>
      merged(
        [-0.34, 0, 0.34].map((side) =>
          placed(blade({ length: 0.32, width: 0.04, curl: 0.35, tint, rows: 3 }), { rot: [0, side, side] }),
        ),
      ),
    lean: 0.4,
    rise: 0.1,
  },
  hydrangea: {
    leaf: (tint) => blade({ length: 0.22, width: 0.16, belly: 0.45, curl: 0.8, cup: 0.08, tint }),
    lean: 0.85,
    rise: 0.7,
  },
}

const large = new Set(['sunflower', 'hydrangea'])

type LeafRing = {
  readonly species: string
  readonly count: number
  readonly stem: number
  readonly tint: string
  readonly thirsty: boolean
}

/** Leaves that climb the stem in a spiral, the upper ones smaller. */
export function leafRing({ species, count, stem, tint, thirsty }: LeafRing): Shape {
  const { leaf, lean, rise } = foliage[species] ?? plain
  const leaves = ring(count, (index) => {
    const up = index / (count - 1)
    const size = (large.has(species) ? 1.5 : 1.15) * (1 - 0.4 * up)
    return placed(leaf([shade(tint, -0.22), shade(tint, 0.08 + 0.06 * (index % 2))]), {
      p: [0, stem * (0.06 + rise * up), 0],
      // A thirsty plant lets its leaves hang.
      rot: [lean * (1 - 0.25 * up) + (thirsty ? 0.5 : 0), 0, 0],
      scale: size,
    }).rotateY(index * 0.5)
  })
  return softened(merged(leaves), 0.55)
}

/** The first two leaves of a seedling, already in the shape of its kind. */
export const seedLeaves = (species: string, tint: string): Shape =>
  softened(
    merged(
      ring(2, () =>
        placed((foliage[species] ?? plain).leaf([shade(tint, -0.12), shade(tint, 0.14)]), {
          rot: [0.8, 0, 0],
          scale: species === 'tulip' ? 0.52 : 0.82,
        }),
      ),
    ),
    0.5,
  )
