export type LedgerSource =
  | 'task'
  | 'lucky'
  | 'focus'
  | 'habit'
  | 'quest'
  | 'restart'
  | 'badge'
  | 'spend'
  | 'reverse'
  | 'restore'
  | 'dup'
  | 'cap'

/** A row of `reward_ledger`. Once written it never changes: what has to be put right gets a row of its own. */
export type RewardLedgerEntry = {
  readonly id: string
  /** Place in the chain of the PC that wrote it, from 1. */
  readonly seq: number
  /** The local day that the row counts for. */
  readonly day: string
  readonly source: LedgerSource
  readonly source_id: string
  readonly coins: number
  readonly xp: number
  readonly note: string | null
  /** JSON text of a small object. */
  readonly meta: string | null
  readonly created_at: string
  readonly prev_hash: string | null
  readonly hash: string | null
  readonly device_id: string | null
}

/** The row as the one who appended it gets it back. */
export type AppendedEntry = Omit<RewardLedgerEntry, 'device_id'>

/** A row of `reward_badges`. */
export type RewardBadge = {
  readonly badge_id: string
  readonly unlocked_at: string
  readonly seen: 0 | 1
}

export const earningSources: ReadonlySet<LedgerSource> = new Set([
  'task',
  'lucky',
  'focus',
  'habit',
  'quest',
  'restart',
  'restore',
])
