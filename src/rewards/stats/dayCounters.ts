import { dayKey, parseDateValue } from '@/dates/dates.ts'
import type { HabitLog } from '@/habits/habit.ts'

export type MomentumCompletion = {
  readonly id: string
  readonly task_id: string | null
  readonly priority: number | null
  readonly was_focus: number | null
  readonly completed_at: string | null
}
export type MomentumSession = {
  readonly start_at: string | null
  readonly end_at: string | null
  readonly duration_minutes: number | null
  readonly interrupted: number | null
}
export type MomentumHabitLog = Pick<HabitLog, 'habit_id' | 'day' | 'kind' | 'completed_at'>
export type MomentumPractice = {
  readonly kind: string
  readonly seconds: number | null
  readonly created_at: string | null
}
type Created = { readonly created_at: string | null }

/** Rows that count on the day on which they were made. */
export type DayRows = {
  readonly completions: readonly MomentumCompletion[]
  readonly sessions: readonly MomentumSession[]
  readonly habitLogs: readonly MomentumHabitLog[]
  /** The finished steps of goals. */
  readonly steps: readonly { readonly done_at: string | null }[]
  /** Day keys with a diary entry. */
  readonly diaryDays: readonly string[]
  readonly wellness: readonly MomentumPractice[]
  readonly notes: readonly (Created & { readonly has_sketch: number | null })[]
  readonly events: readonly Created[]
}

/** What happened on one local day. */
export type DayCounters = {
  readonly tasks: Set<string>
  high: number
  focusPick: number
  focusMin: number
  longest: number
  full: number
  earlySessions: number
  /** Milliseconds; the first end of a session that was long enough to need a break. */
  firstEnd?: number
  readonly habits: Set<string>
  steps: number
  wellness: number
  notes: number
  events: number
  diary: number
  breakAfter: number
}

export const breakPracticeKinds: ReadonlySet<string> = new Set(['eyes', 'stretch', 'water', 'walk', 'sigh'])

/** Minutes of focus with which the user showed up, and from which a break does good. */
export const showUpMinutes = 5
const countedSession = 10
const fullSession = 25
const earlySessionHour = 10

export const emptyDay = (): DayCounters => ({
  tasks: new Set(),
  high: 0,
  focusPick: 0,
  focusMin: 0,
  longest: 0,
  full: 0,
  earlySessions: 0,
  habits: new Set(),
  steps: 0,
  wellness: 0,
  notes: 0,
  events: 0,
  diary: 0,
  breakAfter: 0,
})

export const taskKeyOf = (completion: Pick<MomentumCompletion, 'id' | 'task_id'>): string =>
  completion.task_id || completion.id

/** A stored number, 0 for anything else. */
export const numberOf = (value: unknown): number => Number(value) || 0

export type CountedDays = ReadonlyMap<string, DayCounters>

const noRows: DayRows = {
  completions: [],
  sessions: [],
  habitLogs: [],
  steps: [],
  diaryDays: [],
  wellness: [],
  notes: [],
  events: [],
}

export function countDays(given: Partial<DayRows>): {
  readonly days: CountedDays
  readonly earlyTasks: number
  readonly focusSessions: number
  readonly fullSessions: number
} {
  const rows = { ...noRows, ...given }
  const days = new Map<string, DayCounters>()
  const dayOf = (key: string): DayCounters => {
    let day = days.get(key)
    if (!day) days.set(key, (day = emptyDay()))
    return day
  }
  /** The counters of the day of a stored time, for the rows that have one. */
  const at = (time: string | null, count: (day: DayCounters, date: Date) => void): void => {
    const date = parseDateValue(time)
    if (date) count(dayOf(dayKey(date)), date)
  }
  let earlyTasks = 0
  let focusSessions = 0
  let fullSessions = 0

  for (const completion of rows.completions) {
    at(completion.completed_at, (day, date) => {
      day.tasks.add(taskKeyOf(completion))
      if (numberOf(completion.priority) >= 2) day.high += 1
      if (numberOf(completion.was_focus) === 1) day.focusPick += 1
      if (date.getHours() >= 4 && date.getHours() < 9) earlyTasks += 1
    })
  }

  for (const { start_at, end_at, duration_minutes, interrupted } of rows.sessions) {
    const minutes = numberOf(duration_minutes)
    at(start_at, (day, start) => {
      day.focusMin += minutes
      day.longest = Math.max(day.longest, minutes)
      if (minutes >= countedSession) {
        focusSessions += 1
        if (start.getHours() < earlySessionHour) day.earlySessions += 1
      }
      if (minutes >= fullSession) {
        day.full += 1
        if (numberOf(interrupted) === 0) fullSessions += 1
      }
      if (minutes >= showUpMinutes) {
        const end = parseDateValue(end_at)?.getTime() ?? start.getTime() + minutes * 60_000
        day.firstEnd = Math.min(day.firstEnd ?? end, end)
      }
    })
  }

  for (const { day, habit_id, kind } of rows.habitLogs) {
    if (day && kind !== 'skip') dayOf(day).habits.add(habit_id)
  }
  for (const { done_at } of rows.steps) at(done_at, (day) => (day.steps += 1))
  // After the sessions: whether a break followed one of them is known only now.
  for (const { kind, created_at } of rows.wellness) {
    at(created_at, (day, date) => {
      day.wellness += 1
      const followsFocus = day.firstEnd !== undefined && date.getTime() >= day.firstEnd
      if (followsFocus && breakPracticeKinds.has(kind)) day.breakAfter += 1
    })
  }
  for (const { created_at } of rows.notes) at(created_at, (day) => (day.notes += 1))
  for (const { created_at } of rows.events) at(created_at, (day) => (day.events += 1))
  for (const key of rows.diaryDays) dayOf(key).diary = 1

  return { days, earlyTasks, focusSessions, fullSessions }
}
