import { startOfDay } from 'date-fns'
import { dayMs } from '@/dates/milliseconds.ts'
import { dayKey } from '@/dates/dates.ts'
import { timeOfDayOf, timesOfDay, type HabitWithStats } from '@/habits/habit.ts'
import { dueDateOf, isTaskDone, type Task } from '@/tasks/task.ts'
import type { DayPhase } from '@/dates/dayPhase.ts'

/** A task without a due date counts like one that is due so far ahead. */
const farthestDays = 30

/** Open tasks outside today's focus: what is due first, with a head start for what matters more. */
export function suggestTasksForToday(
  tasks: readonly Task[],
  now: Date = new Date(),
  limit = 5,
): readonly Task[] {
  const today = dayKey(now)
  const midnight = startOfDay(now).getTime()
  const score = (task: Task): number => {
    const due = dueDateOf(task)
    const days = due ? Math.floor((due.getTime() - midnight) / dayMs) : farthestDays
    return Math.min(farthestDays, Math.max(0, days)) * 10 - (Number(task.priority) || 0) * 15
  }
  return tasks
    .filter((task) => !isTaskDone(task) && task.focus_date !== today)
    .map((task) => ({ task, score: score(task) }))
    .sort((a, b) => a.score - b.score)
    .slice(0, limit)
    .map(({ task }) => task)
}

const timesOfPhase: Readonly<Record<DayPhase, readonly string[]>> = {
  morning: ['morning', 'anytime'],
  day: ['morning', 'afternoon', 'anytime'],
  evening: ['morning', 'afternoon', 'evening', 'anytime'],
}

/** What has not had its time yet waits; what is late stays. */
export const habitsForPhase = <H extends Pick<HabitWithStats, 'time_of_day'>>(
  habits: readonly H[],
  phase: DayPhase,
): readonly H[] => habits.filter((habit) => timesOfPhase[phase].includes(timeOfDayOf(habit).id))

/** In the order of the day. A weekly habit is due until its week is full. */
export function habitsDueToday(habits: readonly HabitWithStats[] = []): readonly HabitWithStats[] {
  const isDue = ({ schedule_type, completedToday, stats }: HabitWithStats) =>
    stats.dueToday || (schedule_type === 'weekly' && (completedToday || stats.week.done < stats.week.target))
  const place = (habit: HabitWithStats) => timesOfDay.indexOf(timeOfDayOf(habit))
  return habits
    .filter((habit) => habit.status === 'active' && isDue(habit))
    .toSorted((a, b) => place(a) - place(b))
}
