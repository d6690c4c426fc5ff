import type { DatabaseManager } from '../../database/DatabaseManager.ts'
import { DIARY, type CloudRow } from '../syncedTables.ts'
import { keepState } from '../syncState.ts'

/**
 * Pages of the file that were once divided keep copies of their rows, which no later change wipes. Once another PC has
 * locked entries that stood readable here, the file is written anew; that it is due outlasts a kill.
 */
const DUE = 'diary_remnants'

/** Before an entry from the cloud takes the place of this PC's. */
export function noteRemnants(store: DatabaseManager, entry: CloudRow): void {
  const isReadableHere = () =>
    store._get(`SELECT 1 FROM ${DIARY} WHERE id = ? AND encrypted IS NOT 1`, [entry['id']]) !== null
  if (entry['encrypted'] && isReadableHere()) keepState(store, DUE, '1')
}

export function removeRemnants(store: DatabaseManager): void {
  if (!store.getSyncState(DUE)) return
  rewriteFile(store)
  keepState(store, DUE, null)
}

/** Deleted text is wiped anyway, so a disk without room for this is no failure of sync. */
export function rewriteFile(store: DatabaseManager): void {
  try {
    store._exec('VACUUM')
  } catch (error) {
    console.warn('[sync] could not rewrite the data file:', error instanceof Error ? error.message : error)
  }
}
