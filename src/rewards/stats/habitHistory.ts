import { dayOfKey } from '@/dates/dates.ts'
import { habitStats, type HabitForStats } from '@/habits/habitStats.ts'
import { scheduleHistory } from '@/habits/scheduleHistory.ts'
import { dayOfTime } from './activeDays.ts'
import type { MomentumHabitLog } from './dayCounters.ts'

export type MomentumHabit = HabitForStats & { readonly id: string }

export const isActiveHabit = ({ status }: Pick<MomentumHabit, 'status'>): boolean =>
  !status || status === 'active'

/** Whether every habit due on a day was checked in, with at least so many due. Weekly habits are due on no day. */
export type AllCheckedIn = (key: string, checkedIn: ReadonlySet<string>, fewestDue: number) => boolean

export function allCheckedInRule(habits: readonly MomentumHabit[], today: string): AllCheckedIn {
  const active = habits.filter(isActiveHabit).map((habit) => ({
    id: habit.id,
    history: scheduleHistory(habit, today),
    since: dayOfTime(habit.created_at) ?? '',
  }))
  return (key, checkedIn, fewestDue) => {
    const weekday = dayOfKey(key)?.getDay()
    if (weekday === undefined) return false
    const due = active.filter(({ history, since }) => since <= key && history.isDue(key, weekday))
    return due.length >= fewestDue && due.every(({ id }) => checkedIn.has(id))
  }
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
