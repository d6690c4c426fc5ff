import { dayOfKey, parseDateValue } from '@/dates/dates.ts'
import { onceForEach } from '@/store/onceForEach.ts'
import type { TaskBehind } from '../rules/rewardRules.ts'

export type Completion = {
  readonly id: string
  readonly task_id: string | null
  readonly title: string | null
  readonly priority: number | null
  readonly was_focus: number | null
  readonly completed_at: string
}
export type ActivityTask = TaskBehind & {
  readonly id: string
  readonly title: string | null
  readonly priority: number | null
  readonly status: string | null
  readonly created_at: string | null
  readonly planned_start: string | null
  readonly focus_date: string | null
}
export type Session = {
  readonly id: string
  readonly start_at: string | null
  readonly end_at: string | null
  readonly duration_minutes: number | null
  readonly interrupted: number | null
}
export type HabitCheckIn = {
  readonly habit_id: string
  readonly completed_at: string | null
  readonly kind: 'done' | 'more' | 'skip'
  readonly day: string
}

/** The work that the rewards look at: everything the user has finished, each list from the oldest on. */
export type Activity = {
  readonly completions: readonly Completion[]
  readonly tasks: readonly ActivityTask[]
  readonly sessions: readonly Session[]
  readonly habitLogs: readonly HabitCheckIn[]
}

/** One piece of work with the time that decides its day, and the `source_id` under which it is paid. */
export type ActivityItem = { readonly at: Date; readonly key: string } & (
  | { readonly kind: 'task'; readonly row: Completion }
  | { readonly kind: 'focus'; readonly row: Session }
  | { readonly kind: 'habit'; readonly row: HabitCheckIn }
)

export const completionKey = ({ id, task_id }: Pick<Completion, 'id' | 'task_id'>): string => task_id || id
export const checkInKey = ({ habit_id, day }: Pick<HabitCheckIn, 'habit_id' | 'day'>): string =>
  `${habit_id}@${day}`
export const isCheckIn = ({ kind }: Pick<HabitCheckIn, 'kind'>): boolean => kind !== 'skip'

function noonOf(day: string): Date | null {
  const noon = dayOfKey(day)
  noon?.setHours(12)
  return noon
}

/** The `source_id`s of the tasks and check-ins that stand as done. Focus cannot be undone. */
export const finishedTaskKeys = onceForEach(
  (rows: readonly Completion[]): ReadonlySet<string> => new Set(rows.map(completionKey)),
)
export const checkInKeys = onceForEach(
  (rows: readonly HabitCheckIn[]): ReadonlySet<string> => new Set(rows.filter(isCheckIn).map(checkInKey)),
)

/** What was done since a moment and has not been paid, in the order in which it was done. */
export function unpaidSince(
  { completions, sessions, habitLogs }: Activity,
  since: Date,
  isPaid: (kind: ActivityItem['kind'], key: string) => boolean,
): readonly ActivityItem[] {
  const items: ActivityItem[] = []
  const start = since.toISOString()
  /** Stamps compare as text; that alone settles it for years of older rows. */
  const isOlder = (time: string | null) => time?.length === start.length && time < start
  const counts = (at: Date | null): at is Date => at !== null && at >= since
  for (const row of completions) {
    const key = completionKey(row)
    if (isOlder(row.completed_at) || isPaid('task', key)) continue
    const at = parseDateValue(row.completed_at)
    if (counts(at)) items.push({ kind: 'task', at, key, row })
  }
  for (const row of sessions) {
    const time = row.end_at || row.start_at
    if (!row.start_at || isOlder(time) || isPaid('focus', row.id)) continue
    const at = parseDateValue(time)
    if (counts(at)) items.push({ kind: 'focus', at, key: row.id, row })
  }
  for (const row of habitLogs) {
    if (!isCheckIn(row) || isOlder(row.completed_at)) continue
    const key = checkInKey(row)
    if (isPaid('habit', key)) continue
    const at = parseDateValue(row.completed_at) ?? noonOf(row.day)
    if (counts(at)) items.push({ kind: 'habit', at, key, row })
  }
  return items.sort((a, b) => a.at.getTime() - b.at.getTime())
}
