import { seededRandom } from '@/random/seeded.ts'
import { clearing } from './clearing.ts'
import type { Copy } from './Copies.tsx'
import { beyond, groundHeight, woodedness } from './ground.ts'

/** Trees keep off the clearing, and few are seen further out. */
const [nearest, furthest] = [4, 36]

/** Clumps of trees in the valley: needles on some hills, leaves on others. */
export function woods(): { readonly spruces: Copy[]; readonly leafTrees: Copy[] } {
  const random = seededRandom(41)
  const [spruces, leafTrees]: [Copy[], Copy[]] = [[], []]
  const spread = (from: number, to: number) => from - furthest + random() * (to - from + 2 * furthest)
  while (spruces.length + leafTrees.length < 170) {
    const x = spread(clearing.minX, clearing.maxX)
    const z = spread(clearing.minZ, clearing.maxZ)
    const copy = {
      x,
      z,
      y: groundHeight(x, z) - 0.05,
      turn: random() * 6,
      size: 0.8 + random() * 0.5,
    }
    const away = beyond(x, z)
    if (away < nearest || woodedness(x, z) < random() * 0.3) continue
    const isHigh = Math.sin(x / 11) + Math.cos(z / 9) > 0
    ;(isHigh ? spruces : leafTrees).push(copy)
  }
  return { spruces, leafTrees }
}
