import {
  checkinKind,
  cutText,
  isCheckinKind,
  showedUp,
  type CheckinDays,
  type CheckinKind,
} from '@bridge/groveRules.ts'

/** My check-ins of today and the days before it are kept in step with the backend. */
export const CHECKIN_WINDOW_DAYS = 21

const KIND_RANK: Readonly<Record<CheckinKind, number>> = { rest: 0, done: 1, more: 2 }

const dayKey = (date: Date): string =>
  [date.getFullYear(), date.getMonth() + 1, date.getDate()]
    .map((part) => String(part).padStart(2, '0'))
    .join('-')

export const localDay = (ms: number): string => dayKey(new Date(ms))

/** Counted at noon, which every day has, also those on which the clocks change. */
export function dayMinus(day: string, count: number): string {
  const [year = 0, month = 1, date = 1] = day.split('-').map(Number)
  return dayKey(new Date(year, month - 1, date - count, 12))
}

/** What somebody did before they joined was not done together. */
export const sinceJoining = (days: CheckinDays, joinedAt: string | null | undefined): CheckinDays =>
  joinedAt
    ? Object.fromEntries(Object.entries(days).filter(([day]) => day >= localDay(Date.parse(joinedAt))))
    : days

/** Days on which I and at least one partner showed up. Fed with its last answer it never goes down. */
export function togetherDays(mine: CheckinDays, partners: readonly CheckinDays[], previous = 0): number {
  const count = Object.entries(mine).filter(
    ([day, kind]) => showedUp(kind) && partners.some((days) => showedUp(days[day])),
  ).length
  return Math.max(count, previous)
}

type Log = { readonly day: unknown; readonly kind: unknown }
export type CheckinRow = { readonly day: string; readonly kind: CheckinKind; readonly deleted: boolean }

const inOrder = <Value>(days: Readonly<Record<string, Value>>): [string, Value][] =>
  Object.entries(days).sort(([first], [second]) => (first < second ? -1 : 1))

/** What partners must hear since the last time, and what they know afterwards. */
export function diffCheckins(
  logs: readonly Log[],
  pushed: Readonly<Record<string, unknown>>,
  today: string,
  windowDays = CHECKIN_WINDOW_DAYS,
): { readonly rows: readonly CheckinRow[]; readonly next: CheckinDays } {
  const first = dayMinus(today, windowDays - 1)
  const next: Record<string, CheckinKind> = {}
  for (const { day, kind: logKind } of logs) {
    if (typeof day !== 'string' || day < first || day > today) continue
    const kind = checkinKind(logKind)
    const known = next[day]
    if (!known || KIND_RANK[kind] > KIND_RANK[known]) next[day] = kind
  }
  const changed = inOrder(next)
    .filter(([day, kind]) => pushed[day] !== kind)
    .map(([day, kind]) => ({ day, kind, deleted: false }))
  const cleared = inOrder(pushed).flatMap(([day, kind]) =>
    day >= first && isCheckinKind(kind) && !next[day] ? [{ day, kind, deleted: true }] : [],
  )
  return { rows: [...changed, ...cleared], next }
}

type HabitLook = {
  readonly tiny_version: string | null
  readonly emoji: string | null
  readonly color: string | null
  readonly schedule_type: string | null
  readonly schedule_days: string | null
  readonly weekly_target: number | null
}

const shared = [
  ['tiny', 'tiny_version', 80],
  ['emoji', 'emoji', 16],
  ['color', 'color', 20],
  ['scheduleType', 'schedule_type', 12],
  ['scheduleDays', 'schedule_days', 20],
  ['weeklyTarget', 'weekly_target', 2],
] as const

/** How partners see a habit. Cue, place and identity stay on this PC: each person writes their own. */
export const habitShareData = (habit: HabitLook): Readonly<Record<string, string | number>> =>
  Object.fromEntries(
    shared.flatMap(([key, column, length]) => {
      const value = habit[column]
      if (value === null || value === undefined || value === '') return []
      return [[key, typeof value === 'string' ? cutText(value, length) : value]]
    }),
  )
