import { groupRows } from '@/store/groupRows.ts'
import { nameOfOwnedOnce } from './ownedOnce.ts'
import type { LedgerRow, LedgerSource, NewLedgerEntry } from '../ledger/ledgerEntry.ts'
import {
  capTakenBack,
  correctedKey,
  countsTowardCap,
  dupCoveredIds,
  ledgerKey,
  ledgerOrder,
  ledgerRowDevice,
} from '../ledger/ledgerSums.ts'

/**
 * What this PC has written although a row with the same key came first. Every PC sees the same order and takes back only
 * rows of its own, so no row is taken back twice.
 */
const ownCopies = (
  rows: readonly LedgerRow[],
  keyOf: (row: LedgerRow) => string,
  deviceId: string,
): readonly LedgerRow[] =>
  [...groupRows(rows, keyOf).values()]
    .flatMap((copies) => copies.toSorted(ledgerOrder(deviceId)).slice(1))
    .filter((row) => ledgerRowDevice(row, deviceId) === deviceId)

/** Cancels what this PC has paid although another one had paid it first. */
export function duplicateRewards(rows: readonly LedgerRow[], deviceId: string): readonly NewLedgerEntry[] {
  const covered = dupCoveredIds(rows)
  const taken = capTakenBack(rows)
  const standing = rows.filter(({ id, source }) => source !== 'dup' && source !== 'cap' && !covered.has(id))
  const rewardOf = ({ source, source_id }: LedgerRow) => ledgerKey(source, source_id)
  return ownCopies(standing, rewardOf, deviceId).map((row) => ({
    day: row.day,
    source: 'dup',
    source_id: row.id,
    coins: (taken.get(row.id) ?? 0) - row.coins,
    xp: -row.xp,
    note: 'Same reward on two devices',
    meta: { of: rewardOf(row) },
  }))
}

/** Gives back what this PC has paid for a thing that another one had bought already, before the two met. */
export function boughtTwice(rows: readonly LedgerRow[], deviceId: string): readonly NewLedgerEntry[] {
  const itemOf = ({ source_id }: LedgerRow) => source_id.split(':')[0]!
  const purchases = rows.filter((row) => row.source === 'spend' && nameOfOwnedOnce(itemOf(row)))
  return ownCopies(purchases, itemOf, deviceId).map((row) => ({
    day: row.day,
    source: 'reverse',
    source_id: ledgerKey(row.source, row.source_id),
    coins: -row.coins,
    note: 'Bought on two devices',
    meta: { title: nameOfOwnedOnce(itemOf(row)) },
  }))
}

/** The rows that count: of copies from two PCs only the first, even while the other PC has yet to cancel its own. */
function standingRows(
  rows: readonly LedgerRow[],
  sources: readonly LedgerSource[],
  deviceId: string,
): readonly LedgerRow[] {
  const covered = dupCoveredIds(rows)
  const comesBefore = ledgerOrder(deviceId)
  const first = new Map<string, LedgerRow>()
  for (const row of rows) {
    if (!sources.includes(row.source) || covered.has(row.id)) continue
    const key = ledgerKey(row.source, row.source_id)
    const known = first.get(key)
    if (!known || comesBefore(row, known) < 0) first.set(key, row)
  }
  return [...first.values()]
}

/** The `source_id`s of the tasks and check-ins that stand as done. */
export type StandingWork = Readonly<Record<'task' | 'habit', ReadonlySet<string>>>

export const isUndone = ({ source, source_id }: LedgerRow, work: StandingWork): boolean =>
  (source === 'task' || source === 'habit') && !work[source].has(source_id)

/**
 * Takes back what was paid for work that has been undone, and pays it again once it is done again. Whatever two PCs have
 * written apart from each other, the next correction brings the sum to what the work is worth now.
 */
export function undoneAndDoneAgain(
  rows: readonly LedgerRow[],
  work: StandingWork,
  deviceId: string,
): readonly NewLedgerEntry[] {
  const taken = capTakenBack(rows)
  const corrections = groupRows(standingRows(rows, ['reverse', 'restore'], deviceId), ({ source_id }) =>
    correctedKey(source_id),
  )
  return standingRows(rows, ['task', 'habit'], deviceId).flatMap((row): readonly NewLedgerEntry[] => {
    const key = ledgerKey(row.source, row.source_id)
    const earlier = corrections.get(key) ?? []
    const undone = isUndone(row, work)
    const missing = (amount: 'coins' | 'xp', paid: number) =>
      (undone ? 0 : paid) - earlier.reduce((sum, correction) => sum + correction[amount], paid)
    const coins = missing('coins', row.coins - (taken.get(row.id) ?? 0))
    const xp = missing('xp', row.xp)
    if (coins === 0 && xp === 0) return []
    const source = undone ? 'reverse' : 'restore'
    const number = earlier.filter((correction) => correction.source === source).length
    return [
      {
        day: row.day,
        source,
        source_id: number > 0 ? `${key}#${number}` : key,
        coins,
        xp,
        note: undone ? 'Undone' : 'Done again',
        corrects: row.id,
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
  work: StandingWork,
): readonly { readonly row: LedgerRow; readonly coins: number }[] {
  const taken = capTakenBack(rows)
  // What the other PC has paid a second time fills no limit: it is about to cancel that, and nobody would pay me again.
  const counted = standingRows(rows, [...sources], deviceId).filter((row) => countsTowardCap(row, sources))
  return [...groupRows(counted, ({ day }) => day).values()].flatMap((earnings) => {
    if (earnings.reduce((sum, { coins }) => sum + coins, 0) <= cap) return []
    let paid = 0
    return earnings.toSorted(ledgerOrder(deviceId)).flatMap((row) => {
      const excess = Math.max(0, row.coins - Math.max(0, cap - paid))
      paid += row.coins
      const coins = excess - (taken.get(row.id) ?? 0)
      // Nothing is left to take of what has been undone.
      const isOwn = ledgerRowDevice(row, deviceId) === deviceId && !isUndone(row, work)
      return coins > 0 && isOwn ? [{ row, coins }] : []
    })
  })
}
