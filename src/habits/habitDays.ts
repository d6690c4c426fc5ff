import { dayKey, dayOfKey, parseDateValue } from '@/dates/dates.ts'
import type { Habit, HabitDayLog, HabitLog, HabitLogKind } from './habit.ts'

export const habitDayKey = (date: Date = new Date()): string => dayKey(date)

export function withLogDay<T extends Pick<HabitLog, 'day' | 'completed_at'>>(log: T): T {
  if (log.day) return log
  const time = parseDateValue(log.completed_at)
  return { ...log, day: time ? dayKey(time) : null }
}

const kindRank: Readonly<Record<HabitLogKind, number>> = { skip: 0, done: 1, more: 2 }

/** One kind for each day that has a log. Of several logs on a day, "more" wins over "done" and "done" over "skip". */
export function habitLogsByDay(habit: {
  readonly logs?: readonly Pick<HabitLog, 'day' | 'completed_at' | 'kind'>[]
}): Map<string, HabitLogKind> {
  const kinds = new Map<string, HabitLogKind>()
  for (const log of habit.logs ?? []) {
    const { day } = withLogDay(log)
    if (!day) continue
    const kind = log.kind || 'done'
    const known = kinds.get(day)
    if (known === undefined || kindRank[kind] > kindRank[known]) kinds.set(day, kind)
  }
  return kinds
}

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
  return kind ? [...others, { day, kind, completed_at: date.toISOString() }] : others
}
