/**
 * Works out the level that an amount of XP has reached, with its title and the progress to the
 * next. The level is found first, and the starts of it and of the following one then give the
 * share. Ten levels take their start and title from two tables matched by position; later ones
 * follow at a fixed distance under the last title with a numeral.
 */
export type LevelInfo = {
  readonly level: number
  readonly title: string
  /** All XP. */
  readonly xp: number
  /** XP gained inside the level. */
  readonly into: number
  /** XP from the start of the level to the next. */
  readonly need: number
  readonly nextTitle: string
  /** `into` as a share of `need`. */
  readonly progress: number
}

/** The XP at which the named levels begin. */
export const levelThresholds = [0, 150, 400, 750, 1200, 1800, 2600, 3600, 4800, 6200] as const
export const levelTitles = [
  'Fresh Start',
  'Spark',
  'Steady Hand',
  'Habit Builder',
  'Deep Diver',
  'Flow Finder',
  'Craftsperson',
  'Lighthouse',
  'North Star',
  'Quiet Master',
] as const

const xpPerLaterLevel = 1600
const named = levelTitles.length
const lastThreshold = levelThresholds[9]
const numerals = ['I', 'II', 'III', 'IV', 'V', 'VI', 'VII', 'VIII', 'IX', 'X'] as const

export const romanNumeral = (value: number): string => numerals[value - 1] ?? String(value)

export const levelStartXp = (level: number): number =>
  levelThresholds[level - 1] ?? lastThreshold + (level - named) * xpPerLaterLevel

/**
 * Level 11 gets numeral 11 - 10 + 1 = 2, so "Quiet Master II".
 */
export const levelTitle = (level: number): string =>
  levelTitles[level - 1] ?? `${levelTitles[9]} ${romanNumeral(level - named + 1)}`

/**
 * XP below 0 meets no threshold; `Math.max` keeps it at level 1.
 */
function levelAt(xp: number): number {
  const later = Math.floor((xp - lastThreshold) / xpPerLaterLevel)
  if (later >= 0) return named + later
  return Math.max(1, levelThresholds.filter((start) => start <= xp).length)
}

export function levelFor(xp: number): LevelInfo {
  const level = levelAt(xp)
  const start = levelStartXp(level)
  const need = levelStartXp(level + 1) - start
  const into = xp - start
  return {
    level,
    title: levelTitle(level),
    xp,
    into,
    need,
    nextTitle: levelTitle(level + 1),
    progress: into / need,
  }
}
