export { seededRandom as mulberry32 } from '@/random/seeded.ts'

export type Random = () => number

/** One seed out of several whole numbers. */
export function hashInts(...values: readonly number[]): number {
  let hash = 2_166_136_261
  for (const value of values) {
    hash = Math.imul(hash ^ value, 16_777_619)
    hash ^= hash >>> 15
  }
  // The loop leaves a signed 32-bit number; this makes it 0 or more.
  return hash >>> 0
}

/**
 * Needs random() below 1 and at least one choice; an empty list gives undefined.
 */
export const pick = <T>(random: Random, choices: readonly T[]): T =>
  choices[Math.floor(random() * choices.length)]!
