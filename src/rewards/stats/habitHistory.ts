import { dayOfKey } from '@/dates/dates.ts'
import { habitStats, type HabitForStats } from '@/habits/habitStats.ts'
import { scheduleHistory } from '@/habits/scheduleHistory.ts'
import { dayOfTime } from './activeDays.ts'
import type { MomentumHabitLog } from './dayCounters.ts'

export type MomentumHabit = HabitForStats & { readonly id: string }

export const isActiveHabit = ({ status }: Pick<MomentumHabit, 'status'>): boolean =>
  !status || status === 'active'

/** The ids of the habits that a day asks for. Weekly ones are due on no day. */
export type DueHabits = (key: string) => readonly string[]

export function dueHabits(habits: readonly MomentumHabit[], today: string): DueHabits {
  const active = habits.filter(isActiveHabit).map((habit) => ({
    id: habit.id,
    history: scheduleHistory(habit, today),
    since: dayOfTime(habit.created_at) ?? '',
  }))
  return (key) => {
    const weekday = dayOfKey(key)?.getDay()
    if (weekday === undefined) return []
    return active
      .filter(({ history, since }) => since <= key && history.isDue(key, weekday))
      .map(({ id }) => id)
  }
}

/** Whether every habit due on a day was checked in, with at least so many due. */
export type AllCheckedIn = (key: string, checkedIn: ReadonlySet<string>, fewestDue: number) => boolean

export const allCheckedInRule =
  (dueOn: DueHabits): AllCheckedIn =>
  (key, checkedIn, fewestDue) => {
    const due = dueOn(key)
    return due.length >= fewestDue && due.every((id) => checkedIn.has(id))
  }

export function bestHabitStreak(
  habits: readonly MomentumHabit[],
  logs: readonly MomentumHabitLog[],
  now: Date,
): number {
  const logsOf = new Map(habits.map(({ id }) => [id, [] as MomentumHabitLog[]]))
  for (const log of logs) logsOf.get(log.habit_id)?.push(log)
  return Math.max(0, ...habits.map((habit) => habitStats({ ...habit, logs: logsOf.get(habit.id) }, now).best))
}
