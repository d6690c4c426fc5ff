import { BufferAttribute, BufferGeometry, SphereGeometry } from 'three'
import { colour, placed, tinted, type Place, type Shape, type Tint, type Triple } from './shapes.ts'

/** Thin sheets are drawn from both sides, in the light of one of them: the sun shines through leaves and petals. */
function sheet(
  corners: readonly Triple[],
  columns: number,
  tint: Tint,
  alongs: readonly number[],
  litOutside = false,
): Shape {
  const faces: number[] = []
  for (let corner = 0; corner + columns + 1 < corners.length; corner++) {
    if (corner % columns === columns - 1) continue
    const [right, up, across] = [corner + 1, corner + columns, corner + columns + 1]
    faces.push(corner, up, right, right, up, across)
  }
  const lit = litOutside ? faces.toReversed() : faces
  const shape = new BufferGeometry()
  shape.setAttribute('position', new BufferAttribute(new Float32Array(corners.flat()), 3))
  shape.setIndex(lit)
  shape.computeVertexNormals()
  shape.setIndex([...lit, ...lit.toReversed()])
  return colour(shape, tint, (corner) => alongs[corner]!)
}

export type Blade = {
  readonly length: number
  readonly width: number
  /** Where the blade is widest, from 0 at its foot to 1 at its tip. */
  readonly belly?: number
  /** How wide the tip still is, from 0, a point, to 1, cut straight. */
  readonly tip?: number
  /** How far it leans out of the upright at its foot, in radians, and how much further on its way to the tip. */
  readonly lean?: number
  readonly curl?: number
  /** How far the edges rise over the middle, as a share of the width. */
  readonly cup?: number
  /** How deep the tip is notched, as a share of the length. */
  readonly notch?: number
  readonly tint: Tint
  readonly rows?: number
}

/** Half the width at a place along the blade: from a narrow foot over the belly, 1, to the tip. */
function outline(along: number, belly: number, tip: number): number {
  if (along <= belly) return Math.sin((Math.PI / 2) * (0.2 + 0.8 * (along / belly)))
  const rest = (along - belly) / (1 - belly)
  return tip + (1 - tip) * Math.sqrt(Math.max(0, 1 - rest ** 2)) * (1 - 0.25 * rest * (1 - tip))
}

/** A leaf or petal that grows from the origin upwards and leans towards +z. */
export function blade(shape: Blade): Shape {
  const { length, width, belly = 0.45, tip = 0, lean = 0, curl = 0, cup = 0.15, notch = 0, rows = 5 } = shape
  const corners: Triple[] = []
  const alongs: number[] = []
  let [y, z] = [0, 0]
  for (let row = 0; row <= rows; row++) {
    const along = row / rows
    const angle = lean + curl * along
    const [rise, reach] = [Math.cos(angle), Math.sin(angle)]
    const half = (width / 2) * outline(along, belly, tip)
    for (const side of [-1, 0, 1]) {
      const lift = side === 0 ? 0 : 2 * cup * half
      const short = side === 0 && row === rows ? notch * length : 0
      corners.push([side * half, y + lift * reach - short * rise, z - lift * rise - short * reach])
      alongs.push(along)
    }
    y += (length / rows) * rise
    z += (length / rows) * reach
  }
  return sheet(corners, 3, shape.tint, alongs)
}

export type Shell = {
  /** Distance from the upright axis and height at places from the foot to the tip. */
  readonly profile: readonly (readonly [radius: number, y: number])[]
  /** How much of the round it covers at the same places, in radians to each side of +z. */
  readonly spread: readonly number[]
  readonly tint: Tint
}

/** A petal that bends round the upright axis, as those of a tulip do. */
export function shell({ profile, spread, tint }: Shell): Shape {
  const columns = 6
  const corners = profile.flatMap(([radius, y], row) =>
    Array.from({ length: columns }, (_, column): Triple => {
      const angle = spread[row]! * ((2 * column) / (columns - 1) - 1)
      return [radius * Math.sin(angle), y, radius * Math.cos(angle)]
    }),
  )
  const alongs = corners.map((_, corner) => Math.floor(corner / columns) / (profile.length - 1))
  return sheet(corners, columns, tint, alongs, true)
}

/** A ball in soft folds, as of many small petals. */
export function ruffle(radius: number, folds: number, depth: number, tint: Tint, place: Place = {}): Shape {
  const shape = new SphereGeometry(radius, folds * 2, 8)
  const corners = shape.getAttribute('position')
  for (let corner = 0; corner < corners.count; corner++) {
    const around = Math.atan2(corners.getZ(corner), corners.getX(corner))
    const level = Math.round((corners.getY(corner) / radius) * 3)
    const size = 1 + depth * Math.cos(folds * around + level * Math.PI)
    corners.setXYZ(corner, corners.getX(corner) * size, corners.getY(corner), corners.getZ(corner) * size)
  }
  shape.computeVertexNormals()
  return placed(tinted(shape, tint), place)
}
