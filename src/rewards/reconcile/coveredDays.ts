import { addDays, differenceInCalendarDays } from 'date-fns'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { defaultFreezes, type StreakFreezes } from '../ledger/streakFreezes.ts'
import { rewardRules } from '../rules/rewardRules.ts'
import { showUpStreak } from '../stats/activeDays.ts'

const shift = (day: string, by: number): string => dayKey(addDays(dayOfKey(day)!, by))

/** The days strictly between two. */
export function daysBetween(first: string, last: string): readonly string[] {
  const count = differenceInCalendarDays(dayOfKey(last)!, dayOfKey(first)!) - 1
  return Array.from({ length: Math.max(0, count) }, (_, index) => shift(first, index + 1))
}

/** What the ledger knows, in day keys. */
type FreezeRecords = { readonly boughtOn: readonly string[]; readonly workedElsewhere: ReadonlySet<string> }

/**
 * Two PCs both change `held`, and only one number stays. But what was bought, earned and used is on record, so it is
 * counted again: nobody holds fewer than that, and one bought beyond the limit waits until there is room. A day on
 * which the user worked at another PC gives its freeze back.
 */
export function recountFreezes(
  stored: Partial<StreakFreezes> | null,
  /** Sorted. */
  activeDays: readonly string[],
  { boughtOn, workedElsewhere }: FreezeRecords,
): StreakFreezes {
  const freezes = { ...defaultFreezes, ...stored }
  const { maxHeld } = rewardRules.freeze
  const frozenDays = freezes.frozenDays.filter(
    (day) => !(workedElsewhere.has(day) && activeDays.includes(day)),
  )
  // A freeze is used on the day of coming back, before that day earns one.
  const usedOn = frozenDays.map((missed) => activeDays.find((day) => day > missed) ?? missed)
  const times = (days: readonly string[], day: string) => days.filter((one) => one === day).length

  let count = defaultFreezes.held
  for (const day of [...new Set([...boughtOn, ...usedOn, ...freezes.earned])].sort()) {
    count = Math.max(0, count + times(boughtOn, day) - times(usedOn, day))
    if (count < maxHeld && freezes.earned.includes(day)) count += 1
  }
  return { ...freezes, frozenDays, held: Math.max(freezes.held, Math.min(maxHeld, count)) }
}

export type FreezeChange = {
  readonly freezes: StreakFreezes
  /** Days that a freeze has covered now. */
  readonly used: readonly string[]
  /** Days on which a freeze was earned, as found out now. */
  readonly earnedNow: readonly string[]
}

/**
 * Covers the days missed between two active ones, if there are enough freezes for all of them, and hands out a new
 * freeze for every week of the streak. Gaps from before the first time are never covered.
 */
export function applyStreakFreezes(
  stored: Partial<StreakFreezes> | null | undefined,
  /** Sorted, and none after today. */
  activeDays: readonly string[],
  startDay: string,
  now: Date = new Date(),
): FreezeChange {
  const before = { ...defaultFreezes, ...stored }
  const today = dayKey(now)
  const lastActive = activeDays.at(-1)
  // A clock that ran ahead must not end the looking after gaps until its day has come.
  const known = before.checkedThrough && before.checkedThrough > today ? today : before.checkedThrough
  const limit = known ?? lastActive ?? today

  let { held } = before
  // When nobody has come back after a missed day, because that was undone, its freeze is there again.
  const frozen = new Set(before.frozenDays.filter((day) => lastActive && day < lastActive))
  const used: string[] = []
  for (const [index, day] of activeDays.entries()) {
    const previous = activeDays[index - 1]
    if (!previous || day <= limit) continue
    const missing = daysBetween(previous, day).filter((missed) => !frozen.has(missed))
    if (missing.length === 0 || missing.length > held) continue
    held -= missing.length
    for (const missed of missing) frozen.add(missed)
    used.push(...missing)
  }
  const frozenDays = [...frozen].sort()

  const every = rewardRules.freeze.earnEveryStreakDays
  const earned = [...before.earned]
  const earnedNow: string[] = []
  const inARow = activeDays.slice(activeDays.length - showUpStreak(activeDays, frozenDays, now))
  const lastEarned = inARow.findLastIndex((day) => earned.includes(day))
  for (let index = lastEarned + every; index < inARow.length; index += every) {
    const day = inARow[index]!
    if (day < startDay) continue
    earned.push(day)
    if (held >= rewardRules.freeze.maxHeld) continue
    held += 1
    earnedNow.push(day)
  }
  return { freezes: { held, frozenDays, earned, checkedThrough: lastActive ?? limit }, used, earnedNow }
}
