import { hasParts } from '@bridge/joinCopies.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { meet } from './meeting.ts'
import { textOf, type CloudRow } from './syncedTables.ts'
import { keepState, parsed, parsedState } from './syncState.ts'
import type { SyncCloud } from './transport.ts'

/** The tables whose rows each hold one whole value, as JSON. */
export const VALUE_TABLES: readonly string[] = ['app_meta', 'reward_meta']

/** Of one row: the account's copy as this PC knew it last, and the stamp of the last one that it sent. */
type Known = { readonly value?: unknown; readonly at?: string; readonly sentAt?: string }

const KNOWN = 'known:'
const knownKey = (table: string, row: CloudRow): string => `${KNOWN}${table}:${textOf(row['key'])}`
const knownOf = (store: DatabaseManager, table: string, row: CloudRow): Known =>
  parsedState<Known>(store, knownKey(table, row)) ?? {}

/** The record or list that a row holds. The diary's keys are right only as a whole. */
export function partsOf(table: string, row: CloudRow | null): object | null {
  if (!row || !VALUE_TABLES.includes(table) || textOf(row['key']).startsWith('diary_')) return null
  const value = parsed(textOf(row['value']))
  return hasParts(value) ? value : null
}

/** Notes a row of the account, and joins it with this PC's own where that has not gone up yet. */
export function hear(store: DatabaseManager, table: string, row: CloudRow, isUnsent: boolean): void {
  const theirs = { value: partsOf(table, row), at: textOf(row['updated_at']) }
  const known = theirs.value && knownOf(store, table, row)
  if (!known || known.at === theirs.at) return
  const key = textOf(row['key'])
  const local = isUnsent && known.sentAt !== theirs.at ? store.changes.getRow(table, { key }) : null
  const ours = { value: partsOf(table, local), at: textOf(local?.['updated_at']) }
  store._transaction(() => {
    keepState(store, knownKey(table, row), theirs)
    if (!ours.value) return
    const { value, at } = meet(store, key, { heard: known.value, ours, theirs })
    store._run(`UPDATE ${table} SET value = ?, updated_at = ? WHERE key = ?`, [
      JSON.stringify(value),
      at,
      key,
    ])
  })
}

/** A row may come back while its next change waits, after a lost answer too: it is then no news from another PC. */
export const notingSent = (store: DatabaseManager, cloud: SyncCloud): SyncCloud => ({
  ...cloud,
  push(table, rows) {
    for (const row of rows.filter((one) => partsOf(table, one)))
      keepState(store, knownKey(table, row), { ...knownOf(store, table, row), sentAt: row['updated_at'] })
    return cloud.push(table, rows)
  },
})

/** Before another account begins here. */
export const forget = (store: DatabaseManager): void =>
  void store._run('DELETE FROM sync_state WHERE substr(key, 1, ?) = ?', [KNOWN.length, KNOWN])
