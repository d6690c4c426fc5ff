import { subDays } from 'date-fns'
import { dayKey, dayMinutes, hhmmToMinutes, minutesOfDay, minutesToHhmm } from '@/dates/dates.ts'

export type WindDownSettings = {
  readonly enabled?: boolean
  readonly bedtime?: string
  readonly leadMin?: number
}
export type WindDownState = 'off' | 'winding' | 'bedtime'

/** 06:00. */
export const bedtimeEndMinute = 6 * 60

export const bedtimeMinutes = (bedtime: string | undefined): number => hhmmToMinutes(bedtime || '23:00')

const startMinute = ({ bedtime, leadMin }: WindDownSettings): number =>
  (bedtimeMinutes(bedtime) - (Number(leadMin) || 45) + dayMinutes) % dayMinutes

/** Both on the clock's face, so that a stretch may run past midnight. */
const isBetween = (minute: number, from: number, until: number): boolean =>
  from <= until ? minute >= from && minute < until : minute >= from || minute < until

export function windDownState(settings: WindDownSettings, now: Date = new Date()): WindDownState {
  if (!settings.enabled) return 'off'
  const minute = minutesOfDay(now)
  const bedtime = bedtimeMinutes(settings.bedtime)
  if (isBetween(minute, bedtime, bedtimeEndMinute)) return 'bedtime'
  return isBetween(minute, startMinute(settings), bedtime) ? 'winding' : 'off'
}

/** The day on which this evening's winding down began, or will begin: it may reach far into the next one. */
export const eveningOf = (settings: WindDownSettings, now: Date): string =>
  dayKey(minutesOfDay(now) >= startMinute(settings) ? now : subDays(now, 1))

/** "22:15". */
export const windDownStart = (settings: WindDownSettings): string => minutesToHhmm(startMinute(settings))

export const minutesSinceBedtime = (bedtime: string | undefined, now: Date): number =>
  (minutesOfDay(now) - bedtimeMinutes(bedtime) + dayMinutes) % dayMinutes
