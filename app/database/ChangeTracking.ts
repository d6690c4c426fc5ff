import { randomUUID } from 'node:crypto'
import type { Row } from '@bridge/appBridge.ts'
import {
  compactJson,
  deleteEntries,
  outboxEntries,
  pendingPerKey,
  type OutboxEntry,
  type PendingChange,
} from './outbox.ts'
import { putOwnAside } from './ownOfGoals.ts'
import { SYNC_BOOKKEEPING } from './schema.ts'
import { isIdentifier } from './sqlText.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { isLocalAppMetaKey, isLocalRow, isSharedTable, SHARED_TABLES, SYNC_TABLES } from './tables.ts'
import {
  DELETED_AHEAD,
  DELETED_AHEAD_TRIGGER,
  dropTriggers,
  notDeviceOnly,
  REPLACED_VAULTS_TRIGGERS,
  sharedTriggers,
  SQL_NOW,
  syncTriggers,
} from './trackingTriggers.ts'

const ROWS_PER_READ = 50

const STAMP_SOURCES = ['created_at', 'completed_at', 'unlocked_at', 'bought_at', 'start_at'] as const

/** Records every change of the synced tables and gives the sync engine its side of the store. */
export class ChangeTracking {
  constructor(private readonly store: StoreEngine) {}

  setupSyncTracking(): void {
    this.store._transaction(() => {
      this.store._exec(SYNC_BOOKKEEPING)
      this.store._run(`INSERT OR IGNORE INTO sync_state (key, value) VALUES ('enabled', '0')`)
      // A run that ended in the middle of an apply must not leave the triggers silent.
      this.store.setSyncState('applying', '0')
      if (!this.store.getSyncState('device_id')) this.store.setSyncState('device_id', randomUUID())

      // The stamps filled in below are no changes of the user's.
      for (const { name } of SYNC_TABLES) this.store._exec(dropTriggers('sync', name))
      for (const { name } of SYNC_TABLES) this.fillStamps(name)
      this.makeLedgerUniquePerDevice()

      for (const table of SYNC_TABLES) this.store._exec(syncTriggers(table))
      this.store._exec(DELETED_AHEAD_TRIGGER + REPLACED_VAULTS_TRIGGERS)
      this.store._run(`DELETE FROM sync_state WHERE key GLOB '${DELETED_AHEAD}*' AND value < ${SQL_NOW}`)
      for (const name of SHARED_TABLES) this.store._exec(dropTriggers('social', name) + sharedTriggers(name))
    })
  }

  private fillStamps(table: string): void {
    const columns = this.store._cols(table)
    if (!columns.includes('updated_at')) this.store._exec(`ALTER TABLE ${table} ADD COLUMN updated_at TEXT`)
    if (table === 'reward_ledger' && !columns.includes('device_id')) {
      this.store._exec('ALTER TABLE reward_ledger ADD COLUMN device_id TEXT')
    }
    const source = STAMP_SOURCES.find((column) => columns.includes(column)) ?? 'NULL'
    this.store._run(
      `UPDATE ${table} SET updated_at = COALESCE(${source}, ${SQL_NOW}) WHERE updated_at IS NULL`,
    )
  }

  private makeLedgerUniquePerDevice(): void {
    this.store._run('UPDATE reward_ledger SET device_id = ? WHERE device_id IS NULL', [
      this.store.getSyncState('device_id'),
    ])
    this.store._exec(
      'DROP INDEX IF EXISTS idx_reward_ledger_source; DROP INDEX IF EXISTS idx_reward_ledger_seq;',
    )
    try {
      this.store._exec(`
        CREATE UNIQUE INDEX IF NOT EXISTS idx_reward_ledger_dev_seq ON reward_ledger (device_id, seq);
        CREATE UNIQUE INDEX IF NOT EXISTS idx_reward_ledger_dev_source ON reward_ledger (device_id, source, source_id);`)
    } catch (error) {
      console.warn(
        'reward_ledger per-device indexes not created (duplicate rows exist):',
        error instanceof Error ? error.message : error,
      )
    }
  }

  getOutbox(limit = 500): OutboxEntry[] {
    return outboxEntries(this.store, 'sync_outbox', limit)
  }

  outboxCount(): number {
    return this.store._get<{ count: number }>('SELECT COUNT(*) AS count FROM sync_outbox')?.count ?? 0
  }

  pendingMap(): Map<string, PendingChange> {
    return pendingPerKey(outboxEntries(this.store, 'sync_outbox'))
  }

  /** The keys of a table's rows that have changes waiting, as compact JSON. */
  pendingKeys(table: string): Set<string> {
    return new Set(
      this.store
        ._all<{ pk: string }>('SELECT DISTINCT pk FROM sync_outbox WHERE tbl = ?', [table])
        .map(({ pk }) => compactJson(pk)),
    )
  }

  /** By table, how many rows have changes waiting. */
  pendingCounts(): readonly { readonly tbl: string; readonly count: number }[] {
    return this.store._all('SELECT tbl, COUNT(DISTINCT pk) AS count FROM sync_outbox GROUP BY tbl')
  }

  /** Puts a row in line although nothing of it has changed. */
  queue(table: string, key: Readonly<Record<string, unknown>>): void {
    this.store._run(`INSERT INTO sync_outbox (tbl, pk, op, at) VALUES (?, ?, 'upsert', ?)`, [
      this.store._syncTable(table).name,
      JSON.stringify(key),
      this.store._isoNow(),
    ])
  }

  /** Hears of another PC's delete, so that a row which is put back here counts as later. `key` is compact JSON. */
  noteDeleted(table: string, key: string, at: string): void {
    if (at > this.store._isoNow()) this.store.setSyncState(`${DELETED_AHEAD}${table}|${key}`, at)
  }

  clearOutbox(ids: readonly unknown[]): number {
    return deleteEntries(this.store, 'sync_outbox', ids)
  }

  getRow(table: string, keyObj: Readonly<Partial<Row>>): Row | null {
    const { name, key } = this.store._syncTable(table)
    return this.store._get(
      `SELECT * FROM ${name} WHERE ${key.map((column) => `${column} = ?`).join(' AND ')}`,
      key.map((column) => keyObj[column]),
    )
  }

  isLocalAppMetaKey(key: unknown): boolean {
    return isLocalAppMetaKey(key)
  }

  isLocalRow(table: string, row: Readonly<Partial<Row>>): boolean {
    return isLocalRow(table, row)
  }

  /** The rows of a table that may go to the personal cloud. */
  allRows(table: string): Row[] {
    const { name } = this.store._syncTable(table)
    return this.store._all(`SELECT * FROM ${name} WHERE ${uploadable(name)}`)
  }

  /** A text that changes whenever one of these rows does; empty without rows. */
  digest(table: string): string {
    const { name } = this.store._syncTable(table)
    const found = this.store._get<{ digest: string }>(
      `SELECT sha256(group_concat(updated_at ORDER BY updated_at)) AS digest FROM ${name}
       WHERE ${uploadable(name)} HAVING COUNT(*) > 0`,
    )
    return found?.digest ?? ''
  }

  /**
   * The same rows, read a few at a time, so that years of notes neither fill the memory nor stop everything else. Rows
   * that change meanwhile may come as they were or as they are.
   */
  *eachRow(table: string): Generator<Row> {
    const { name } = this.store._syncTable(table)
    for (let last: unknown = -1; ;) {
      const rows = this.store._all(
        `SELECT rowid AS place_, * FROM ${name} WHERE rowid > ? AND ${uploadable(name)} ORDER BY rowid LIMIT ?`,
        [last, ROWS_PER_READ],
      )
      for (const { place_, ...row } of rows) {
        last = place_
        yield row
      }
      if (rows.length < ROWS_PER_READ) return
    }
  }

  /**
   * Writes pulled rows exactly as they came, unrecorded. Deletes go first: a row that took over another's place in a
   * unique index arrives together with the other's delete.
   */
  applyRemote(
    table: string,
    rows: readonly Readonly<Record<string, unknown>>[] = [],
    deletes: readonly Readonly<Record<string, unknown>>[] = [],
  ): { upserted: number; deleted: number } {
    const { name, key } = this.store._syncTable(table)
    const known = new Set(this.store._cols(name))
    const counts = { upserted: 0, deleted: 0 }
    this.store._silently(() => {
      for (const keyObj of deletes) {
        if (key.some((column) => keyObj[column] === undefined || keyObj[column] === null)) continue
        putOwnAside(this.store, name, keyObj['id'])
        this.store._run(
          `DELETE FROM ${name} WHERE ${key.map((column) => `${column} = ?`).join(' AND ')}`,
          key.map((column) => keyObj[column]),
        )
        counts.deleted += 1
      }
      for (const row of rows) {
        if (isLocalRow(name, row as Row)) continue
        const columns = Object.keys(row).filter((column) => known.has(column) && isIdentifier(column))
        if (key.some((column) => !columns.includes(column))) continue
        this.store._upsert(name, key, columns, row)
        counts.upserted += 1
      }
    })
    return counts
  }

  /** Empties the synced tables of everything that the personal cloud may hold. */
  wipeSynced(): void {
    this.store._silently(() => {
      for (const { name } of SYNC_TABLES) this.store._run(`DELETE FROM ${name} WHERE ${uploadable(name)}`)
      this.store._run('DELETE FROM sync_outbox')
    })
  }
}

const uploadable = (table: string): string =>
  isSharedTable(table) ? 'shared_id IS NULL' : notDeviceOnly(table, 'key')
