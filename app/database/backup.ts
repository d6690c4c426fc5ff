import { closeSync, fsyncSync, openSync, renameSync, rmSync } from 'node:fs'
import { join } from 'node:path'
import type { Row } from '@bridge/appBridge.ts'
import { flushFolder } from '../wholeFile.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { RefusedBackup, refusalOf } from './refusedBackup.ts'
import { holdShared, type HeldShared } from './sharedInRestore.ts'
import { isIdentifier } from './sqlText.ts'
import { BACKUP_TABLES, isSharedTable } from './tables.ts'

export const SAFETY_COPY_FILE = 'productivity.before-restore.db'

/** Backup tables that could not be read are missing. */
export type ExportedTables = Record<string, Row[]>

export type ImportResult = {
  readonly counts: Readonly<Record<string, number>>
  /** Null when the copy could not be written. */
  readonly safetyCopy: string | null
}

const messageOf = (error: unknown): string => (error as Partial<Error> | null)?.message ?? String(error)

/** Reads all tables in one go, so that no write falls between two of them. */
export function exportTables(store: StoreEngine): ExportedTables {
  const tables: ExportedTables = {}
  for (const table of BACKUP_TABLES) {
    try {
      tables[table] = store._all(`SELECT * FROM ${table}`)
    } catch (error) {
      console.error(`Could not export table ${table}:`, messageOf(error))
    }
  }
  return tables
}

/**
 * Rows of `app_meta` that belong to the account's diary encryption, not to the backup: an older copy would cut this PC
 * off from the diary in the cloud.
 */
const DIARY_PARAMS_KEY = 'diary_sync_params'
const DIARY_OFFER_PREFIX = 'diary_vault_offer:'

const isDiaryKeyRow = (key: unknown): boolean =>
  key === DIARY_PARAMS_KEY || String(key).startsWith(DIARY_OFFER_PREFIX)

const NOT_DIARY_KEY_ROW = `key <> '${DIARY_PARAMS_KEY}'
  AND substr(key, 1, ${DIARY_OFFER_PREFIX.length}) <> '${DIARY_OFFER_PREFIX}'`

/** Replaces the tables that the backup holds, all or nothing. */
export function importTables(store: StoreEngine, tables: unknown): ImportResult {
  const given = knownTables(tables)
  const safetyCopy = writeSafetyCopy(store)
  return { counts: fillTables(store, given), safetyCopy }
}

type GivenTables = readonly (readonly [table: string, rows: unknown])[]

export function knownTables(tables: unknown): GivenTables {
  if (typeof tables !== 'object' || tables === null)
    throw new RefusedBackup('This file is not a Pellmora backup.')
  const given = Object.entries(tables).filter(([name]) => BACKUP_TABLES.includes(name))
  if (given.length === 0) throw new RefusedBackup('This file is not a Pellmora backup (no known data found).')
  return given
}

export function fillTables(store: StoreEngine, given: GivenTables): ImportResult['counts'] {
  // Without change tracking there is nothing to keep in step.
  const tracked = store._cols('sync_state').length > 0
  const stamp = tracked && mayMeetCloud(store) ? store._isoNow() : null

  const counts: Record<string, number> = {}
  store._transaction(() => {
    const shared = tracked && (stamp || store.getSyncState('social_user_id')) ? holdShared(store) : null
    for (const [table, value] of given) {
      try {
        counts[table] = replaceRows(store, table, Array.isArray(value) ? value : [], stamp, shared)
      } catch (error) {
        throw refusalOf(table, error)
      }
    }
    shared?.finish()
  })
  store.save()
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
  rows: readonly unknown[],
  stamp: string | null,
  shared: HeldShared | null,
): number {
  const known = new Set(store._cols(table))
  const keepsDiaryKeys = table === 'app_meta' && stamp !== null
  const ahead = stamp === null ? null : stampsAhead(store, table, stamp)
  if (shared && isSharedTable(table)) store._run(`DELETE FROM ${table} WHERE shared_id IS NULL`)
  else store._run(`DELETE FROM ${table}${keepsDiaryKeys ? ` WHERE ${NOT_DIARY_KEY_ROW}` : ''}`)

  let count = 0
  for (const row of rows) {
    if (typeof row !== 'object' || row === null) continue
    const entries = Object.entries(row as Row).filter(([name]) => known.has(name) && isIdentifier(name))
    if (entries.length === 0) continue
    const values = Object.fromEntries(entries)
    if (keepsDiaryKeys && isDiaryKeyRow(values['key'])) continue
    if (shared?.takes(table, values)) continue
    // Rows of a shared goal keep their stamps: the other members' newer changes win.
    const newest = values['shared_id'] ? null : (ahead?.get(keyOf(store, table, values)) ?? stamp)
    store._insertRow(table, newest === null ? values : { ...values, updated_at: newest })
    count += 1
  }
  return count
}

/** Copies the database through its own connection; see `openFile` for why it is not copied as a file. */
function writeSafetyCopy(store: StoreEngine): string | null {
  const { folder } = store.storageInfo()
  const copy = join(folder, SAFETY_COPY_FILE)
  const partial = `${copy}.tmp`
  try {
    rmSync(partial, { force: true })
    store._run('VACUUM INTO ?', [partial])
    flush(partial)
    renameSync(partial, copy)
    flushFolder(folder)
    return copy
  } catch (error) {
    console.error('Could not write safety copy:', messageOf(error))
    rmSync(partial, { force: true })
    return null
  }
}

function flush(path: string): void {
  const file = openSync(path, 'r+')
  try {
    fsyncSync(file)
  } finally {
    closeSync(file)
  }
}
