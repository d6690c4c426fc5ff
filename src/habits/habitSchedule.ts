import { onceForEach } from '@/store/onceForEach.ts'
import { type Habit, type HabitSchedule, weekdayShortNames } from './habit.ts'

export const scheduleColumns = ['schedule_type', 'schedule_days', 'weekly_target'] as const
export type ScheduleFields = Partial<Pick<Habit, (typeof scheduleColumns)[number]>>

const everyDay: ReadonlySet<number> = new Set([0, 1, 2, 3, 4, 5, 6])
const defaultWeeklyTarget = 3

function listedDays(text: string | null | undefined): ReadonlySet<number> {
  const days = String(text ?? '')
    .split(',')
    .filter((piece) => piece.trim() !== '')
    .map(Number)
  return new Set(days.filter((day) => everyDay.has(day)))
}

export const parseSchedule = onceForEach((habit: ScheduleFields): HabitSchedule => {
  const days = listedDays(habit.schedule_days)
  if (habit.schedule_type === 'weekly') {
    const target = Math.min(7, Math.max(1, Number(habit.weekly_target) || defaultWeeklyTarget))
    return { type: 'weekly', days, target, perWeek: target }
  }
  if (habit.schedule_type === 'weekdays' && days.size > 0) {
    return { type: 'weekdays', days, target: days.size, perWeek: days.size }
  }
  return { type: 'daily', days: everyDay, target: 7, perWeek: 7 }
})

/** Weekly habits have no day of their own, so they are scheduled on none. */
export function isScheduledOn(habit: ScheduleFields, date: Date): boolean {
  const schedule = parseSchedule(habit)
  return schedule.type !== 'weekly' && schedule.days.has(date.getDay())
}

export function scheduleLabel(habit: ScheduleFields): string {
  const { type, days, target } = parseSchedule(habit)
  if (type === 'weekly') return `${target}× a week`
  if (type === 'daily') return 'Every day'
  const listed = [...days].sort((a, b) => a - b)
  const key = listed.join()
  if (key === '1,2,3,4,5') return 'Weekdays'
  if (key === '0,6') return 'Weekends'
  return listed.map((day) => weekdayShortNames[day]).join(' · ')
}
