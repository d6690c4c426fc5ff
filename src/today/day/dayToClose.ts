import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { livedDay } from '@/dates/livedDay.ts'
import type { HabitWithStats } from '@/habits/habit.ts'
import { completionsToday, type Task, type TaskCompletion } from '@/tasks/task.ts'
import { todayFocusCounts } from '@/tasks/taskStats.ts'
import type { FocusDay } from '@/timer/timerTypes.ts'

export type DayToClose = {
  readonly day: string
  /** Its focus tasks that are still open. */
  readonly open: readonly Task[]
  /** Done on it, and in the night after. */
  readonly done: readonly TaskCompletion[]
}

/** What there is of the day that is ending. After midnight its lists are no longer today's. */
export function dayToClose(
  {
    tasks,
    completions,
  }: { readonly tasks: readonly Task[]; readonly completions: readonly TaskCompletion[] },
  now: Date = new Date(),
): DayToClose {
  const day = livedDay(now)
  const midnight = dayOfKey(day)!
  const night = day === dayKey(now) ? [] : completionsToday(completions, now)
  return {
    day,
    open: todayFocusCounts({ tasks, completions: [], now: midnight }).open,
    done: [...night, ...completionsToday(completions, midnight)],
  }
}

/** The habits that were kept since that day began. */
export const habitsKeptSince = (day: string, habits: readonly HabitWithStats[]): readonly HabitWithStats[] =>
  habits.filter(({ logs }) => logs.some((log) => log.kind !== 'skip' && log.day !== null && log.day >= day))

export const focusMinutesSince = (day: string, history: readonly FocusDay[]): number =>
  history.reduce((sum, { date, minutes }) => (date >= day ? sum + minutes : sum), 0)
