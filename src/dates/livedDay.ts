import { addDays } from 'date-fns'
import { dayKey, dayOfKey, minutesOfDay } from './dates.ts'

/** 04:00, in minutes of the day. */
export const nightEnds = 4 * 60

/**
 * The day that somebody at the desk is living: until four in the morning it is still yesterday. Closing the day, the
 * "tomorrow" of whoever closes it, and the first moment of a morning go by it; lists and calendars go by `dayKey`.
 */
export const livedDay = (now: Date = new Date()): string =>
  dayKey(minutesOfDay(now) < nightEnds ? addDays(now, -1) : now)

/** For marks that older versions have set by the date: between midnight and four both days are the present one. */
export const isPresentDay = (day: string | null | undefined, now: Date = new Date()): boolean =>
  day === livedDay(now) || day === dayKey(now)

export const dayAfter = (day: string): string => dayKey(addDays(dayOfKey(day)!, 1))
