import { format } from 'date-fns'
import { atMinutes, dayKey, dayOfKey, parseDateValue } from '@/dates/dates.ts'

/** The days that people choose for goals, milestones and steps, and how they are stored. */

/** The local day of a stored time as a day key; empty without one. */
export function deadlineDayText(deadline: string | null | undefined): string {
  const date = parseDateValue(deadline)
  return date ? dayKey(date) : ''
}

/** "Mar 3"; nothing for a missing or unreadable time. */
export function shortDayLabel(time: string | null | undefined): string | null {
  const date = parseDateValue(time)
  return date && format(date, 'MMM d')
}

function dayAt(day: string, hour: number): string | null {
  const date = dayOfKey(day)
  return date && atMinutes(date, hour * 60).toISOString()
}

/** Stored as noon of the chosen day, so that no time zone nearby moves it to another one. */
export const dayAtNoon = (day: string): string | null => dayAt(day, 12)

/** A step is due when the working day ends. */
export const dueOnDay = (day: string): string | null => dayAt(day, 17)
