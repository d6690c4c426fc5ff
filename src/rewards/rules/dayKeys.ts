import { dayKey, startOfMondayWeek } from '@/dates/dates.ts'

/** The week as `yyyy-'W'MM-dd` of its Monday, whatever day the user's calendar begins with. */
export function weekKey(date: Date = new Date()): string {
  const [year, month, day] = dayKey(startOfMondayWeek(date)).split('-')
  return `${year}-W${month}-${day}`
}
