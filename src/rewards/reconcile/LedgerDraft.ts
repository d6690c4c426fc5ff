import {
  earningSources,
  type LedgerRow,
  type LedgerSource,
  type NewLedgerEntry,
} from '../ledger/ledgerEntry.ts'
import { countsTowardCap, dupCoveredIds } from '../ledger/ledgerSums.ts'

/** A row about to be written, with the id by which later rows of the same run may name it. */
export type DraftedEntry = NewLedgerEntry & { readonly id: string }

export const ledgerKey = (source: string, sourceId: string): string => `${source}:${sourceId}`

/** The ledger as it will be once the rows of this run are written; each step builds on what the ones before have added. */
export class LedgerDraft {
  readonly added: DraftedEntry[] = []
  private readonly keys: Set<string>
  /** By day, made at the first question. */
  private earned: Map<string, number> | null = null
  private readonly counts = new Map<string, number>()
  private readonly all: LedgerRow[]
  private readonly lastSeq: number

  constructor(
    rows: readonly LedgerRow[],
    readonly deviceId: string,
    private readonly now: Date,
  ) {
    this.all = [...rows]
    this.keys = new Set(rows.map(({ source, source_id }) => ledgerKey(source, source_id)))
    this.lastSeq = rows.reduce((last, { seq }) => Math.max(last, seq), 0)
    for (const row of rows) this.count(row)
  }

  get rows(): readonly LedgerRow[] {
    return this.all
  }

  has(source: LedgerSource, sourceId: string): boolean {
    return this.keys.has(ledgerKey(source, sourceId))
  }

  /** Answers whether the row is new: a thing is paid once. */
  append(entry: NewLedgerEntry): boolean {
    if (this.has(entry.source, entry.source_id)) return false
    const drafted = { ...entry, id: crypto.randomUUID(), at: entry.at ?? this.now.toISOString() }
    const row: LedgerRow = {
      id: drafted.id,
      seq: this.lastSeq + this.added.length + 1,
      day: entry.day,
      source: entry.source,
      source_id: entry.source_id,
      coins: entry.coins ?? 0,
      xp: entry.xp ?? 0,
      meta: entry.meta ? JSON.stringify(entry.meta) : null,
      created_at: drafted.at,
      device_id: this.deviceId,
    }
    this.added.push(drafted)
    this.all.push(row)
    this.keys.add(ledgerKey(row.source, row.source_id))
    this.count(row)
    if (row.source === 'dup') this.earned = null
    else if (this.earned && countsTowardCap(row, earningSources)) {
      this.earned.set(row.day, this.earnedOn(row.day) + row.coins)
    }
    return true
  }

  /** What the day has already paid, as the daily limit counts it. */
  earnedOn(day: string): number {
    this.earned ??= this.earnings()
    return this.earned.get(day) ?? 0
  }

  /** How many rewards of a kind the day has already paid. */
  paidOn(day: string, source: LedgerSource): number {
    return this.counts.get(ledgerKey(source, day)) ?? 0
  }

  private count({ source, day }: LedgerRow): void {
    const key = ledgerKey(source, day)
    this.counts.set(key, (this.counts.get(key) ?? 0) + 1)
  }

  private earnings(): Map<string, number> {
    const covered = dupCoveredIds(this.all)
    const earned = new Map<string, number>()
    for (const row of this.all) {
      if (!countsTowardCap(row, earningSources) || covered.has(row.id)) continue
      earned.set(row.day, (earned.get(row.day) ?? 0) + row.coins)
    }
    return earned
  }
}
