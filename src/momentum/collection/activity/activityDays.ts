import { format, subDays } from 'date-fns'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import type { RewardLedgerEntry } from '@/rewards/ledger/ledgerEntry.ts'
import { groupRows } from '@/store/groupRows.ts'

export type ActivityDay = {
  readonly day: string
  /** The latest first. */
  readonly rows: readonly RewardLedgerEntry[]
  readonly coins: number
  readonly xp: number
}

const total = (rows: readonly RewardLedgerEntry[], of: 'coins' | 'xp'): number =>
  rows.reduce((sum, row) => sum + row[of], 0)

const latestFirst = (a: string, b: string): number => (a === b ? 0 : a < b ? 1 : -1)

/** The ledger by day, the newest day first. */
export const activityDays = (ledger: readonly RewardLedgerEntry[]): ActivityDay[] =>
  [...groupRows(ledger, ({ day }) => day)]
    .sort(([a], [b]) => latestFirst(a, b))
    .map(([day, rows]) => ({
      day,
      rows: rows.sort((a, b) => latestFirst(a.created_at, b.created_at)),
      coins: total(rows, 'coins'),
      xp: total(rows, 'xp'),
    }))

export function activityDayLabel(day: string, now: Date = new Date()): string {
  if (day === dayKey(now)) return 'Today'
  if (day === dayKey(subDays(now, 1))) return 'Yesterday'
  const date = dayOfKey(day)
  return date ? format(date, 'EEEE, MMM d') : day
}

export const withSign = (amount: number): string => (amount > 0 ? `+${amount}` : String(amount))
