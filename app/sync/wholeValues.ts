import type { Row } from '@bridge/appBridge.ts'
import { hasParts } from '@bridge/joinCopies.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { defaultOf, meet } from './meeting.ts'
import { keyCols, keyOf, keyText, textOf, type CloudRow } from './syncedTables.ts'
import { keepState, parsed, parsedState } from './syncState.ts'
import type { SyncCloud } from './transport.ts'

/** How the rows of a table hold a whole value. */
type Holder = {
  readonly read: (row: CloudRow) => unknown
  readonly write: (value: unknown) => CloudRow
  /** What it holds before anybody has changed it. */
  readonly usual: (store: DatabaseManager, row: CloudRow, local: CloudRow) => unknown
}

const asJson: Holder = {
  // The diary's keys are right only as a whole.
  read: (row) => (textOf(row['key']).startsWith('diary_') ? null : parsed(textOf(row['value']))),
  write: (value) => ({ value: JSON.stringify(value) }),
  usual: (store, row) => defaultOf(store, textOf(row['key'])),
}

const PLANT = [
  'x',
  'z',
  'planted_at',
  'watered_at',
  'growth_ms',
  'last_tick',
  'bloomed_at',
  'variant',
  'gathered',
]
const plantOf = (row: CloudRow) => Object.fromEntries(PLANT.map((column) => [column, row[column]]))

/** Every garden begins with the same plant. Of two, the one that was planted later only stood in for the other. */
const firstPlant: Holder = {
  read: (row) => (row['id'] === 'starter-sunflower' ? plantOf(row) : null),
  write: (value) => value as CloudRow,
  usual: (_store, row, local) =>
    plantOf(textOf(row['planted_at']) > textOf(local['planted_at']) ? row : local),
}

/** Rows that two PCs make under the same key without knowing of each other. */
const holders: Readonly<Partial<Record<string, Holder>>> = {
  app_meta: asJson,
  reward_meta: asJson,
  garden_plants: firstPlant,
  article_state: {
    read: ({ bookmarked, progress, read_at }) => ({ bookmarked, progress, read_at }),
    write: (value) => value as CloudRow,
    usual: () => ({ bookmarked: 0, progress: 0, read_at: null }),
  },
}
export const VALUE_TABLES: readonly string[] = Object.keys(holders)

/** Of one row: the account's copy as this PC knew it last, and the stamp of the last one that it sent. */
type Known = { readonly value?: unknown; readonly at?: string; readonly sentAt?: string }

const KNOWN = 'known:'
const knownKey = (table: string, row: CloudRow): string => `${KNOWN}${table}:${keyText(table, row)}`
const knownOf = (store: DatabaseManager, table: string, row: CloudRow): Known =>
  parsedState<Known>(store, knownKey(table, row)) ?? {}

/** The record or list that a row holds. */
export function partsOf(table: string, row: CloudRow | null): object | null {
  const value = row && !row['deleted_at'] && holders[table]?.read(row)
  return hasParts(value) ? value : null
}

/** Notes a row of the account, and joins it with this PC's own where that has not gone up yet. */
export function hear(store: DatabaseManager, table: string, row: CloudRow, isUnsent: boolean): void {
  const holder = holders[table]
  const theirs = { value: partsOf(table, row), at: textOf(row['updated_at']) }
  if (!holder || !theirs.value) return
  const known = knownOf(store, table, row)
  if (known.at === theirs.at) return
  const key = keyOf(table, row) as Row
  const local = isUnsent && known.sentAt !== theirs.at ? store.changes.getRow(table, key) : null
  const ours = { value: partsOf(table, local), at: textOf(local?.['updated_at']) }
  store._transaction(() => {
    keepState(store, knownKey(table, row), theirs)
    if (!local || !ours.value) return
    const { value, at } = meet(store, {
      usual: holder.usual(store, row, local),
      heard: known.value,
      ours,
      theirs,
    })
    const joined = { ...key, ...holder.write(value), updated_at: at }
    store._upsert(table, keyCols(table), Object.keys(joined), joined)
  })
}

/** A row may come back while its next change waits, after a lost answer too: it is then no news from another PC. */
export const notingSent = (store: DatabaseManager, cloud: SyncCloud): SyncCloud => ({
  ...cloud,
  push(table, rows) {
    const note = (row: CloudRow) =>
      keepState(store, knownKey(table, row), { ...knownOf(store, table, row), sentAt: row['updated_at'] })
    const values = rows.filter((row) => partsOf(table, row))
    if (values.length > 0) store._transaction(() => values.forEach(note))
    return cloud.push(table, rows)
  },
})

/** Before another account begins here. */
export const forget = (store: DatabaseManager): void =>
  void store._run('DELETE FROM sync_state WHERE substr(key, 1, ?) = ?', [KNOWN.length, KNOWN])
