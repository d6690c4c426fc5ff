import type { Row } from '@bridge/appBridge.ts'
import { migrateOldRows } from './migrations.ts'
import { expectPageValues, type PageValues } from './pageValues.ts'
import { refusalOf } from './refusedBackup.ts'
import { holdShared, type HeldShared } from './sharedInRestore.ts'
import { sqliteCode } from './sqliteError.ts'
import { isIdentifier } from './sqlText.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { BACKUP_TABLES, isSharedTable } from './tables.ts'

/** Backup tables that could not be read are missing. */
export type ExportedTables = Record<string, Row[]>

export type ImportResult = {
  readonly counts: Readonly<Record<string, number>>
  /** Null when the copy could not be written. */
  readonly safetyCopy: string | null
}

/** Hands on all tables in one go, so that no write falls between two of them. One that cannot be read is left out. */
export function eachTable(
  store: StoreEngine,
  take: (table: string, rows: IterableIterator<Row>) => void,
): void {
  for (const table of BACKUP_TABLES) {
    try {
      take(table, store._each(`SELECT * FROM ${table}`))
    } catch (error) {
      if (!sqliteCode(error)) throw error
      console.error(`Could not export table ${table}:`, (error as Error).message)
    }
  }
}

/** Begins the key of the row of `app_meta` by which a pause of Grove reaches the person's other PCs. */
export const GROVE_PAUSED = 'grove_paused:'

/**
 * How the keys of those rows of `app_meta` begin that belong to the account, not to the backup. An older copy would cut
 * this PC off from the diary in the cloud, and end a pause of Grove or bring back one that is over.
 */
const OF_ACCOUNT = ['diary_sync_params', 'diary_vault_offer:', GROVE_PAUSED]

const isOfAccount = (key: unknown): boolean => OF_ACCOUNT.some((start) => String(key).startsWith(start))

const NOT_OF_ACCOUNT = OF_ACCOUNT.map((start) => `substr(key, 1, ${start.length}) <> '${start}'`).join(
  ' AND ',
)

/** By name; the rows are read once, in this order, and may come from a file that is too long to be held whole. */
export type GivenTables = Iterable<readonly [table: string, rows: Iterable<unknown>]>

export type RestoreOptions = {
  /** What the pages take from the backup into their own storage; null where it has nothing for them. */
  readonly pageValues?: PageValues | null
  /** What stands there now, for the safety copy. */
  readonly pageValuesBefore?: PageValues | undefined
  /** The tables of a backup in the earlier format, whose rows may be older than some migrations. */
  readonly earlierTables?: ReadonlySet<string> | null
}

/** Replaces the tables that the backup holds, all or nothing. */
export function fillTables(
  store: StoreEngine,
  given: GivenTables,
  { pageValues, earlierTables }: RestoreOptions = {},
): ImportResult['counts'] {
  // Without change tracking there is nothing to keep in step.
  const tracked = store._cols('sync_state').length > 0
  const stamp = tracked && mayMeetCloud(store) ? store._isoNow() : null

  const counts: Record<string, number> = {}
  store._transaction(() => {
    const shared = tracked && (stamp || store.getSyncState('social_user_id')) ? holdShared(store) : null
    for (const [table, rows] of given) {
      try {
        counts[table] = replaceRows(store, table, rows, stamp, shared)
      } catch (error) {
        throw refusalOf(table, error)
      }
    }
    if (earlierTables) migrateOldRows(store, earlierTables)
    shared?.finish()
    if (pageValues !== undefined) expectPageValues(store, pageValues ?? {})
  })
  return counts
}

/** Rows with their old stamps would lose against newer ones in the cloud, now or at the account's next sign-in. */
const mayMeetCloud = (store: StoreEngine): boolean =>
  store.getSyncState('enabled') === '1' || Boolean(store.getSyncState('user_id'))

const keyOf = (store: StoreEngine, table: string, row: Row): string =>
  store
    ._syncTable(table)
    .key.map((column) => row[column])
    .join('|')

/** Rows that a PC whose clock is ahead has changed: what is restored over them has to be newer still. */
function stampsAhead(store: StoreEngine, table: string, now: string): Map<string, string> {
  const ahead = store._all(`SELECT * FROM ${table} WHERE updated_at >= ?`, [now])
  return new Map(
    ahead.map((row) => {
      const next = new Date(Date.parse(String(row['updated_at'])) + 1)
      return [keyOf(store, table, row), Number.isNaN(next.getTime()) ? now : next.toISOString()]
    }),
  )
}

function replaceRows(
  store: StoreEngine,
  table: string,
  rows: Iterable<unknown>,
  stamp: string | null,
  shared: HeldShared | null,
): number {
  const known = new Set(store._cols(table))
  const keepsOfAccount = table === 'app_meta' && shared !== null
  const ahead = stamp === null ? null : stampsAhead(store, table, stamp)
  if (shared && isSharedTable(table)) store._run(`DELETE FROM ${table} WHERE shared_id IS NULL`)
  else store._run(`DELETE FROM ${table}${keepsOfAccount ? ` WHERE ${NOT_OF_ACCOUNT}` : ''}`)

  let count = 0
  for (const row of rows) {
    if (typeof row !== 'object' || row === null) continue
    const entries = Object.entries(row as Row).filter(([name]) => known.has(name) && isIdentifier(name))
    if (entries.length === 0) continue
    const values = Object.fromEntries(entries)
    if (keepsOfAccount && isOfAccount(values['key'])) continue
    if (shared?.takes(table, values)) continue
    // Rows of a shared goal keep their stamps: the other members' newer changes win.
    const newest = values['shared_id'] ? null : (ahead?.get(keyOf(store, table, values)) ?? stamp)
    store._insertRow(table, newest === null ? values : { ...values, updated_at: newest })
    count += 1
  }
  return count
}
