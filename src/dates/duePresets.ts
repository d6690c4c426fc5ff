import { addDays, isSameDay } from 'date-fns'
import { hourMs } from './milliseconds.ts'
import { atMinutes } from './dates.ts'

export type DayChoice = 'today' | 'tomorrow' | 'next-week'

/** 14:37 gives 16:00; late in the evening, the last minute of today. */
export function laterToday(now: Date): Date {
  const later = atMinutes(now, (now.getHours() + 2) * 60)
  return isSameDay(later, now) ? later : atMinutes(now, 23 * 60 + 59)
}

/** A fresh due time: at the end of the working day. */
export function duePreset(kind: DayChoice, now: Date = new Date()): Date {
  switch (kind) {
    case 'today': {
      const evening = atMinutes(now, 18 * 60)
      return evening.getTime() - now.getTime() >= hourMs ? evening : laterToday(now)
    }
    case 'tomorrow':
      return atMinutes(addDays(now, 1), 17 * 60)
    case 'next-week':
      return atMinutes(addDays(now, 7), 17 * 60)
    default:
      throw new Error(`Unknown due kind: ${String(kind)}`)
  }
}
