import { earningSources, type LedgerRow, type LedgerSource } from './ledgerEntry.ts'

/** Rows that are not yet stamped were written here. */
export const ledgerRowDevice = (row: Pick<LedgerRow, 'device_id'>, deviceId: string): string =>
  row.device_id || deviceId

const compare = <T extends string | number>(a: T, b: T): number => (a < b ? -1 : a > b ? 1 : 0)

/**
 * Which row came first, on every PC alike: it decides who keeps a reward that was paid twice, and whose coins filled
 * the daily limit.
 */
export const ledgerOrder =
  (deviceId: string) =>
  (a: LedgerRow, b: LedgerRow): number =>
    compare(a.created_at ?? '', b.created_at ?? '') ||
    compare(ledgerRowDevice(a, deviceId), ledgerRowDevice(b, deviceId)) ||
    a.seq - b.seq

export const ledgerKey = (source: string, sourceId: string): string => `${source}:${sourceId}`

/** Without the number that tells the second correction of a row from the first. */
export const correctedKey = (sourceId: string): string => sourceId.replace(/#\d+$/, '')

/** The ids of rows whose reward had been paid on another PC already, and which a `dup` row has cancelled. */
export const dupCoveredIds = (rows: readonly LedgerRow[]): Set<string> =>
  new Set(rows.filter(({ source }) => source === 'dup').map(({ source_id }) => String(source_id)))

/** By row id, what `cap` rows have taken back from it. */
export function capTakenBack(rows: readonly LedgerRow[]): Map<string, number> {
  const taken = new Map<string, number>()
  for (const { source, source_id, coins } of rows) {
    if (source !== 'cap') continue
    const id = correctedKey(String(source_id))
    taken.set(id, (taken.get(id) ?? 0) - coins)
  }
  return taken
}

export const countsTowardCap = (
  { source, coins }: Pick<LedgerRow, 'source' | 'coins'>,
  sources: ReadonlySet<LedgerSource>,
): boolean => sources.has(source) && source !== 'restore' && coins > 0

/** What the day's earnings count for in the daily limit: as they were first paid, whatever was taken back since. */
export function earnedTodayCapped(rows: readonly LedgerRow[], day: string): number {
  const covered = dupCoveredIds(rows)
  return rows
    .filter((row) => row.day === day && countsTowardCap(row, earningSources) && !covered.has(row.id))
    .reduce((sum, { coins }) => sum + coins, 0)
}
