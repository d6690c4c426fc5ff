import type { LedgerRow, LedgerSource, NewLedgerEntry } from '../ledger/ledgerEntry.ts'
import {
  capTakenBack,
  correctedKey,
  countsTowardCap,
  dupCoveredIds,
  groupRows,
  ledgerKey,
  ledgerOrder,
  ledgerRowDevice,
} from '../ledger/ledgerSums.ts'

/**
 * Cancels what this PC has paid although another one had paid it first. Every PC sees the same order and cancels only
 * rows of its own, so no row is cancelled twice.
 */
export function duplicateRewards(rows: readonly LedgerRow[], deviceId: string): readonly NewLedgerEntry[] {
  const covered = dupCoveredIds(rows)
  const taken = capTakenBack(rows)
  const standing = rows.filter(({ id, source }) => source !== 'dup' && source !== 'cap' && !covered.has(id))
  return [...groupRows(standing, ({ source, source_id }) => ledgerKey(source, source_id)).values()].flatMap(
    (copies) =>
      copies
        .toSorted(ledgerOrder(deviceId))
        .slice(1)
        .filter((row) => ledgerRowDevice(row, deviceId) === deviceId)
        .map((row) => ({
          day: row.day,
          source: 'dup' as const,
          source_id: row.id,
          coins: (taken.get(row.id) ?? 0) - row.coins,
          xp: -row.xp,
          note: 'Same reward on two devices',
          meta: { of: ledgerKey(row.source, row.source_id) },
        })),
  )
}

const correctionsPer = (rows: readonly LedgerRow[], source: LedgerSource): ReadonlyMap<string, number> => {
  const covered = dupCoveredIds(rows)
  const counts = new Map<string, number>()
  for (const row of rows) {
    if (row.source !== source || covered.has(row.id)) continue
    const key = correctedKey(row.source_id)
    counts.set(key, (counts.get(key) ?? 0) + 1)
  }
  return counts
}

const numbered = (key: string, earlier: number): string => (earlier > 0 ? `${key}#${earlier}` : key)

function metaOf({ meta }: LedgerRow): Record<string, unknown> {
  try {
    return (JSON.parse(meta ?? '{}') as Record<string, unknown> | null) ?? {}
  } catch {
    return {}
  }
}

/** Takes back what was paid for work that has been undone, and pays it again once the work is done again. */
export function undoneAndDoneAgain(
  rows: readonly LedgerRow[],
  standing: Readonly<Record<'task' | 'habit', ReadonlySet<string>>>,
): readonly NewLedgerEntry[] {
  const covered = dupCoveredIds(rows)
  const taken = capTakenBack(rows)
  const reversed = correctionsPer(rows, 'reverse')
  const restored = correctionsPer(rows, 'restore')
  return rows.flatMap((row): readonly NewLedgerEntry[] => {
    if ((row.source !== 'task' && row.source !== 'habit') || covered.has(row.id)) return []
    const key = ledgerKey(row.source, row.source_id)
    const reverses = reversed.get(key) ?? 0
    const restores = restored.get(key) ?? 0
    const present = standing[row.source].has(row.source_id)
    if (present === (reverses === restores)) return []
    const coins = row.coins - (taken.get(row.id) ?? 0)
    const shared = { day: row.day, meta: metaOf(row) }
    return present
      ? [
          {
            ...shared,
            source: 'restore',
            source_id: numbered(key, restores),
            coins,
            xp: row.xp,
            note: 'Done again',
          },
        ]
      : [
          {
            ...shared,
            source: 'reverse',
            source_id: numbered(key, reverses),
            coins: -coins,
            xp: -row.xp,
            note: 'Undone',
          },
        ]
  })
}

/**
 * Takes back this PC's share of what a day has paid over the limit on several PCs together. A row's share that shrinks
 * later is not paid again.
 */
export function overDailyCap(
  rows: readonly LedgerRow[],
  deviceId: string,
  cap: number,
  sources: ReadonlySet<LedgerSource>,
): readonly { readonly row: LedgerRow; readonly coins: number }[] {
  const covered = dupCoveredIds(rows)
  const taken = capTakenBack(rows)
  const counted = rows.filter((row) => countsTowardCap(row, sources) && !covered.has(row.id))
  return [...groupRows(counted, ({ day }) => day).values()].flatMap((earnings) => {
    if (earnings.reduce((sum, { coins }) => sum + coins, 0) <= cap) return []
    let paid = 0
    return earnings.toSorted(ledgerOrder(deviceId)).flatMap((row) => {
      const excess = Math.max(0, row.coins - Math.max(0, cap - paid))
      paid += row.coins
      const coins = excess - (taken.get(row.id) ?? 0)
      return coins > 0 && ledgerRowDevice(row, deviceId) === deviceId ? [{ row, coins }] : []
    })
  })
}
