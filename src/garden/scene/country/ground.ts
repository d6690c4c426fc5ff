import { BufferAttribute, BufferGeometry } from 'three'
import type { Shape } from '../shapes/shapes.ts'
import { clearing } from './clearing.ts'
import { meadowLight } from './meadow.ts'
import { noise } from './noise.ts'

const { hypot, max, min } = Math

/** Steps from the clearing to where the haze hides everything. */
const outwards = [0.7, 1.5, 2.5, 3.7, 5.2, 7, 9, 11.5, 14.5, 18, 22, 27, 33, 40, 48, 57, 67]
const across = 60

const eased = (share: number): number => {
  const kept = min(1, max(0, share))
  return kept * kept * (3 - 2 * kept)
}

/** How far a place lies outside the clearing. */
export const beyond = (x: number, z: number): number =>
  hypot(max(clearing.minX - x, 0, x - clearing.maxX), max(clearing.minZ - z, 0, z - clearing.maxZ))

/** The clearing is level and lies on a hill; round it the land falls into a wide valley. */
export function groundHeight(x: number, z: number): number {
  const away = beyond(x, z)
  const hills = (noise(x / 9 + 4, z / 9 + 4) - 0.5) * 4.5 * eased(away / 18)
  return hills - 8 * eased(away / 15) + 9 * eased((away - 26) / 40)
}

/** Where trees stand together: above 0. */
export const woodedness = (x: number, z: number): number => noise(x / 6.5 + 31, z / 6.5 + 7) - 0.5

const lines = (from: number, to: number): number[] => [
  ...outwards.map((step) => from - step).toReversed(),
  ...Array.from({ length: across + 1 }, (_, index) => from + ((to - from) * index) / across),
  ...outwards.map((step) => to + step),
]

/** The land, in light and shade only: the hour brings the green. */
export function ground(): Shape {
  const xs = lines(clearing.minX, clearing.maxX)
  const zs = lines(clearing.minZ, clearing.maxZ)
  const places = zs.flatMap((z) => xs.map((x) => [x, groundHeight(x, z), z] as const))
  const colours = places.flatMap(([x, , z]) => {
    const away = eased(beyond(x, z) / 6)
    const shade = woodedness(x, z) > 0 ? 1 - 0.25 * away : 1
    // Far fields are mown on different days.
    const dry = away * 0.35 * noise(x / 13 + 60, z / 13)
    const light = meadowLight(x, z) * shade
    return [light * (1 + dry), light, light * (0.92 - dry)]
  })
  const shape = new BufferGeometry()
  shape.setAttribute('position', new BufferAttribute(new Float32Array(places.flat()), 3))
  shape.setAttribute('color', new BufferAttribute(new Float32Array(colours), 3))
  const width = xs.length
  const corners = zs.slice(1).flatMap((_, row) =>
    xs.slice(1).flatMap((_x, column) => {
      const at = row * width + column
      return [at, at + width, at + 1, at + 1, at + width, at + width + 1]
    }),
  )
  shape.setIndex(corners)
  shape.computeVertexNormals()
  return shape
}
