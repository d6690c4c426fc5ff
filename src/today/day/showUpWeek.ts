import { addDays, format, startOfWeek } from 'date-fns'
import { dayKey, parseDateValue } from '@/dates/dates.ts'
import type { FocusDay } from '@/timer/timerTypes.ts'
import type { HabitWithStats } from '@/habits/habit.ts'
import type { TaskCompletion } from '@/tasks/task.ts'

export type ShowUpDay = {
  readonly key: string
  /** One letter. */
  readonly label: string
  readonly long: string
  readonly showed: boolean
  readonly isToday: boolean
  readonly future: boolean
}
export type ShowUpWeek = {
  readonly days: readonly ShowUpDay[]
  readonly count: number
  /** Days of the week so far, with today. */
  readonly elapsed: number
}

const keyOf = (time: string | null): string => {
  const date = parseDateValue(time)
  return date ? dayKey(date) : ''
}

/** The days of this week on which the user did anything: focused, finished a task or checked in a habit. */
export function buildShowUpWeek({
  now,
  focusHistory = [],
  completions = [],
  habits = [],
  weekStartsOn = 1,
}: {
  readonly now: Date
  readonly focusHistory?: readonly FocusDay[]
  readonly completions?: readonly Pick<TaskCompletion, 'completed_at'>[]
  readonly habits?: readonly Pick<HabitWithStats, 'logs'>[]
  readonly weekStartsOn?: 0 | 1
}): ShowUpWeek {
  const first = startOfWeek(now, { weekStartsOn })
  const today = dayKey(now)
  const firstKey = dayKey(first)
  const showed = new Set<string>()
  for (const { date, minutes } of focusHistory) if (minutes > 0) showed.add(date.slice(0, 10))
  for (const { completed_at } of completions) showed.add(keyOf(completed_at))
  for (const { logs } of habits)
    for (const { day, kind } of logs) {
      // Years of logs are passed over here.
      if (day && day >= firstKey && kind !== 'skip') showed.add(day)
    }

  const days = Array.from({ length: 7 }, (_, index): ShowUpDay => {
    const day = addDays(first, index)
    const key = dayKey(day)
    return {
      key,
      label: format(day, 'EEEEE'),
      long: format(day, 'EEEE'),
      // After a flight to the west the day before may lie ahead again.
      showed: key <= today && showed.has(key),
      isToday: key === today,
      future: key > today,
    }
  })
  return {
    days,
    count: days.filter((day) => day.showed).length,
    elapsed: days.filter((day) => !day.future).length,
  }
}
