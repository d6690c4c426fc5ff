import { dayOfKey, parseDateValue } from '@/dates/dates.ts'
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

/** What was done since a moment, in the order in which it was done. */
export function activitySince(activity: Activity, since: Date): readonly ActivityItem[] {
  const items: ActivityItem[] = []
  const counts = (at: Date | null): at is Date => at !== null && at >= since
  for (const row of activity.completions) {
    const at = parseDateValue(row.completed_at)
    if (counts(at)) items.push({ kind: 'task', at, key: completionKey(row), row })
  }
  for (const row of activity.sessions) {
    const at = row.start_at ? parseDateValue(row.end_at || row.start_at) : null
    if (counts(at)) items.push({ kind: 'focus', at, key: row.id, row })
  }
  for (const row of activity.habitLogs) {
    const at = isCheckIn(row) ? (parseDateValue(row.completed_at) ?? noonOf(row.day)) : null
    if (counts(at)) items.push({ kind: 'habit', at, key: checkInKey(row), row })
  }
  return items.sort((a, b) => a.at.getTime() - b.at.getTime())
}
