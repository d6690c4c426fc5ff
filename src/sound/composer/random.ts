/** Numbers from 0 up to 1 that come in the same order for the same seed (the published Mulberry32). */
export type Random = () => number

export function mulberry32(seed: number): Random {
  let state = seed
  return () => {
    state = (state + 0x6d2b79f5) | 0
    let mixed = Math.imul(state ^ (state >>> 15), state | 1)
    mixed ^= mixed + Math.imul(mixed ^ (mixed >>> 7), mixed | 61)
    return ((mixed ^ (mixed >>> 14)) >>> 0) / 2 ** 32
  }
}

/** One seed out of several whole numbers. */
export function hashInts(...values: readonly number[]): number {
  let hash = 2_166_136_261
  for (const value of values) {
    hash = Math.imul(hash ^ value, 16_777_619)
    hash ^= hash >>> 15
  }
  return hash >>> 0
}

export const pick = <T>(random: Random, choices: readonly T[]): T =>
  choices[Math.floor(random() * choices.length)]!
