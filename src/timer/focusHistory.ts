import { subDays } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import type { FocusDay } from './timerTypes.ts'

export function addFocusMinutes(history: readonly FocusDay[], date: string, minutes: number): FocusDay[] {
  const known = history.some((day) => day.date === date)
  return known
    ? history.map((day) => (day.date === date ? { ...day, minutes: day.minutes + minutes } : day))
    : [...history, { date, minutes }]
}

/** Each day keeps the longer entry. What the other PC did at the same time is in the log: `withLogged`. */
export function joinHistories(ours: readonly FocusDay[], theirs: readonly FocusDay[]): FocusDay[] {
  const days = new Map<string, FocusDay>()
  for (const day of [...ours, ...theirs])
    if (day.minutes > (days.get(day.date)?.minutes ?? -1)) days.set(day.date, day)
  return [...days.values()].sort((a, b) => (a.date < b.date ? -1 : 1))
}

/** Of sessions in the log; `beside` is the day that it may have been where they ended, in another time zone. */
export type LoggedMinutes = FocusDay & { readonly beside: string }

/**
 * Adds what only the log knows: of two PCs that worked at the same time, the notes have the longer work alone. A session
 * stays on the day under which it was noted, also after a flight.
 */
export function withLogged(
  noted: readonly FocusDay[],
  logged: readonly LoggedMinutes[],
): readonly FocusDay[] {
  const unmatched = new Map(noted.map(({ date, minutes }) => [date, minutes]))
  const match = (date: string, minutes: number) => {
    const known = unmatched.get(date) ?? 0
    unmatched.set(date, Math.max(0, known - minutes))
    return Math.min(known, minutes)
  }
  const more = new Map<string, number>()
  for (const { date, minutes } of logged)
    more.set(date, (more.get(date) ?? 0) + minutes - match(date, minutes))
  for (const { date, beside, minutes } of logged)
    more.set(date, more.get(date)! - match(beside, Math.min(minutes, more.get(date)!)))
  return [...more].reduce(
    (days, [date, minutes]) => (minutes > 0 ? addFocusMinutes(days, date, minutes) : days),
    noted,
  )
}

export const focusMinutesOn = (history: readonly FocusDay[], day: Date): number =>
  history.find((entry) => entry.date === dayKey(day))?.minutes ?? 0

/** Days in a row that met the goal. Today only counts once it is met, and never ends the streak. */
export function focusStreak(history: readonly FocusDay[], goalHours: number, today: Date): number {
  const needed = Math.max(1, goalHours * 60)
  const metOn = (day: Date) => focusMinutesOn(history, day) >= needed
  let streak = metOn(today) ? 1 : 0
  for (let day = subDays(today, 1); metOn(day); day = subDays(day, 1)) streak += 1
  return streak
}
