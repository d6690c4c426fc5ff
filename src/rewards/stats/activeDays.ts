import { dayKey, dayOfKey, parseDateValue } from '@/dates/dates.ts'
import { addDays } from 'date-fns'
import { countDays, type CountedDays, type DayRows } from './dayCounters.ts'

/** The local day key of a stored time. */
export function dayOfTime(time: string | null | undefined): string | undefined {
  const date = parseDateValue(time)
  return date ? dayKey(date) : undefined
}

const longestWalk = 2000

/** The sorted days on which the user showed up: with a finished task, a little focus or a check-in. */
export const activeDaysOf = (days: CountedDays): string[] =>
  [...days]
    .filter(([, day]) => day.tasks.size > 0 || day.habits.size > 0 || day.firstEnd !== undefined)
    .map(([key]) => key)
    .sort()

export const activeDays = (
  completions: DayRows['completions'],
  sessions: DayRows['sessions'],
  habitLogs: DayRows['habitLogs'],
): string[] => activeDaysOf(countDays({ completions, sessions, habitLogs }).days)

/** Active days in a row up to now. Frozen days bridge a gap without counting, and today may still come. */
export function showUpStreak(
  activeDays: readonly string[],
  frozenDays: readonly string[] = [],
  now: Date = new Date(),
): number {
  const active = new Set(activeDays)
  const frozen = new Set(frozenDays)
  const first = active.has(dayKey(now)) ? 0 : 1
  let streak = 0
  for (let back = first; back < first + longestWalk; back += 1) {
    const day = dayKey(new Date(now.getFullYear(), now.getMonth(), now.getDate() - back, 12))
    if (active.has(day)) streak += 1
    else if (!frozen.has(day)) break
  }
  return streak
}

export function bestShowUpStreak(activeDays: readonly string[], frozenDays: readonly string[] = []): number {
  const active = new Set(activeDays)
  let best = 0
  let streak = 0
  let expected = ''
  for (const day of [...new Set([...activeDays, ...frozenDays])].sort()) {
    if (day !== expected) streak = 0
    if (active.has(day)) streak += 1
    best = Math.max(best, streak)
    const date = dayOfKey(day)
    expected = date ? dayKey(addDays(date, 1)) : ''
  }
  return best
}
