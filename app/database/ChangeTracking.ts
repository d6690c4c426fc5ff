import { randomUUID } from 'node:crypto'
import type { Row } from '@bridge/appBridge.ts'
import { SYNC_BOOKKEEPING } from './schema.ts'
import { isIdentifier, placeholders } from './sqlText.ts'
import { StoreEngine } from './StoreEngine.ts'
import { isLocalAppMetaKey, isLocalRow, isSharedTable, SHARED_TABLES, SYNC_TABLES } from './tables.ts'
import { dropTriggers, notDeviceOnly, sharedTriggers, SQL_NOW, syncTriggers } from './trackingTriggers.ts'

export type ChangeOp = 'upsert' | 'delete'

export type OutboxEntry = {
  readonly id: number
  readonly tbl: string
  /** The natural key as compact JSON. */
  readonly pk: string
  readonly op: ChangeOp
  readonly at: string
}

/** The outbox seen per key: every entry's id, the operation and time of the newest. */
export type PendingChange = {
  readonly tbl: string
  readonly pk: Row
  readonly ids: readonly number[]
  readonly op: ChangeOp
  readonly at: string
}

const IDS_PER_STATEMENT = 500

const STAMP_SOURCES = ['created_at', 'completed_at', 'unlocked_at', 'bought_at', 'start_at'] as const

function compactJson(text: string): string {
  try {
    return JSON.stringify(JSON.parse(text))
  } catch {
    return text
  }
}

export function pendingPerKey(entries: readonly OutboxEntry[]): Map<string, PendingChange> {
  const pending = new Map<string, PendingChange & { ids: number[] }>()
  for (const { id, tbl, pk, op, at } of entries) {
    const keyText = compactJson(pk)
    const mapKey = `${tbl}|${keyText}`
    const earlier = pending.get(mapKey)
    if (earlier) {
      earlier.ids.push(id)
      pending.set(mapKey, { ...earlier, op, at })
    } else {
      pending.set(mapKey, { tbl, pk: parseKey(keyText), ids: [id], op, at })
    }
  }
  return pending
}

function parseKey(text: string): Row {
  try {
    return JSON.parse(text) as Row
  } catch {
    return {}
  }
}

/** Records every change of the synced tables and gives the sync engine its side of the store. */
export class ChangeTracking extends StoreEngine {
  setupSyncTracking(): void {
    this._transaction(() => {
      this._exec(SYNC_BOOKKEEPING)
      this._run(`INSERT OR IGNORE INTO sync_state (key, value) VALUES ('enabled', '0')`)
      // A run that ended in the middle of an apply must not leave the triggers silent.
      this.setSyncState('applying', '0')
      if (!this.getSyncState('device_id')) this.setSyncState('device_id', randomUUID())

      // The stamps filled in below are no changes of the user's.
      for (const { name } of SYNC_TABLES) this._exec(dropTriggers('sync', name))
      for (const { name } of SYNC_TABLES) this.fillStamps(name)
      this.makeLedgerUniquePerDevice()

      for (const table of SYNC_TABLES) this._exec(syncTriggers(table))
      for (const name of SHARED_TABLES) this._exec(dropTriggers('social', name) + sharedTriggers(name))
    })
  }

  private fillStamps(table: string): void {
    const columns = this._cols(table)
    if (!columns.includes('updated_at')) this._exec(`ALTER TABLE ${table} ADD COLUMN updated_at TEXT`)
    if (table === 'reward_ledger' && !columns.includes('device_id')) {
      this._exec('ALTER TABLE reward_ledger ADD COLUMN device_id TEXT')
    }
    const source = STAMP_SOURCES.find((column) => columns.includes(column)) ?? 'NULL'
    this._run(`UPDATE ${table} SET updated_at = COALESCE(${source}, ${SQL_NOW}) WHERE updated_at IS NULL`)
  }

  private makeLedgerUniquePerDevice(): void {
    this._run('UPDATE reward_ledger SET device_id = ? WHERE device_id IS NULL', [
      this.getSyncState('device_id'),
    ])
    this._exec('DROP INDEX IF EXISTS idx_reward_ledger_source; DROP INDEX IF EXISTS idx_reward_ledger_seq;')
    try {
      this._exec(`
        CREATE UNIQUE INDEX IF NOT EXISTS idx_reward_ledger_dev_seq ON reward_ledger (device_id, seq);
        CREATE UNIQUE INDEX IF NOT EXISTS idx_reward_ledger_dev_source ON reward_ledger (device_id, source, source_id);`)
    } catch (error) {
      console.warn(
        'reward_ledger per-device indexes not created (duplicate rows exist):',
        error instanceof Error ? error.message : error,
      )
    }
  }

  getSyncState(key: string): string | null {
    return (
      this._get<{ value: string | null }>('SELECT value FROM sync_state WHERE key = ?', [key])?.value ?? null
    )
  }

  setSyncState(key: string, value: unknown): void {
    const text = value === undefined || value === null ? null : String(value)
    this._run('INSERT OR REPLACE INTO sync_state (key, value) VALUES (?, ?)', [key, text])
    this.save()
  }

  getOutbox(limit = 500): OutboxEntry[] {
    return this._all<OutboxEntry>('SELECT id, tbl, pk, op, at FROM sync_outbox ORDER BY id LIMIT ?', [limit])
  }

  outboxCount(): number {
    return this._get<{ count: number }>('SELECT COUNT(*) AS count FROM sync_outbox')?.count ?? 0
  }

  pendingMap(): Map<string, PendingChange> {
    return pendingPerKey(this._all<OutboxEntry>('SELECT id, tbl, pk, op, at FROM sync_outbox ORDER BY id'))
  }

  clearOutbox(ids: readonly unknown[]): number {
    return this.deleteEntries('sync_outbox', ids)
  }

  /** Anything that is no whole number once converted is ignored. */
  protected deleteEntries(outbox: 'sync_outbox' | 'shared_outbox', ids: readonly unknown[]): number {
    const valid = ids.map(Number).filter(Number.isInteger)
    this._transaction(() => {
      for (let from = 0; from < valid.length; from += IDS_PER_STATEMENT) {
        const slice = valid.slice(from, from + IDS_PER_STATEMENT)
        this._run(`DELETE FROM ${outbox} WHERE id IN (${placeholders(slice.length)})`, slice)
      }
    })
    this.save()
    return valid.length
  }

  getRow(table: string, keyObj: Readonly<Partial<Row>>): Row | null {
    const { name, key } = this._syncTable(table)
    return this._get(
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
    const { name } = this._syncTable(table)
    return this._all(`SELECT * FROM ${name} WHERE ${uploadable(name)}`)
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
    const { name, key } = this._syncTable(table)
    const known = new Set(this._cols(name))
    const counts = { upserted: 0, deleted: 0 }
    this._silently(() => {
      for (const keyObj of deletes) {
        if (key.some((column) => keyObj[column] === undefined || keyObj[column] === null)) continue
        this._run(
          `DELETE FROM ${name} WHERE ${key.map((column) => `${column} = ?`).join(' AND ')}`,
          key.map((column) => keyObj[column]),
        )
        counts.deleted += 1
      }
      for (const row of rows) {
        if (isLocalRow(name, row as Row)) continue
        const columns = Object.keys(row).filter((column) => known.has(column) && isIdentifier(column))
        if (key.some((column) => !columns.includes(column))) continue
        this._upsert(name, key, columns, row)
        counts.upserted += 1
      }
    })
    this.save()
    return counts
  }

  /**
   * Writes the given columns over the row with the same key, or inserts the row. The update comes first: an upsert
   * refuses a row that lacks a required column even where the stored row has it.
   */
  protected _upsert(
    table: string,
    key: readonly string[],
    columns: readonly string[],
    row: Readonly<Record<string, unknown>>,
  ): void {
    const changes = columns.filter((column) => !key.includes(column))
    const updated =
      changes.length > 0 &&
      this._run(
        `UPDATE ${table} SET ${changes.map((column) => `${column} = ?`).join(', ')}
         WHERE ${key.map((column) => `${column} = ?`).join(' AND ')}`,
        [...changes, ...key].map((column) => row[column]),
      ) > 0
    if (updated) return
    this._run(
      `INSERT INTO ${table} (${columns.join(', ')}) VALUES (${placeholders(columns.length)})
       ON CONFLICT (${key.join(', ')}) DO NOTHING`,
      columns.map((column) => row[column]),
    )
  }

  /** Empties the synced tables of everything that the personal cloud may hold. */
  wipeSynced(): void {
    this._silently(() => {
      for (const { name } of SYNC_TABLES) this._run(`DELETE FROM ${name} WHERE ${uploadable(name)}`)
      this._run('DELETE FROM sync_outbox')
    })
    this.save()
  }

  /**
   * One transaction in which every trigger is silent: nothing is recorded and no stamp moves. The switch is part of the
   * transaction, so neither a failure nor a crash can leave it on.
   */
  _silently<T>(work: () => T): T {
    return this._transaction(() => {
      this.setSyncState('applying', '1')
      const result = work()
      this.setSyncState('applying', '0')
      return result
    })
  }
}

const uploadable = (table: string): string =>
  isSharedTable(table) ? 'shared_id IS NULL' : notDeviceOnly(table, 'key')
