import { dayKey, parseDateValue, startOfMondayWeek } from '@/dates/dates.ts'
import { differenceInCalendarDays, subDays } from 'date-fns'
import {
  daysToAutomatic,
  type Habit,
  type HabitLogKind,
  type HabitSchedule,
  type HabitStats,
} from './habit.ts'
import { habitLogsByDay, habitStart, isCheckedInKind, pauseOf, type Pause } from './habitDays.ts'
import { parseSchedule } from './habitSchedule.ts'
import { type Asked, scheduleHistory, type ScheduleHistory } from './scheduleHistory.ts'

/** What the rules read of a habit. */
export type HabitForStats = Partial<Omit<Habit, 'status'>> & { readonly status?: string | null }

const longestScanDays = 800
const missedLookBackDays = 60
const rateDays = 30
const fewestDueDays = 3
const moreWeight = 1.5
const offScheduleWeight = 0.5
const missWeight = 2
/** Seven sevenths of a week are a little less than one. */
const roundingError = 1e-6

type Frame = {
  readonly now: Date
  readonly start: Date
  /** The day on which the habit was made, perhaps late in the evening. */
  readonly madeOn: string
  readonly kinds: ReadonlyMap<string, HabitLogKind>
  readonly history: ScheduleHistory
  readonly pause: Pause
}

/** A streak is kept in both of its units: it goes on when a habit changes from days to weeks. */
type Streak = { readonly days: number; readonly weeks: number }
const noStreak: Streak = { days: 0, weeks: 0 }
type Tally = { streak: Streak; best: Streak; missesInARow: number; strength: number; totalDone: number }

function gain(tally: Tally, amount: number): void {
  tally.strength = Math.min(1, tally.strength + amount)
}

function miss(tally: Tally, loss: number): void {
  tally.missesInARow += 1
  tally.strength = Math.max(0, tally.strength - loss)
  if (tally.missesInARow >= 2) tally.streak = noStreak
}

function hit(tally: Tally, { days, weeks }: Streak): void {
  tally.streak = { days: tally.streak.days + days, weeks: tally.streak.weeks + weeks }
  tally.missesInARow = 0
  tally.best = {
    days: Math.max(tally.best.days, tally.streak.days),
    weeks: Math.max(tally.best.weeks, tally.streak.weeks),
  }
}

const weightOf = (kind: HabitLogKind): number => (kind === 'more' ? moreWeight : 1)
/** What one check-in adds to the strength. */
const unitOf = ({ perWeek }: HabitSchedule): number => 7 / (daysToAutomatic * perWeek)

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

function judgeDay({ kinds, history, pause }: Frame, tally: Tally, day: CalendarDay, isToday: boolean) {
  const { key, weekday } = day
  const kind = kinds.get(key)
  const checkedIn = kind !== undefined && kind !== 'skip'
  if (checkedIn) tally.totalDone += 1
  if (pause.isAfter(key)) return
  const schedule = history.on(key)
  const asked = history.asked(key, weekday)
  if (checkedIn && asked === 'off') gain(tally, offScheduleWeight * unitOf(schedule))
  else if (checkedIn) {
    hit(tally, { days: 1, weeks: 1 / schedule.perWeek })
    gain(tally, weightOf(kind) * unitOf(schedule))
  } else if (asked === 'due' && kind === undefined && !isToday && !pause.rests(key)) {
    miss(tally, missWeight * unitOf(schedule))
  }
}

function judgeWeek(
  { kinds, history, pause }: Frame,
  tally: Tally,
  week: readonly CalendarDay[],
  isPast: boolean,
) {
  const [monday, sunday] = [week[0]!.key, week[6]!.key]
  const unit = unitOf(history.on(sunday))
  let count = 0
  let rests = 0
  for (const { key } of week) {
    const kind = kinds.get(key)
    if (kind === 'skip' || (kind === undefined && pause.rests(key))) rests += 1
    else if (kind !== undefined) {
      count += 1
      gain(tally, weightOf(kind) * unit)
    }
  }
  tally.totalDone += count
  if (pause.isAfter(sunday)) return
  const need = Math.max(0, history.targetOf(monday, sunday) - rests)
  if (count >= need) hit(tally, { days: count, weeks: 1 })
  else if (isPast) miss(tally, missWeight * unit * (need - count))
}

/** From the oldest week to this one, each by the schedule that it ended with. */
function judge(frame: Frame): Tally {
  const { now, history } = frame
  const tally: Tally = { streak: noStreak, best: noStreak, missesInARow: 0, strength: 0, totalDone: 0 }
  const dayBefore = daysBefore(now)
  const span = Math.min(longestScanDays, Math.max(0, differenceInCalendarDays(now, frame.start)))
  for (let back = differenceInCalendarDays(now, startOfMondayWeek(frame.start)); back >= 0; back -= 7) {
    const week = [0, 1, 2, 3, 4, 5, 6].map((day) => dayBefore(back - day))
    if (history.on(week[6]!.key).type === 'weekly') judgeWeek(frame, tally, week, back >= 7)
    else
      week.forEach((day, index) => {
        const ago = back - index
        if (ago >= 0 && ago <= span) judgeDay(frame, tally, day, ago === 0)
      })
  }
  return tally
}

/** The days before today that wanted a check-in or got one, and were no days of rest, newest first. */
function* daysBack(
  frame: Frame,
  limit: number,
): Generator<{ readonly key: string; readonly asked: Asked; readonly isIn: boolean }> {
  const firstDay = dayKey(frame.start)
  const dayBefore = daysBefore(frame.now)
  for (let back = 1; back <= limit; back += 1) {
    const { key, weekday } = dayBefore(back)
    if (key < firstDay) return
    const kind = frame.kinds.get(key)
    const asked = frame.history.asked(key, weekday)
    const isMiss = kind === undefined && asked === 'due' && !frame.pause.rests(key)
    if (isMiss || (isCheckedInKind(kind) && asked !== 'off')) yield { key, asked, isIn: !isMiss }
  }
}

function lastMisses(frame: Frame): { readonly last: boolean; readonly both: boolean } {
  const [last, before] = daysBack(frame, missedLookBackDays)
  if (!last || last.isIn) return { last: false, both: false }
  // Nobody is told the morning after that they have missed what they had only just thought of.
  return { last: last.key !== frame.madeOn, both: before?.isIn === false }
}

function recentRate(frame: Frame): number | null {
  const due = [...daysBack(frame, rateDays)].filter(({ asked }) => asked === 'due')
  return due.length < fewestDueDays ? null : due.filter(({ isIn }) => isIn).length / due.length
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
  const created_at = habit.created_at ?? null
  const start = habitStart({ created_at }, kinds, now)
  const frame: Frame = {
    now,
    start,
    madeOn: dayKey(parseDateValue(created_at) ?? start),
    kinds,
    history: scheduleHistory(habit, dayKey(now)),
    pause: pauseOf(habit, now),
  }
  const weekly = schedule.type === 'weekly'
  const tally = judge(frame)
  const inUnit = ({ days, weeks }: Streak) => (weekly ? Math.floor(weeks + roundingError) : days)

  const best = Math.max(inUnit(tally.best), Number(habit.max_streak) || 0)
  const todayKind = kinds.get(dayKey(now)) ?? null
  const misses = weekly ? { last: false, both: false } : lastMisses(frame)
  const done = doneThisWeek(frame)
  const inUse = habit.status !== 'paused' && habit.status !== 'archived'
  const dueNow = weekly ? done < schedule.target || todayKind !== null : schedule.days.has(now.getDay())
  return {
    streak: inUnit(tally.streak),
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
