/*
 * Turns counted history and habits into the few remarks worth telling. The functions share no
 * state: focusWindow takes the hours read by historyService.ts, bestWeekday the days made by
 * yearDays, and the habit functions whatever list they are given. Those that single something out
 * return null below a minimum, so a caller must be ready to show nothing.
 */
import { atMinutes, formatHourLabel } from '@/dates/dates.ts'
import type { HourOfFocus } from './historyService.ts'
import type { YearDay } from './year.ts'

/** "9 am", or "09:00" on the 24-hour clock. */
const hourLabel = (hour: number): string => formatHourLabel(atMinutes(new Date(), hour * 60)).toLowerCase()
const percent = (share: number): number => Math.round(share * 100)

export type FocusWindow = { readonly from: string; readonly to: string; readonly share: number }

/** The two hours in which most focus happens; null before there is enough of it. */
export function focusWindow(hours: readonly HourOfFocus[]): FocusWindow | null {
  const sessions = hours.reduce((sum, hour) => sum + hour.sessions, 0)
  const total = hours.reduce((sum, { minutes }) => sum + minutes, 0)
  // The second bound also keeps the division by total below away from zero.
  if (sessions < 5 || total < 120) return null
  // The remainder makes the hour after 23 hour 0, so a window can cross midnight.
  const minutesAt = (hour: number) => hours.find((one) => one.hour === hour % 24)?.minutes ?? 0
  const windows = Array.from({ length: 24 }, (_, hour) => minutesAt(hour) + minutesAt(hour + 1))
  const most = Math.max(...windows)
  // On a tie the earliest window wins.
  const from = windows.indexOf(most)
  return { from: hourLabel(from), to: hourLabel((from + 2) % 24), share: percent(most / total) }
}

/**
 * Sunday comes first because getDay() counts from 0 there; the order must stay.
 */
const weekdays = [
  'Sundays',
  'Mondays',
  'Tuesdays',
  'Wednesdays',
  'Thursdays',
  'Fridays',
  'Saturdays',
] as const

/** The weekday that stands out; null when none does. */
export function bestWeekday(
  days: readonly YearDay[],
): { readonly label: string; readonly days: number } | null {
  const active = days.filter((day) => day.active)
  if (active.length < 14) return null
  const counts = weekdays.map((_, weekday) => active.filter(({ date }) => date.getDay() === weekday).length)
  const most = Math.max(...counts)
  const label = weekdays[counts.indexOf(most)]
  // The top weekday needs a quarter more than an even share: with 16 active days that is 16 / 7 *
  // 1.25, about 2.9, so 3 is enough.
  return label && most >= (active.length / 7) * 1.25 ? { label, days: most } : null
}

type HabitWithRate = {
  readonly title: string
  readonly emoji?: string | null | undefined
  /**
   * rate30 is a share from 0 to 1, null when there is no rate.
   */
  readonly stats?: { readonly rate30: number | null; readonly totalDone: number } | null
}

/**
 * Picks the highest rate among habits done at least 10 times; on a tie the one listed first wins.
 * A rate of exactly 0.6 passes, and the result is in percent, so 0.9 returns 90.
 */
export function steadiestHabit(
  habits: readonly HabitWithRate[],
): { readonly title: string; readonly emoji: string | null; readonly rate: number } | null {
  const rated = habits.flatMap(({ title, emoji, stats }) =>
    stats && stats.rate30 !== null && stats.totalDone >= 10
      ? [{ title, emoji: emoji ?? null, rate: stats.rate30 }]
      : [],
  )
  const [best] = rated.toSorted((one, other) => other.rate - one.rate)
  return best && best.rate >= 0.6 ? { ...best, rate: percent(best.rate) } : null
}

/** Who somebody is becoming, in their own words. */
export const habitIdentities = (
  habits: readonly { readonly status?: string | null; readonly identity?: string | null }[],
): readonly string[] =>
  [
    ...new Set(
      habits
        .filter(({ status }) => status === 'active')
        .map(({ identity }) => identity?.trim() ?? '')
        .filter(Boolean),
    ),
  ].slice(0, 6)

export function minutesText(minutes: number): string {
  // From an hour on, one decimal is kept and Number drops a ".0": 125 gives "2.1h", 60 gives "1h".
  // From 100 hours on, only whole hours are shown.
  if (minutes < 60) return `${Math.round(minutes)}m`
  const hours = minutes / 60
  return `${hours >= 100 ? Math.round(hours) : Number(hours.toFixed(1))}h`
}
