import { dayOfKey } from '@/dates/dates.ts'
import { parseSchedule } from '@/habits/habitSchedule.ts'
import { habitStats, type HabitForStats } from '@/habits/habitStats.ts'
import { dayOfTime } from './activeDays.ts'
import type { MomentumHabitLog } from './dayCounters.ts'

export type MomentumHabit = HabitForStats & { readonly id: string }

export const isActiveHabit = ({ status }: Pick<MomentumHabit, 'status'>): boolean =>
  !status || status === 'active'

/** Whether every habit due on a day was checked in, with at least so many due. Weekly habits are due on no day. */
export type AllCheckedIn = (key: string, checkedIn: ReadonlySet<string>, fewestDue: number) => boolean

export function allCheckedInRule(habits: readonly MomentumHabit[]): AllCheckedIn {
  const active = habits.filter(isActiveHabit).flatMap((habit) => {
    const { type, days } = parseSchedule(habit)
    return type === 'weekly' ? [] : [{ id: habit.id, days, since: dayOfTime(habit.created_at) ?? '' }]
  })
  return (key, checkedIn, fewestDue) => {
    const weekday = dayOfKey(key)?.getDay()
    const due = active.filter(({ days, since }) => weekday !== undefined && days.has(weekday) && since <= key)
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
