import { dayKey, parseDateValue, startOfMondayWeek } from '@/dates/dates.ts'
import { differenceInCalendarDays, startOfDay, subDays } from 'date-fns'
import {
  daysToAutomatic,
  type Habit,
  type HabitLogKind,
  type HabitSchedule,
  type HabitStats,
} from './habit.ts'
import { habitLogsByDay, habitStart, isCheckedInKind, pausedDays } from './habitDays.ts'
import { parseSchedule } from './habitSchedule.ts'

/** What the rules read of a habit. */
export type HabitForStats = Partial<Omit<Habit, 'status'>> & { readonly status?: string | null }

const longestScanDays = 800
const missedLookBackDays = 60
const rateDays = 30
const fewestDueDays = 3
const moreWeight = 1.5
const offScheduleWeight = 0.5
const missWeight = 2

type Frame = {
  readonly now: Date
  readonly start: Date
  readonly kinds: ReadonlyMap<string, HabitLogKind>
  readonly schedule: HabitSchedule
  readonly pausedAt: Date | null
  readonly isPaused: (key: string) => boolean
}

type Tally = { streak: number; best: number; missesInARow: number; strength: number; totalDone: number }

function gain(tally: Tally, amount: number): void {
  tally.strength = Math.min(1, tally.strength + amount)
}

function miss(tally: Tally, loss: number): void {
  tally.missesInARow += 1
  tally.strength = Math.max(0, tally.strength - loss)
  if (tally.missesInARow >= 2) tally.streak = 0
}

function hit(tally: Tally): void {
  tally.streak += 1
  tally.missesInARow = 0
  tally.best = Math.max(tally.best, tally.streak)
}

const weightOf = (kind: HabitLogKind): number => (kind === 'more' ? moreWeight : 1)

type CalendarDay = { readonly key: string; readonly weekday: number }
let known: { readonly today: string; readonly days: CalendarDay[] } = { today: '', days: [] }

/** The days before `now`, and at most six after it. Every habit asks for years of them, the same until midnight. */
function daysBefore(now: Date): (back: number) => CalendarDay {
  const today = dayKey(now)
  if (known.today !== today) known = { today, days: [] }
  const { days } = known
  return (back) => {
    const before = days[back + 6]
    if (before) return before
    const day = subDays(now, back)
    return (days[back + 6] = { key: dayKey(day), weekday: day.getDay() })
  }
}

function scanDays(frame: Frame, tally: Tally, unit: number): void {
  const { now, kinds, schedule, pausedAt, isPaused } = frame
  const span = Math.min(longestScanDays, Math.max(0, differenceInCalendarDays(now, frame.start)))
  const dayBefore = daysBefore(now)
  for (let back = span; back >= 0; back -= 1) {
    const { key, weekday } = dayBefore(back)
    const kind = kinds.get(key)
    const checkedIn = kind !== undefined && kind !== 'skip'
    if (checkedIn) tally.totalDone += 1
    if (pausedAt && subDays(now, back) >= pausedAt) continue
    if (!schedule.days.has(weekday)) {
      if (checkedIn) gain(tally, offScheduleWeight * unit)
    } else if (checkedIn) {
      hit(tally)
      gain(tally, weightOf(kind) * unit)
    } else if (kind === undefined && back > 0 && !isPaused(key)) {
      miss(tally, missWeight * unit)
    }
  }
}

function scanWeeks(frame: Frame, tally: Tally, unit: number): void {
  const { now, kinds, schedule, pausedAt, isPaused } = frame
  const today = startOfDay(now)
  const dayBefore = daysBefore(now)
  /** From each Monday to today. */
  for (let back = differenceInCalendarDays(now, startOfMondayWeek(frame.start)); back >= 0; back -= 7) {
    let count = 0
    let rests = 0
    for (let day = 0; day < 7; day += 1) {
      const { key } = dayBefore(back - day)
      const kind = kinds.get(key)
      if (kind === 'skip' || (kind === undefined && isPaused(key))) rests += 1
      else if (kind !== undefined) {
        count += 1
        gain(tally, weightOf(kind) * unit)
      }
    }
    tally.totalDone += count
    if (pausedAt && subDays(today, back - 6) >= pausedAt) continue
    const need = Math.max(0, schedule.target - rests)
    if (count >= need) hit(tally)
    else if (back >= 7) miss(tally, missWeight * unit * (need - count))
  }
}

/** The scheduled days before today that were no days of rest, newest first: whether each was checked in. */
function* dueDaysBack(frame: Frame, limit: number): Generator<boolean> {
  const firstDay = dayKey(frame.start)
  const dayBefore = daysBefore(frame.now)
  for (let back = 1; back <= limit; back += 1) {
    const { key, weekday } = dayBefore(back)
    if (key < firstDay) return
    const kind = frame.kinds.get(key)
    if (!frame.schedule.days.has(weekday) || kind === 'skip') continue
    if (kind === undefined && frame.isPaused(key)) continue
    yield isCheckedInKind(kind)
  }
}

function lastMisses(frame: Frame): { readonly last: boolean; readonly both: boolean } {
  const found: boolean[] = []
  for (const checkedIn of dueDaysBack(frame, missedLookBackDays)) {
    found.push(checkedIn)
    if (found.length === 2) break
  }
  const last = found[0] === false
  return { last, both: last && found[1] === false }
}

function recentRate(frame: Frame): number | null {
  const due = [...dueDaysBack(frame, rateDays)]
  return due.length < fewestDueDays ? null : due.filter(Boolean).length / due.length
}

function doneThisWeek({ now, kinds }: Frame): number {
  const dayBefore = daysBefore(now)
  const sinceMonday = (now.getDay() + 6) % 7
  return [0, 1, 2, 3, 4, 5, 6].filter((day) => isCheckedInKind(kinds.get(dayBefore(sinceMonday - day).key)))
    .length
}

/** The numbers of one habit. They are computed from its logs each time and never stored. */
export function habitStats(habit: HabitForStats, now: Date = new Date()): HabitStats {
  const kinds = habitLogsByDay(habit)
  const schedule = parseSchedule(habit)
  const state = { status: habit.status as Habit['status'], paused_at: habit.paused_at ?? null }
  const frame: Frame = {
    now,
    start: habitStart({ created_at: habit.created_at ?? null }, kinds, now),
    kinds,
    schedule,
    pausedAt: state.status === 'paused' ? parseDateValue(state.paused_at) : null,
    isPaused: pausedDays(state, now),
  }
  const weekly = schedule.type === 'weekly'
  const unit = 7 / (daysToAutomatic * schedule.perWeek)
  const tally: Tally = { streak: 0, best: 0, missesInARow: 0, strength: 0, totalDone: 0 }
  if (weekly) scanWeeks(frame, tally, unit)
  else scanDays(frame, tally, unit)

  const best = Math.max(tally.best, Number(habit.max_streak) || 0)
  const todayKind = kinds.get(dayKey(now)) ?? null
  const misses = weekly ? { last: false, both: false } : lastMisses(frame)
  const done = doneThisWeek(frame)
  const inUse = habit.status !== 'paused' && habit.status !== 'archived'
  const dueNow = weekly ? done < schedule.target || todayKind !== null : schedule.days.has(now.getDay())
  return {
    streak: tally.streak,
    best,
    unit: weekly ? 'week' : 'day',
    strength: tally.strength,
    totalDone: tally.totalDone,
    todayKind,
    missedLast: misses.last && !misses.both,
    broken: misses.both && best > 0,
    dueToday: inUse && dueNow,
    week: { done, target: schedule.target },
    rate30: weekly ? null : recentRate(frame),
  }
}
