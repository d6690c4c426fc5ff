/*
 * Scatters grass and flowers over the clearing once, when the module loads, from fixed seeds.
 * `greened` then gives the tufts the colours of an hour without moving them, while the flowers get
 * their petal colours for good.
 */
import { Color } from 'three'
import { seededRandom } from '@/random/seeded.ts'
import { clearing } from './clearing.ts'
import type { Copy } from './Copies.tsx'
import { meadowLight } from './meadow.ts'
import { noise } from './noise.ts'
import type { Outlook } from './outlooks.ts'

const rim = 0.7

/** Places all over the clearing, thicker here and thinner there. */
function scatter(count: number, seed: number, patches: number): Required<Omit<Copy, 'y' | 'colour'>>[] {
  const random = seededRandom(seed)
  const found = []
  while (found.length < count) {
    const x = clearing.minX + rim + random() * (clearing.maxX - clearing.minX - 2 * rim)
    const z = clearing.minZ + rim + random() * (clearing.maxZ - clearing.minZ - 2 * rim)
    // Turn and size are drawn before the test below, so a rejected place uses up its numbers too.
    // Moving or adding a draw rearranges all plants.
    const turn = random() * Math.PI * 2
    const size = 0.7 + random() * 0.6
    // Places with noise below 0.2 stay bare. With `patches` 0.35, noise of 0.3 is kept in about
    // 29% of tries, and from 0.55 on always.
    if (noise(x / 2.2 + seed, z / 2.2) < patches * random() + 0.2) continue
    found.push({ x, z, turn, size })
  }
  return found
}

export const tufts: readonly Copy[] = scatter(2600, 3, 0.35)

const petals = ['#ffffff', '#ffffff', '#ffd9e6', '#ffe9a8', '#d9d2ff']
export const wildflowers: readonly Copy[] = scatter(260, 11, 0.95).map((copy, index) => ({
  ...copy,
  size: copy.size * 1.25,
  colour: petals[Math.floor(noise(copy.x / 1.5 + 50, copy.z / 1.5) * 7.5 + index * 0.01) % petals.length]!,
}))

/** Each tuft as light as the meadow below it, or a little lighter. */
export function greened(copies: readonly Copy[], { grass, pale }: Outlook): readonly Copy[] {
  const green = new Color(grass)
  const sunny = new Color(pale)
  return copies.map((copy, index) => {
    const light = meadowLight(copy.x, copy.z) * (1.06 + 0.08 * (index % 4))
    // Cloned because `lerp` and `multiplyScalar` change the colour they are called on.
    const colour = green
      .clone()
      .lerp(sunny, 0.05 * (index % 4))
      .multiplyScalar(light)
    return { ...copy, colour: `#${colour.getHexString()}` }
  })
}
