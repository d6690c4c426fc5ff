import { dayKey } from '@/dates/dates.ts'
import { isRecord, parseJson } from '@/platform/pageStorage.ts'
import { onceForEach } from '@/store/onceForEach.ts'
import type { HabitSchedule } from './habit.ts'
import { parseSchedule, scheduleColumns, type ScheduleFields } from './habitSchedule.ts'

/** What a habit had asked for until the day on which its schedule was changed. */
type PastSchedule = ScheduleFields & { readonly date: string }

export type HabitWithPast = ScheduleFields & {
  /** The schedules before the present one, as a JSON list; nothing for a habit that never had another. */
  readonly past_schedules?: string | null
}

const isPast = (entry: unknown): entry is PastSchedule => isRecord(entry) && typeof entry.date === 'string'

const pastOf = onceForEach(({ past_schedules }: HabitWithPast): readonly PastSchedule[] => {
  const stored = past_schedules ? parseJson(past_schedules) : null
  // Two PCs may have added theirs in any order.
  return Array.isArray(stored) ? stored.filter(isPast).sort((a, b) => (a.date < b.date ? -1 : 1)) : []
})

/** The past schedules after a change of the habit. Of several in one day the first one had been lived by. */
export function pastAfter(habit: HabitWithPast, patch: ScheduleFields): string | null {
  const { schedule_type, schedule_days, weekly_target } = habit
  const before = { schedule_type, schedule_days, weekly_target }
  const date = dayKey()
  const isNew = scheduleColumns.some(
    (column) => patch[column] !== undefined && patch[column] !== before[column],
  )
  const past = pastOf(habit)
  if (!isNew || past.some((entry) => entry.date === date)) return habit.past_schedules ?? null
  return JSON.stringify([...past, { date, ...before }])
}

/** "due" wants a check-in, "free" takes one and misses nothing without it, "off" is no day of the habit. */
export type Asked = 'due' | 'free' | 'off'

const askedBy = ({ type, days }: HabitSchedule, weekday: number): Asked =>
  type === 'weekly' ? 'free' : days.has(weekday) ? 'due' : 'off'

/**
 * What was asked of a habit and when: a change of its schedule judges no day that lies before it. On the day of the
 * change, and in its week for habits that count by the week, what either schedule asks for is enough.
 */
export function scheduleHistory(habit: HabitWithPast, today: string) {
  // A change made while the clock was ahead says nothing until then.
  const past = pastOf(habit).filter(({ date }) => date <= today)
  const schedules = [...past, habit].map(parseSchedule)
  const endedBy = (key: string): number => past.filter(({ date }) => date <= key).length
  return {
    on: (key: string): HabitSchedule => schedules[endedBy(key)]!,
    isDue: (key: string, weekday: number): boolean => askedBy(schedules[endedBy(key)]!, weekday) === 'due',

    asked(key: string, weekday: number): Asked {
      const index = endedBy(key)
      const asked = askedBy(schedules[index]!, weekday)
      const isFirstDay = past[index - 1]?.date === key
      return isFirstDay && askedBy(schedules[index - 1]!, weekday) !== asked ? 'free' : asked
    },

    /** How many check-ins a week was to have. */
    targetOf(monday: string, sunday: string): number {
      const first = past.filter(({ date }) => date < monday).length
      return Math.min(...schedules.slice(first, endedBy(sunday) + 1).map(({ perWeek }) => perWeek))
    },
  }
}

export type ScheduleHistory = ReturnType<typeof scheduleHistory>
