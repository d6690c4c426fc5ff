import { blade, merged, placed, ring, shade, type Shape, type Tint } from '../shapes/shapes.ts'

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
    leaf: (tint) => blade({ length: 0.22, width: 0.17, belly: 0.3, curl: 0.8, cup: 0.12, tint }),
    lean: 0.85,
    rise: 0.72,
  },
  daisy: {
    leaf: (tint) => blade({ length: 0.23, width: 0.085, belly: 0.72, tip: 0.2, curl: 0.35, tint }),
    lean: 1,
    rise: 0.1,
  },
  tulip: {
    leaf: (tint) => blade({ length: 0.44, width: 0.1, belly: 0.35, curl: 0.65, cup: 0.3, tint, rows: 7 }),
    lean: 0.16,
    rise: 0.08,
  },
  marigold: { leaf: (tint) => feather(0.22, 3, 0.085, 0.04, tint), lean: 0.75, rise: 0.7 },
  cosmos: { leaf: (tint) => feather(0.27, 4, 0.1, 0.014, tint), lean: 0.6, rise: 0.75 },
  poppy: { leaf: (tint) => feather(0.26, 3, 0.09, 0.055, tint), lean: 0.85, rise: 0.25 },
  lavender: {
    leaf: (tint) =>
      merged(
        [-0.3, 0, 0.3].map((side) =>
          placed(blade({ length: 0.26, width: 0.028, curl: 0.25, tint, rows: 3 }), { rot: [0, side, side] }),
        ),
      ),
    lean: 0.42,
    rise: 0.12,
  },
  hydrangea: {
    leaf: (tint) => blade({ length: 0.18, width: 0.125, belly: 0.45, curl: 0.7, cup: 0.1, tint }),
    lean: 0.95,
    rise: 0.72,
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
    const size = (large.has(species) ? 1.5 : 1) * (1 - 0.4 * up)
    return placed(leaf([shade(tint, -0.22), shade(tint, 0.08 + 0.06 * (index % 2))]), {
      p: [0, stem * (0.06 + rise * up), 0],
      // A thirsty plant lets its leaves hang.
      rot: [lean * (1 - 0.25 * up) + (thirsty ? 0.5 : 0), index * 0.35, 0],
      scale: size,
    })
  })
  return merged(leaves)
}
