/*
 * Builds the potted plants: a pot with soil comes first, and the stems start below the soil's
 * surface so that no gap shows at their feet. Repeated parts are placed by angle round the y axis,
 * with sizes and colours taken from the index, so a plant comes out the same each time. The cactus
 * bends a turned column into ribs, while the monstera lays leaf sheets at the ends of its stalks.
 */
import type { Place, Shape, Tint, Triple } from '@/garden/scene/shapes/shapes.ts'
import { drum, egg, moved, rod, sheet, turned } from '../furnitureShapes.ts'
import { roomPalette as c } from '../roomPalette.ts'

const soil = '#5d4031'
const blossom = '#f29bb0'

/** A pot with a lip, as wide as its soil plus a little. */
function pot(radius: number, height: number, colour: string): Shape[] {
  // The soil fills from 0.6 to 0.9 of the height, and its edge runs into the wall. That hides the
  // profile's open inner end at 0.86.
  return [
    turned(
      [
        [0, 0],
        [radius * 0.68, 0],
        [radius * 0.74, 0.015],
        [radius * 0.93, height * 0.7],
        [radius * 0.98, height * 0.71],
        [radius * 1.04, height * 0.74],
        [radius * 1.06, height * 0.96],
        [radius * 1.02, height],
        [radius * 0.92, height],
        [radius * 0.88, height * 0.86],
      ],
      colour,
    ),
    drum([radius * 0.6, radius * 0.93, height * 0.3], soil, { p: [0, height * 0.6, 0] }, 20),
  ]
}

/** A column with ribs, which a cactus is known by. */
function ribbed(part: Shape, ribs: number, depth: number): Shape {
  // Works on the given shape itself and hands the same one back, so pass in a shape that nothing
  // else uses.
  const position = part.getAttribute('position')
  for (let index = 0; index < position.count; index += 1) {
    const [x, z] = [position.getX(index), position.getZ(index)]
    // The factor swings between 1 - depth and 1 + depth. With depth 0.09 a radius of 0.15 becomes
    // 0.1635 on a ridge and 0.1365 in a groove. `ribs` must be whole, or the wave would not close
    // where the angle jumps from pi to -pi.
    const swell = 1 + depth * Math.cos(Math.atan2(z, x) * ribs)
    position.setXYZ(index, x * swell, position.getY(index), z * swell)
  }
  // The old normals belong to the round column; without new ones the ribs would hardly show in the
  // light.
  part.computeVertexNormals()
  return part
}

function flower([x, y, z]: Triple): Shape[] {
  const petals = Array.from({ length: 6 }, (_, index) => {
    const angle = (index / 6) * Math.PI * 2
    // Turning by -angle points the petal's long side away from the middle, since a positive turn
    // about y carries +x towards -z.
    return egg(
      [0.042, 0.016, 0.027],
      blossom,
      { p: [x + Math.cos(angle) * 0.042, y + 0.012, z + Math.sin(angle) * 0.042], rot: [0, -angle, 0.5] },
      8,
    )
  })
  return [...petals, egg([0.024, 0.022, 0.024], c.mustard, { p: [x, y + 0.018, z] }, 8)]
}

export function cactus(): Shape[] {
  // The 64 sides give each of the 8 ribs eight steps; far fewer would flatten the wave.
  const column = turned(
    [
      [0, 0.26],
      [0.115, 0.26],
      [0.145, 0.36],
      [0.155, 0.5],
      [0.15, 0.64],
      [0.13, 0.73],
      [0.09, 0.79],
      [0.045, 0.815],
      [0, 0.82],
    ],
    c.leaf,
    {},
    64,
  )
  // Starts at x 0.1, well inside the column, so the joint is covered.
  const arm: readonly Triple[] = [
    [0.1, 0.47, 0],
    [0.2, 0.475, 0.01],
    [0.255, 0.52, 0.015],
    [0.262, 0.62, 0.015],
  ]
  // One radius for each row of spines, close to the ridge at that height. At 0.53 the ridge is
  // about 0.168 and the spine's centre 0.169, so half of it sticks out.
  const girth = [0.154, 0.166, 0.169, 0.165, 0.148]
  const spines = girth.flatMap((radius, row) =>
    Array.from({ length: 8 }, (_, rib) => {
      // Eight even steps land on the ridges only because ribbed also gets 8 below.
      const angle = (rib / 8) * Math.PI * 2
      const p = [Math.cos(angle) * radius, 0.36 + row * 0.085, Math.sin(angle) * radius] as const
      return egg([0.009, 0.009, 0.009], c.cream, { p }, 4)
    }),
  )
  return [
    drum([0.25, 0.27, 0.03], c.terracotta),
    ...moved(pot(0.225, 0.28, c.terracotta), [0, 0.015, 0]),
    ribbed(column, 8, 0.09),
    rod(arm, [0.058, 0.062, 0.064, 0.05], c.leaf, {}, 12),
    ...spines,
    ...flower([0, 0.815, 0]),
  ]
}

/** Half the width of a monstera's leaf along its middle, with the deep cuts that it is known by. */
const leafOutline = [
  0.3, 0.85, 1.05, 1.12, 1.1, 0.6, 1.08, 1.06, 1, 0.54, 0.94, 0.88, 0.78, 0.42, 0.6, 0.4, 0.02,
]

/** A broad leaf along +x that arches over to its tip. */
function monsteraLeaf(length: number, width: number, tint: Tint, place: Place): Shape {
  // For a leaf 0.4 long and wide, step 6 has side 0.216 and x 0.15, and its edge is pushed on to
  // about 0.18. The cut at step 5 has side 0.12 and x 0.125, and its edge is drawn back to about
  // 0.118.
  const rows = leafOutline.map((share, step): Triple[] => {
    const along = step / (leafOutline.length - 1)
    const side = (width / 2) * share
    const x = along * length
    // Rises to its highest point about a fifth of the way along, then falls to 0.4 of the length
    // below the stem.
    const y = length * (0.3 * along - 0.7 * along ** 2)
    // The lobes between the cuts point forwards, and the two at the stem backwards.
    const tip = step < 2 ? -0.1 * length : share > 0.62 ? side * 0.14 : -side * 0.06
    // Every row needs the same five points from -z to +z, because sheet joins rows by column
    // number.
    return [
      [x + tip, y + side * 0.05, -side],
      [x + tip / 3, y + side * 0.12, -side / 2],
      [x, y, 0],
      [x + tip / 3, y + side * 0.12, side / 2],
      [x + tip, y + side * 0.05, side],
    ]
  })
  return sheet(rows, tint, place)
}

export function monstera(): Shape[] {
  const leaves = Array.from({ length: 6 }, (_, index) => {
    // In radians, about 137.5 degrees, so successive leaves do not hang above one another.
    const angle = index * 2.4
    const height = 0.62 + index * 0.085
    const reach = 0.13 - index * 0.008
    // The minus on z matches the leaf's turn by `angle`, so the blade carries on outwards from its
    // stalk.
    const from: Triple = [Math.cos(angle) * reach, height, -Math.sin(angle) * reach]
    const colour = index % 2 === 0 ? c.leaf : c.leafDark
    return [
      rod(
        [[0, 0.3, 0], [from[0] * 0.35, height * 0.7, from[2] * 0.35], from],
        [0.014, 0.011, 0.008],
        c.leafDark,
        {},
        6,
      ),
      monsteraLeaf(0.4 - index * 0.014, 0.4 - index * 0.014, colour, {
        p: from,
        rot: [0, angle, 0.1 + index * 0.13],
      }),
    ]
  }).flat()
  return [
    ...pot(0.23, 0.36, c.cream),
    rod(
      [
        [0, 0.28, 0],
        [0, 0.44, 0],
      ],
      [0.035, 0.022],
      c.leafDark,
    ),
    ...leaves,
  ]
}

/** For a desk. */
export const smallPlant = (): Shape[] => [
  ...pot(0.055, 0.08, c.terracotta),
  ...Array.from({ length: 7 }, (_, index) =>
    egg(
      [0.018, 0.05, 0.01],
      index % 2 === 0 ? c.leaf : c.leafDark,
      {
        p: [Math.cos(index * 0.9) * 0.028, 0.115, Math.sin(index * 0.9) * 0.028],
        rot: [0, -index * 0.9, -0.5],
      },
      7,
    ),
  ),
]
