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

/** What the sums and the orders look at; the texts and the hashes of a long ledger are seldom needed. */
export type LedgerRow = Omit<RewardLedgerEntry, 'note' | 'meta' | 'prev_hash' | 'hash'>

/** What one wants to be written; the rest of the row follows from its place in the ledger. */
export type NewLedgerEntry = {
  readonly day: string
  readonly source: LedgerSource
  readonly source_id: string
  readonly coins?: number
  readonly xp?: number
  readonly note?: string
  readonly meta?: Readonly<Record<string, unknown>>
  /** The row whose meta this one takes over. */
  readonly corrects?: string
  /** The moment that the row tells of; now when absent. */
  readonly at?: string
}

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
