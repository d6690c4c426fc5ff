import { createHash } from 'node:crypto'
import { chmodSync, mkdirSync, statSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import type { Row, SqlValue, StorageInfo } from '@bridge/appBridge.ts'
import { sqliteCode } from './sqliteError.ts'
import { isIdentifier, placeholders, tablesWritten, touchesOnlyRows } from './sqlText.ts'
import { PRIVATE_TABLE_RE, SYNC_TABLES, type SyncTable } from './tables.ts'

const DATABASE_FILE = 'productivity.db'

/** How many prepared statements are kept; the pages use a few hundred texts, most of them seldom. */
const STATEMENT_CACHE_SIZE = 200

/** How long an opening waits for an instance that is just closing. */
const LOCK_WAIT_MS = 1000

/** Another process holds the file. */
export class StoreInUseError extends Error {
  readonly code = 'store-in-use'
  constructor(readonly dbPath: string) {
    super('Another program is using this data folder.')
    this.name = 'StoreInUseError'
  }
}

/**
 * JavaScript numbers bind as REAL, which a TEXT column would keep as "5.0". Whole numbers go in as integers, yes/no
 * values as 1 and 0, absent values as NULL.
 */
function bindable(value: unknown): unknown {
  if (typeof value === 'number') return Number.isSafeInteger(value) ? BigInt(value) : value
  if (typeof value === 'boolean') return value ? 1n : 0n
  // The engine would read an object as named parameters and a list as several values.
  if (typeof value === 'object' && value !== null && !Buffer.isBuffer(value)) {
    throw new TypeError('Only texts, numbers and null can be stored.')
  }
  return value === undefined ? null : value
}

/** From others who use this PC. A folder that was there before, or a file that was copied there, lets them read. */
function keepPrivate(path: string, mode: number): void {
  try {
    if (process.platform !== 'win32') chmodSync(path, mode)
  } catch {
    // Not every drive has rights, and a folder may belong to somebody else.
  }
}

/** A file that may not be written is opened for reading without a word, and only a write shows it. */
function expectWritable(db: Database.Database): void {
  try {
    db.exec('BEGIN; PRAGMA user_version = 0')
  } finally {
    if (db.inTransaction) db.exec('ROLLBACK')
  }
}

/** `recorded` are the tables with changes of this PC's own; the others only took over what came from elsewhere. */
export type DataChange = { readonly tables: readonly string[]; readonly recorded: readonly string[] }

/**
 * One connection to the one database file. A statement is on disk when it returns; a group of statements is when its
 * `_transaction` returns.
 */
export class StoreEngine {
  db: Database.Database | null = null
  dbPath: string | null = null
  private readonly statements = new Map<string, Database.Statement<unknown[], Row>>()

  private readonly listeners = new Set<(change: DataChange) => void>()
  private readonly changed = new Set<string>()
  private readonly recorded = new Set<string>()
  private silent = false
  /** By table, the number of its last write since the start; under the empty name that of the opening. */
  private readonly lastWrites = new Map<string, number>()
  private writes = 0

  constructor(protected readonly folder: string) {}

  /**
   * The exclusive lock makes this the only process on the file and goes with the process, however that ends.
   * Trap: opening and closing the file by other means in this process (`readFile`, `copyFile`) drops the lock on POSIX
   * systems. Copy the database with `VACUUM INTO`.
   */
  protected openFile(): void {
    mkdirSync(this.folder, { recursive: true })
    const dbPath = join(this.folder, DATABASE_FILE)
    this.dbPath = dbPath
    const db = new Database(dbPath, { timeout: LOCK_WAIT_MS })
    keepPrivate(this.folder, 0o700)
    keepPrivate(dbPath, 0o600)
    try {
      db.pragma('locking_mode = EXCLUSIVE')
      db.exec('BEGIN EXCLUSIVE; COMMIT')
      // An emptied journal keeps no private text on disk, and its truncation is synced, so a finished write survives a
      // power cut without a sync of the folder.
      db.pragma('journal_mode = TRUNCATE')
      expectWritable(db)
      db.pragma('synchronous = FULL')
      db.pragma('secure_delete = ON')
      db.pragma('temp_store = MEMORY')
      // The schema only declares its references, and the change-tracking triggers count on not firing themselves.
      db.pragma('foreign_keys = OFF')
      db.pragma('recursive_triggers = OFF')
    } catch (error) {
      db.close()
      const code = sqliteCode(error)
      throw code.startsWith('SQLITE_BUSY') ? new StoreInUseError(dbPath) : error
    }
    this.lastWrites.clear()
    this.lastWrites.set('', (this.writes += 1))
    // What the pages' statements can use beside SQLite's own functions.
    db.function('last_writes', () => JSON.stringify(Object.fromEntries(this.lastWrites)))
    db.function('sha256', { deterministic: true }, (text) =>
      createHash('sha256').update(String(text)).digest('hex'),
    )
    this.db = db
  }

  protected get connection(): Database.Database {
    if (!this.db) throw new Error('Database not initialized')
    return this.db
  }

  /** Promises that every finished write is on disk. Full sync has already seen to that, so nothing is left to do. */
  save(): void {}

  storageInfo(): StorageInfo {
    const dbPath = this.dbPath ?? join(this.folder, DATABASE_FILE)
    let bytes = 0
    try {
      bytes = statSync(dbPath).size
    } catch {
      // No file yet.
    }
    return { bytes, dbPath, folder: this.folder }
  }

  private statement(sql: string): Database.Statement<unknown[], Row> {
    const known = this.statements.get(sql)
    if (known) {
      this.statements.delete(sql)
      this.statements.set(sql, known)
      return known
    }
    const statement = this.connection.prepare<unknown[], Row>(sql)
    if (!touchesOnlyRows(sql)) {
      this.statements.clear()
      return statement
    }
    this.statements.set(sql, statement)
    if (this.statements.size > STATEMENT_CACHE_SIZE) {
      const oldest = this.statements.keys().next().value
      if (oldest !== undefined) this.statements.delete(oldest)
    }
    return statement
  }

  _all<T = Row>(sql: string, params: readonly unknown[] = []): T[] {
    return this.statement(sql).all(...params.map(bindable)) as T[]
  }

  /** Row by row, for what is too long to be held whole. The store does nothing else until the last one. */
  _each(sql: string): IterableIterator<Row> {
    return this.connection.prepare<[], Row>(sql).iterate()
  }

  _get<T = Row>(sql: string, params: readonly unknown[] = []): T | null {
    return (this.statement(sql).get(...params.map(bindable)) as T | undefined) ?? null
  }

  /** Runs one statement to its end; answers how many rows it changed, without those that triggers changed. */
  _run(sql: string, params: readonly unknown[] = []): number {
    const statement = this.statement(sql)
    const changes = statement.reader
      ? statement.all(...params.map(bindable)).length
      : statement.run(...params.map(bindable)).changes
    if (changes > 0) this.noteChanged(tablesWritten(sql))
    return changes
  }

  /** Hears of every change of rows, whoever made it; changes of one turn come together. Answers how to stop. */
  onChanged(listener: (change: DataChange) => void): () => void {
    this.listeners.add(listener)
    return () => this.listeners.delete(listener)
  }

  /** Told in the next turn: by then the transaction around the statement has ended. */
  private noteChanged(tables: readonly string[]): void {
    for (const table of tables) {
      this.lastWrites.set(table, (this.writes += 1))
      if (PRIVATE_TABLE_RE.test(table)) continue
      if (this.changed.size === 0) setImmediate(() => this.tellChanged())
      this.changed.add(table)
      if (!this.silent) this.recorded.add(table)
    }
  }

  private tellChanged(): void {
    const change = { tables: [...this.changed], recorded: [...this.recorded] }
    this.changed.clear()
    this.recorded.clear()
    for (const listener of this.listeners) listener(change)
  }

  /** Runs a text of several schema statements. */
  _exec(sql: string): void {
    this.statements.clear()
    this.connection.exec(sql)
  }

  /** All or nothing, in one write to the disk. May be nested: an inner failure takes back only the inner part. */
  _transaction<T>(work: () => T): T {
    return this.connection.transaction(work)()
  }

  _isoNow(): string {
    return new Date().toISOString()
  }

  _cols(table: string): string[] {
    return this._all<{ name: string }>('SELECT name FROM pragma_table_info(?)', [table]).map(
      ({ name }) => name,
    )
  }

  _syncTable(table: string): SyncTable {
    const entry = SYNC_TABLES.find(({ name }) => name === table)
    if (!entry) throw new Error(`Not a synced table: ${table}`)
    return entry
  }

  /** Members whose names are no plain identifiers are left out: they would become part of the SQL text. */
  _insertRow(table: string, row: Readonly<Record<string, SqlValue | undefined>>): void {
    const columns = Object.keys(row).filter(isIdentifier)
    this._run(
      `INSERT INTO ${table} (${columns.join(', ')}) VALUES (${placeholders(columns.length)})`,
      columns.map((column) => row[column]),
    )
  }

  /**
   * Writes the given columns over the row with the same key, or inserts the row. The update comes first: an upsert
   * refuses a row that lacks a required column even where the stored row has it.
   */
  _upsert(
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

  /**
   * One transaction in which every trigger is silent: nothing is recorded and no stamp moves. The switch is part of the
   * transaction, so neither a failure nor a crash can leave it on.
   */
  _silently<T>(work: () => T): T {
    if (this.silent) return this._transaction(work)
    return this._transaction(() => {
      this.silent = true
      try {
        this.setSyncState('applying', '1')
        const result = work()
        this.setSyncState('applying', '0')
        return result
      } finally {
        this.silent = false
      }
    })
  }

  /** For writes that nobody asked for, within a transaction: so a failure cannot leave the triggers' switch on. */
  _unasked(work: () => void): void {
    this.setSyncState('unasked', '1')
    work()
    this.setSyncState('unasked', '0')
  }

  getSyncState(key: string): string | null {
    return (
      this._get<{ value: string | null }>('SELECT value FROM sync_state WHERE key = ?', [key])?.value ?? null
    )
  }

  setSyncState(key: string, value: unknown): void {
    const text = value === undefined || value === null ? null : String(value)
    this._run('INSERT OR REPLACE INTO sync_state (key, value) VALUES (?, ?)', [key, text])
  }

  /** Runs a data migration once in the life of the database. A failed one leaves nothing and is tried again. */
  runOnce(id: string, fn: () => void): void {
    if (this._get('SELECT id FROM app_migrations WHERE id = ?', [id])) return
    try {
      this._transaction(() => {
        fn()
        this._run('INSERT INTO app_migrations (id, ran_at) VALUES (?, ?)', [id, this._isoNow()])
      })
    } catch (error) {
      console.error(`Migration ${id} failed:`, error)
    }
  }

  /** Closes the file and gives up its lock. Nothing needs this to keep data safe. */
  close(): void {
    this.statements.clear()
    this.db?.close()
    this.db = null
  }
}
