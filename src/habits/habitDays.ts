import { dayKey, dayOfKey, parseDateValue } from '@/dates/dates.ts'
import { onceForEach } from '@/store/onceForEach.ts'
import type { Habit, HabitDayLog, HabitLog, HabitLogKind } from './habit.ts'

export const habitDayKey = (date: Date = new Date()): string => dayKey(date)

/** A log as the rules take it; one that was read with its day needs no time. */
type DatedLog = HabitDayLog & Partial<Pick<HabitLog, 'completed_at'>>

export function withLogDay<T extends Omit<DatedLog, 'kind'>>(log: T): T {
  if (log.day) return log
  const time = parseDateValue(log.completed_at)
  return { ...log, day: time ? dayKey(time) : null }
}

const kindRank: Readonly<Record<HabitLogKind, number>> = { skip: 0, done: 1, more: 2 }

const noLogs: readonly DatedLog[] = []

const kindsByDay = onceForEach((logs: readonly DatedLog[]): ReadonlyMap<string, HabitLogKind> => {
  const kinds = new Map<string, HabitLogKind>()
  for (const log of logs) {
    const { day } = withLogDay(log)
    if (!day) continue
    const kind = log.kind || 'done'
    const known = kinds.get(day)
    if (known === undefined || kindRank[kind] > kindRank[known]) kinds.set(day, kind)
  }
  return kinds
})

/** One kind for each day that has a log. Of several logs on a day, "more" wins over "done" and "done" over "skip". */
export const habitLogsByDay = (habit: {
  readonly logs?: readonly DatedLog[]
}): ReadonlyMap<string, HabitLogKind> => kindsByDay(habit.logs ?? noLogs)

export const isCheckedInKind = (kind: string | null | undefined): boolean =>
  kind === 'done' || kind === 'more'

/** The day a habit began: when it was made, or its earliest log when that lies before. */
export function habitStart(
  habit: Pick<Habit, 'created_at'>,
  kinds: ReadonlyMap<string, HabitLogKind>,
  now: Date,
): Date {
  const created = parseDateValue(habit.created_at) ?? now
  let earliest = dayKey(created)
  for (const day of kinds.keys()) if (day < earliest) earliest = day
  return earliest === dayKey(created) ? created : (dayOfKey(earliest) ?? created)
}

/**
 * Whether a day belongs to the pause that a habit is in. Such a day without a log is a day of rest, as it will be
 * stored when the habit is resumed, and never a miss. Today is not judged yet.
 */
export function pausedDays(habit: Pick<Habit, 'status' | 'paused_at'>, now: Date): (key: string) => boolean {
  const pausedAt = habit.status === 'paused' ? parseDateValue(habit.paused_at) : null
  if (!pausedAt) return () => false
  const first = dayKey(pausedAt)
  const today = dayKey(now)
  return (key) => key >= first && key < today
}

/** The logs once `kind` is the only one of that day; no kind clears it. */
export function logsWith(
  logs: readonly HabitDayLog[],
  date: Date,
  kind: HabitLogKind | null,
): readonly HabitDayLog[] {
  const day = dayKey(date)
  const others = logs.filter((log) => log.day !== day)
  return kind ? [...others, { day, kind }] : others
}
