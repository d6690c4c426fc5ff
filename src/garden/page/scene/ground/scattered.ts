import type { LandBlock } from '../../../model/land.ts'
import { landBlockSize, tileKey } from '../../../model/land.ts'
import type { Copy } from '../../../scene/country/Copies.tsx'
import { clearing, clearingMiddle } from '../../../scene/country/clearing.ts'
import { noise } from '../../../scene/country/noise.ts'

/** Stones from the gate to the first bed. */
const pathStones: readonly Copy[] = Array.from({ length: 10 }, (_, index) => ({
  x: clearingMiddle + 0.22 * Math.sin(index * 2.3),
  z: landBlockSize + 0.75 + index * ((clearing.maxZ - landBlockSize - 1) / 10),
  turn: index * 1.9,
  size: 0.92 + 0.16 * noise(index * 3.1, 5),
}))

/** What is left of the lawn round the beds. */
export function lawn(blocks: readonly LandBlock[]) {
  const owned = new Set(blocks.map(({ bx, bz }) => tileKey(bx, bz)))
  const blockAt = (x: number, z: number) =>
    tileKey(Math.floor(x / landBlockSize), Math.floor(z / landBlockSize))
  const isFree = ({ x, z }: Copy) =>
    [-0.25, 0.25].every((dx) => [-0.25, 0.25].every((dz) => !owned.has(blockAt(x + dx, z + dz))))
  const isOnPath = ({ x, z }: Copy) => Math.abs(x - clearingMiddle) < 0.62 && z > landBlockSize
  return {
    stones: pathStones.filter(isFree),
    isWild: (place: Copy) => isFree(place) && !isOnPath(place),
  }
}

/** Where no land ever reaches. */
export const trees: readonly Copy[] = [
  { x: -8.9, z: -8.6, size: 0.92 },
  { x: -8.8, z: -5.6, size: 0.68, turn: 1 },
  { x: -5.4, z: -9, size: 0.76, turn: 2 },
  { x: 12.9, z: -8.8, size: 0.85, turn: 3 },
  { x: -8.9, z: 12.8, size: 0.85, turn: 4 },
  { x: 9.6, z: -9, size: 0.75, turn: 5 },
]
export const rocks: readonly Copy[] = [
  { x: -8.9, z: -3.9, size: 1.1 },
  { x: -8.7, z: -3.3, size: 0.6, turn: 2 },
  { x: -3.9, z: -8.8, size: 0.9, turn: 1 },
  { x: 12.8, z: 12.6, size: 1.1, turn: 4 },
]
