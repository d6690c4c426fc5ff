import { dayKey, parseDateValue, startOfMondayWeek } from '@/dates/dates.ts'
import { addDays, startOfDay, subDays, subWeeks } from 'date-fns'
import {
  type HabitDayState,
  type HabitLog,
  type HabitStats,
  type HeatmapCell,
  weekdayPluralNames,
} from './habit.ts'
import { habitLogsByDay, habitStart, isCheckedInKind, pauseOf } from './habitDays.ts'
import { parseSchedule } from './habitSchedule.ts'
import type { HabitForStats } from './habitStats.ts'
import { scheduleHistory } from './scheduleHistory.ts'

const weekdayWindowDays = 56
const fewestSamples = 3
const weakRate = 0.7
const fewestCheckIns = 5
const reviewRate = 0.5

export function weakestWeekday(
  habit: HabitForStats,
  now: Date = new Date(),
): { readonly label: string; readonly rate: number } | null {
  const schedule = parseSchedule(habit)
  if (schedule.type === 'weekly') return null
  const created = parseDateValue(habit.created_at) ?? now
  const kinds = habitLogsByDay(habit)
  const pause = pauseOf(habit, now)
  const history = scheduleHistory(habit, dayKey(now))
  const samples = weekdayPluralNames.map((label) => ({ label, days: 0, hits: 0 }))
  for (let back = 1; back <= weekdayWindowDays; back += 1) {
    const moment = subDays(now, back)
    if (moment < created) break
    const key = dayKey(moment)
    const kind = kinds.get(key)
    const weekday = moment.getDay()
    if (!schedule.days.has(weekday) || history.asked(key, weekday) !== 'due' || kind === 'skip') continue
    if (kind === undefined && pause.rests(key)) continue
    const sample = samples[weekday]!
    sample.days += 1
    if (isCheckedInKind(kind)) sample.hits += 1
  }
  let weakest: { label: string; rate: number } | null = null
  for (const { label, days, hits } of samples) {
    const rate = hits / days
    if (days >= fewestSamples && rate < (weakest?.rate ?? weakRate)) weakest = { label, rate }
  }
  return weakest
}

/** The part of the day in which most check-ins were made, once there are enough of them. */
export function usualTimeOfDay(
  checkIns: readonly Pick<HabitLog, 'completed_at'>[],
): 'morning' | 'afternoon' | 'evening' | null {
  const counts = { morning: 0, afternoon: 0, evening: 0 }
  for (const { completed_at } of checkIns) {
    const hour = parseDateValue(completed_at)?.getHours()
    if (hour === undefined) continue
    counts[hour < 12 ? 'morning' : hour < 17 ? 'afternoon' : 'evening'] += 1
  }
  const { morning, afternoon, evening } = counts
  if (morning + afternoon + evening < fewestCheckIns) return null
  if (morning >= afternoon && morning >= evening) return 'morning'
  return afternoon >= evening ? 'afternoon' : 'evening'
}

/** A check-in that was filled in later stands on noon of its day; only one made at its time has seconds. */
export const isFilledIn = ({ completed_at }: Pick<HabitLog, 'completed_at'>): boolean =>
  (parseDateValue(completed_at)?.getTime() ?? 0) % 60_000 === 0

/** Rows of seven days, Monday first, the oldest week first. */
export function habitHeatmap(
  habit: HabitForStats,
  weeks: number = 26,
  now: Date = new Date(),
): readonly (readonly HeatmapCell[])[] {
  const kinds = habitLogsByDay(habit)
  const firstDay = dayKey(habitStart({ created_at: habit.created_at ?? null }, kinds, now))
  const today = dayKey(now)
  const history = scheduleHistory(habit, today)
  const pause = pauseOf(habit, now)
  const stateOf = (key: string, date: Date): HabitDayState => {
    if (key > today) return 'future'
    if (key < firstDay) return 'before'
    const kind = kinds.get(key)
    if (kind) return kind
    if (key === today || pause.rests(key)) return 'off'
    return history.asked(key, date.getDay()) === 'due' ? 'miss' : 'off'
  }
  const firstMonday = subWeeks(startOfMondayWeek(now), weeks - 1)
  return Array.from({ length: weeks }, (_row, week) =>
    Array.from({ length: 7 }, (_cell, day) => {
      const date = startOfDay(addDays(firstMonday, week * 7 + day))
      const key = dayKey(date)
      return { key, state: stateOf(key, date), date }
    }),
  )
}

export function habitsNeedingReview<T extends { readonly stats: Pick<HabitStats, 'rate30'> }>(
  habits: readonly T[],
): readonly T[] {
  return habits.filter(({ stats }) => stats.rate30 !== null && stats.rate30 < reviewRate)
}
