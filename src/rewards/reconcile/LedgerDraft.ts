import { newId } from '@/platform/index.ts'
import {
  earningSources,
  type LedgerRow,
  type LedgerSource,
  type NewLedgerEntry,
} from '../ledger/ledgerEntry.ts'
import { countsTowardCap, dupCoveredIds } from '../ledger/ledgerSums.ts'

/** A row about to be written, with the id by which later rows of the same run may name it. */
export type DraftedEntry = NewLedgerEntry & { readonly id: string }

/** The ledger as it will be once the rows of this run are written; each step builds on what the ones before have added. */
export class LedgerDraft {
  readonly added: DraftedEntry[] = []
  /** Whether something stands in the ledger twice: two PCs have paid for it. */
  readonly hasRepeats: boolean
  private readonly all: LedgerRow[]
  private readonly ids = new Map<LedgerSource, Set<string>>()
  private readonly counts = new Map<string, number>()
  /** By day; made when first asked for. */
  private earned: Map<string, number> | null = null
  private readonly lastSeq: number

  constructor(
    rows: readonly LedgerRow[],
    readonly deviceId: string,
    private readonly now: Date,
  ) {
    this.all = [...rows]
    this.lastSeq = rows.reduce((last, { seq }) => Math.max(last, seq), 0)
    for (const row of rows) this.note(row)
    const things = [...this.ids.values()].reduce((sum, { size }) => sum + size, 0)
    this.hasRepeats = things < rows.length
  }

  get rows(): readonly LedgerRow[] {
    return this.all
  }

  has(source: LedgerSource, sourceId: string): boolean {
    return this.ids.get(source)?.has(sourceId) ?? false
  }

  /** Answers whether the row is new: a thing is paid once. */
  append(entry: NewLedgerEntry): boolean {
    if (this.has(entry.source, entry.source_id)) return false
    const drafted = { ...entry, id: newId(), at: entry.at ?? this.now.toISOString() }
    const row: LedgerRow = {
      id: drafted.id,
      seq: this.lastSeq + this.added.length + 1,
      day: entry.day,
      source: entry.source,
      source_id: entry.source_id,
      coins: entry.coins ?? 0,
      xp: entry.xp ?? 0,
      created_at: drafted.at,
      device_id: this.deviceId,
    }
    this.added.push(drafted)
    this.all.push(row)
    this.note(row)
    if (row.source === 'dup') this.earned = null
    else if (countsTowardCap(row, earningSources))
      this.earned?.set(row.day, this.earnedOn(row.day) + row.coins)
    return true
  }

  /** What the day has already paid, as the daily limit counts it. */
  earnedOn(day: string): number {
    return this.earnings.get(day) ?? 0
  }

  rowsOfDaysOver(limit: number): readonly LedgerRow[] {
    const days = new Set([...this.earnings].filter(([, coins]) => coins > limit).map(([day]) => day))
    return days.size > 0 ? this.all.filter(({ day }) => days.has(day)) : []
  }

  /** How many rewards of a kind the day has already paid. */
  paidOn(day: string, source: LedgerSource): number {
    return this.counts.get(day + source) ?? 0
  }

  private note({ source, source_id, day }: LedgerRow): void {
    const ids = this.ids.get(source)
    if (ids) ids.add(source_id)
    else this.ids.set(source, new Set([source_id]))
    if (source === 'task' || source === 'focus') this.counts.set(day + source, this.paidOn(day, source) + 1)
  }

  private get earnings(): Map<string, number> {
    if (this.earned) return this.earned
    const covered = dupCoveredIds(this.all)
    const earned = new Map<string, number>()
    for (const row of this.all) {
      if (!countsTowardCap(row, earningSources) || covered.has(row.id)) continue
      earned.set(row.day, (earned.get(row.day) ?? 0) + row.coins)
    }
    this.earned = earned
    return earned
  }
}
