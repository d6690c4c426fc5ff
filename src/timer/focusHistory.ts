import { addDays, subDays } from 'date-fns'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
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

/** What the log has of a day by the clock here, and how much of it ended before noon. */
export type LoggedDay = FocusDay & { readonly morning: number }

/**
 * Adds what only the log knows: of two PCs that worked at the same time, the notes have the longer work alone. After a
 * flight the log has an evening on the next morning, or a night on the evening before; it stays on the day of its note.
 */
export function withLogged(noted: readonly FocusDay[], logged: readonly LoggedDay[]): readonly FocusDay[] {
  const [notes, log] = [byDate(noted), byDate(logged)]
  /** Noted on a day that is so many days away, where the log has less. */
  const elsewhere = (date: string, days: number) => {
    const day = dayKey(addDays(dayOfKey(date)!, days))
    return Math.max(0, notes(day) - log(day))
  }
  return logged.reduce((days, { date, minutes, morning }) => {
    if (minutes <= notes(date)) return days
    const moved = Math.min(morning, elsewhere(date, -1)) + Math.min(minutes - morning, elsewhere(date, 1))
    return addFocusMinutes(days, date, Math.max(0, minutes - notes(date) - moved))
  }, noted)
}

function byDate(days: readonly FocusDay[]): (date: string) => number {
  const minutes = new Map(days.map((day) => [day.date, day.minutes]))
  return (date) => minutes.get(date) ?? 0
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
