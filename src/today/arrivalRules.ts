import { isWeekend } from 'date-fns'
import { dayMs, hourMs } from '@/dates/milliseconds.ts'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import type { DayPhase } from '@/dates/dayPhase.ts'
import { isPresentDay, livedDay } from '@/dates/livedDay.ts'

export const freshStartDays = 3
export const welcomeBackHours = 2

/** What the start-of-day screen offers. */
export type ArrivalMode = 'fresh' | 'close' | 'begin' | 'plan'
export type ArrivalSetting = 'daily' | 'weekdays' | 'off'

function greenwichMidnight(key: string): number {
  const [year = 0, month = 1, day = 1] = key.slice(0, 10).split('-').map(Number)
  return Date.UTC(year, month - 1, day)
}

/** Calendar days from one day key to another, also where the clocks change in between; 0 when one is missing. */
export function dayKeyDiff(from: string | null | undefined, to: string | null | undefined): number {
  return from && to ? Math.round((greenwichMidnight(to) - greenwichMidnight(from)) / dayMs) : 0
}

export function arrivalMode({
  now = new Date(),
  phase,
  lastActiveDay,
  openCount = 0,
  doneCount = 0,
  eveningClose = true,
  closedToday = false,
}: {
  readonly now?: Date
  readonly phase?: DayPhase | undefined
  readonly lastActiveDay?: string | null | undefined
  /** Today's focus tasks. */
  readonly openCount?: number
  readonly doneCount?: number
  readonly eveningClose?: boolean
  readonly closedToday?: boolean
}): ArrivalMode | null {
  if (dayKeyDiff(lastActiveDay, livedDay(now)) >= freshStartDays) return 'fresh'
  // An evening is never the time to begin or to plan the day that is ending.
  if (phase === 'evening') return eveningClose && !closedToday ? 'close' : null
  return openCount + doneCount > 0 ? 'begin' : 'plan'
}

/** Whether the start-of-day screen opens by itself: at most once a day, and never in the way. */
export function shouldShowArrival({
  setting = 'daily',
  now = new Date(),
  lastShownDay,
  visible = true,
  special = false,
  timerActive = false,
  quiet = false,
  force = false,
}: {
  readonly setting?: ArrivalSetting
  readonly now?: Date
  readonly lastShownDay?: string | null | undefined
  readonly visible?: boolean
  /** The mini timer and the quick-capture window. */
  readonly special?: boolean
  readonly timerActive?: boolean
  readonly quiet?: boolean
  /** A preview that the user asked for. */
  readonly force?: boolean
}): boolean {
  if (special) return false
  if (force) return true
  if (setting === 'off' || !visible || timerActive || quiet) return false
  if (setting === 'weekdays' && isWeekend(dayOfKey(livedDay(now))!)) return false
  return !isPresentDay(lastShownDay, now)
}

/** Whether to greet somebody who was away for a while on a day that has already begun. */
export function shouldWelcomeBack({
  now = new Date(),
  lastSeenMs,
  lastShownDay,
  arrivalOpen = false,
  timerActive = false,
}: {
  readonly now?: Date
  readonly lastSeenMs?: number | null | undefined
  readonly lastShownDay?: string | null | undefined
  readonly arrivalOpen?: boolean
  readonly timerActive?: boolean
}): boolean {
  if (arrivalOpen || timerActive || !lastSeenMs) return false
  return (
    now.getTime() - lastSeenMs >= welcomeBackHours * hourMs &&
    dayKey(new Date(lastSeenMs)) === dayKey(now) &&
    lastShownDay === livedDay(now)
  )
}
