import { format, subDays } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import { noCounts, type DayCounts, type History } from './historyService.ts'

export type YearDay = DayCounts & { readonly key: string; readonly date: Date; readonly active: boolean }

const daysShown = 365

/** The year that ends today, oldest day first. */
export function yearDays(byDay: History['byDay'], now: Date = new Date()): readonly YearDay[] {
  return Array.from({ length: daysShown }, (_, index) => {
    const date = subDays(now, daysShown - 1 - index)
    const key = dayKey(date)
    const counts = byDay.get(key) ?? noCounts
    return { key, date, ...counts, active: Object.values(counts).some((count) => count > 0) }
  })
}

const thresholds: Readonly<Record<keyof DayCounts, readonly number[]>> = {
  focus: [0, 30, 90, 180],
  tasks: [0, 2, 3, 5],
  habits: [0, 2, 3, 5],
  steps: [0, 2, 3, 5],
  diary: [],
}

/** The shade of a day in the ribbon, 0 to 4. A day in the diary is written or not: nobody writes more of a day. */
export function activityLevel(kind: keyof DayCounts, value: number | undefined): number {
  if (!value || value < 0) return 0
  if (kind === 'diary') return 3
  return Math.max(1, thresholds[kind].filter((least) => value >= least).length)
}

export type MonthMark = { readonly label: string; readonly index: number }
const leastGap = 18

/** Where the months begin; the first label goes when the second would stand on it. */
export function monthMarks(days: readonly YearDay[]): readonly MonthMark[] {
  const marks = days.flatMap(({ date }, index) =>
    index === 0 || date.getDate() === 1 ? [{ label: format(date, 'MMM'), index }] : [],
  )
  const [first, second] = marks
  return first && second && second.index - first.index < leastGap ? marks.slice(1) : marks
}
