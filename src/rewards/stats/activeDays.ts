import { dayKey, dayOfKey, parseDateValue } from '@/dates/dates.ts'
import { addDays } from 'date-fns'

type Completed = { readonly completed_at: string | null }
type Session = { readonly start_at: string | null; readonly duration_minutes: unknown }
type HabitLog = { readonly day: string | null; readonly kind: string | null }

/** A shorter session is no showing up. */
export const showUpMinutes = 5
const longestWalk = 2000

/** The local day key of a stored time. */
export function dayOfTime(time: string | null | undefined): string | undefined {
  const date = parseDateValue(time)
  return date ? dayKey(date) : undefined
}

/** The sorted days with a finished task, a little focus or a check-in. */
export function activeDays(
  completions: readonly Completed[],
  sessions: readonly Session[],
  habitLogs: readonly HabitLog[],
): string[] {
  const days = new Set<string | null | undefined>()
  for (const { completed_at } of completions) days.add(dayOfTime(completed_at))
  for (const { start_at, duration_minutes } of sessions) {
    if (Number(duration_minutes) >= showUpMinutes) days.add(dayOfTime(start_at))
  }
  for (const { day, kind } of habitLogs) if (kind !== 'skip') days.add(day)
  return [...days].filter((day) => typeof day === 'string').sort()
}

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
