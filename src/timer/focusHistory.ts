import { subDays } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import type { FocusDay } from './timerTypes.ts'

export function addFocusMinutes(history: readonly FocusDay[], date: string, minutes: number): FocusDay[] {
  const known = history.some((day) => day.date === date)
  return known
    ? history.map((day) => (day.date === date ? { ...day, minutes: day.minutes + minutes } : day))
    : [...history, { date, minutes }]
}

/** Each day keeps the longer entry: a total can lack the sessions of another PC, or the rows of old sessions. */
export function joinHistories(ours: readonly FocusDay[], theirs: readonly FocusDay[]): FocusDay[] {
  const days = new Map<string, FocusDay>()
  for (const day of [...ours, ...theirs])
    if (day.minutes > (days.get(day.date)?.minutes ?? -1)) days.set(day.date, day)
  return [...days.values()].sort((a, b) => (a.date < b.date ? -1 : 1))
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
