import { dayKey, dayOfKey, parseDateValue } from '@/dates/dates.ts'
import { onceForEach } from '@/store/onceForEach.ts'
import { addDays, differenceInCalendarDays } from 'date-fns'
import type { Habit, HabitDayLog, HabitLog, HabitLogKind } from './habit.ts'

const longestRestDays = 400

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

type AtRest = Partial<Pick<Habit, 'paused_at' | 'updated_at'>> & { readonly status?: string | null }

/** Since when a paused or archived habit asks for nothing. Of one archived by an older version its last change tells. */
export function restsSince({ status, paused_at, updated_at }: AtRest): Date | null {
  if (status === 'paused') return parseDateValue(paused_at)
  return status === 'archived' ? parseDateValue(paused_at ?? updated_at) : null
}

/** The days from then on, up to yesterday, that have no log. They become days of rest once the habit goes on. */
export function daysToRest(
  since: Date | null,
  isLogged: (key: string) => boolean,
  now: Date = new Date(),
): readonly Date[] {
  const days = since ? Math.min(longestRestDays, differenceInCalendarDays(now, since)) : 0
  return Array.from({ length: Math.max(0, days) }, (_, index) => addDays(since!, index)).filter(
    (date) => !isLogged(dayKey(date)),
  )
}

/** How the days of a habit that rests are judged. */
export type Pause = {
  /** Without a log it is a day of rest already, and never a miss. Today is not judged yet. */
  readonly rests: (key: string) => boolean
  /** It began after the habit had stopped: whatever was done on it changes no streak. */
  readonly isAfter: (key: string) => boolean
}

export function pauseOf(habit: AtRest, now: Date): Pause {
  const since = restsSince(habit)
  if (!since) return { rests: () => false, isAfter: () => false }
  const [first, today] = [dayKey(since), dayKey(now)]
  const last = dayKey(new Date(since.getTime() - 1))
  return { rests: (key) => key >= first && key < today, isAfter: (key) => key > last }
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
