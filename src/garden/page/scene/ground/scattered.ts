import { seededRandom } from '@/random/seeded.ts'
import type { LandBlock } from '../../../model/land.ts'
import { landBlockSize, tileKey } from '../../../model/land.ts'
import type { Copy } from './Copies.tsx'
import { gardenCameraBounds, gardenGroundSize, groundMiddle } from './groundSize.ts'
import { noise } from './noise.ts'

const { minX, minZ, maxZ } = gardenCameraBounds
const rim = 0.7

/** Stones from the gate to the first bed. */
export const pathStones: readonly Copy[] = Array.from({ length: 10 }, (_, index) => ({
  x: groundMiddle + 0.22 * Math.sin(index * 2.3),
  z: landBlockSize + 0.75 + index * ((maxZ - landBlockSize - 1) / 10),
  turn: index * 1.9,
  size: 0.92 + 0.16 * noise(index * 3.1, 5),
}))

/** Places all over the meadow, thicker here and thinner there. */
function scatter(count: number, seed: number, patches: number): Copy[] {
  const random = seededRandom(seed)
  const found: Copy[] = []
  while (found.length < count) {
    const x = minX + rim + random() * (gardenGroundSize - 2 * rim)
    const z = minZ + rim + random() * (gardenGroundSize - 2 * rim)
    const turn = random() * Math.PI * 2
    const size = 0.7 + random() * 0.6
    if (noise(x / 2.2 + seed, z / 2.2) < patches * random() + 0.2) continue
    if (Math.abs(x - groundMiddle) < 0.62 && z > landBlockSize) continue
    found.push({ x, z, turn, size })
  }
  return found
}

const tufts = scatter(2600, 3, 0.35)
const petals = ['#ffffff', '#ffffff', '#ffd9e6', '#ffe9a8', '#d9d2ff']
const flowers = scatter(260, 11, 0.95).map((copy, index) => ({
  ...copy,
  size: copy.size! * 1.25,
  colour: petals[Math.floor(noise(copy.x / 1.5 + 50, copy.z / 1.5) * 7.5 + index * 0.01) % petals.length]!,
}))

/** What grows wild where the land is not dug yet. */
export function wildMeadow(blocks: readonly LandBlock[]) {
  const owned = new Set(blocks.map(({ bx, bz }) => tileKey(bx, bz)))
  const blockAt = (x: number, z: number) =>
    tileKey(Math.floor(x / landBlockSize), Math.floor(z / landBlockSize))
  const isFree = ({ x, z }: Copy) =>
    [-0.25, 0.25].every((dx) => [-0.25, 0.25].every((dz) => !owned.has(blockAt(x + dx, z + dz))))
  return { tufts: tufts.filter(isFree), flowers: flowers.filter(isFree), stones: pathStones.filter(isFree) }
}

/** Where no land ever reaches. */
export const trees: readonly Copy[] = [
  { x: -8.9, z: -8.6, size: 1.15 },
  { x: -8.8, z: -5.6, size: 0.85, turn: 1 },
  { x: -5.4, z: -9, size: 0.95, turn: 2 },
  { x: 12.9, z: -8.8, size: 1.05, turn: 3 },
  { x: -8.9, z: 12.8, size: 1, turn: 4 },
  { x: 9.6, z: -9, size: 0.75, turn: 5 },
]
export const rocks: readonly Copy[] = [
  { x: -8.9, z: -3.9, size: 1.1 },
  { x: -8.7, z: -3.3, size: 0.6, turn: 2 },
  { x: -3.9, z: -8.8, size: 0.9, turn: 1 },
  { x: 12.8, z: 12.6, size: 1.1, turn: 4 },
]
