import { existsSync, renameSync, rmSync } from 'node:fs'
import { basename, join } from 'node:path'
import type { QueryAnswer, Row, Statement, StoreTrouble } from '@bridge/appBridge.ts'
import { APP, Backup } from '../backupFormat.ts'
import {
  eachTable,
  fillTables,
  type ExportedTables,
  type GivenTables,
  type ImportResult,
  type RestoreOptions,
} from './backup.ts'
import { moveAside, moveDatabase, readableRows, troubleOf } from './damage.ts'
import { migrateSchema } from './migrations.ts'
import { FIRST_TABLES } from './schema.ts'
import { ChangeTracking } from './ChangeTracking.ts'
import { GroveCache } from './GroveCache.ts'
import { placeRestored } from './restoredGoals.ts'
import { dropOldCopies, writeSafetyCopy } from './safetyCopies.ts'
import { SharedGoals } from './SharedGoals.ts'
import { StoreEngine } from './StoreEngine.ts'
import { statementKind, touchesOnlyRows } from './sqlText.ts'
import { PRIVATE_TABLE_RE } from './tables.ts'

type Counts = ImportResult['counts']

/**
 * The one local store. `query` is the pages' path to it; the services of the main process call the other operations,
 * which run at once and throw the database's own errors.
 */
export class DatabaseManager extends StoreEngine {
  /** Which rows of this PC have changed, and what another PC has sent. */
  readonly changes = new ChangeTracking(this)
  /** What Grove keeps on this PC. */
  readonly grove = new GroveCache(this)
  readonly sharedGoals = new SharedGoals(this, this.grove)

  initPromise: Promise<true> | null = null
  /** Why the last opening failed; null once it went well. */
  trouble: StoreTrouble | null = null
  /** Whether the last opening found no data, as on a first start. */
  private isFirst = false

  constructor({ folder }: { readonly folder: string }) {
    super(folder)
  }

  /** Opens the store once; a failed opening stays failed. Rejects with `StoreInUseError` beside a running instance. */
  init(): Promise<true> {
    this.initPromise ??= this.open()
    return this.initPromise
  }

  reopen(): Promise<true> {
    this.close()
    this.initPromise = null
    return this.init()
  }

  /**
   * Tries again what has failed: the disk may have room by now, or another program have let go of the file. Where a file
   * has gone since, no new one is made: it would pass for the user's data.
   */
  async opens(): Promise<boolean> {
    if (this.trouble && (this.isFirst || this.hasFile())) await this.reopen().catch(() => {})
    return !this.trouble
  }

  hasFile(): boolean {
    return this.storageInfo().bytes > 0
  }

  /**
   * Puts a new database in the place of one that cannot be used, whose file stays under a name of its own. The new one is
   * filled first, elsewhere: a failure or a kill leaves everything as it was, or the new one in its place.
   */
  async replace(
    fill: (fresh: DatabaseManager) => Counts,
  ): Promise<{ readonly counts: Counts; readonly keptAs: string | null }> {
    this.discardFresh()
    const fresh = new DatabaseManager({ folder: this.freshFolder })
    try {
      await fresh.init()
      const counts = fill(fresh)
      fresh.close()
      this.close()
      const { dbPath } = this.storageInfo()
      const { keptAs, putBack } = moveAside(dbPath, this.trouble)
      try {
        renameSync(fresh.storageInfo().dbPath, dbPath)
        await this.reopen()
      } catch (error) {
        this.close()
        putBack()
        await this.reopen().catch(() => {})
        throw error
      }
      return { counts, keptAs }
    } finally {
      fresh.close()
      this.discardFresh()
    }
  }

  private get freshFolder(): string {
    return join(this.folder, 'new-database')
  }

  private discardFresh(): void {
    rmSync(this.freshFolder, { recursive: true, force: true })
  }

  /** Begins anew with what the damaged file still gives. */
  startAnew(): Promise<{ readonly counts: Counts; readonly keptAs: string | null }> {
    this.close()
    return this.replace((fresh) => {
      const counts: Record<string, number> = {}
      for (const [table, rows] of Object.entries(readableRows(this.storageInfo().dbPath)))
        try {
          Object.assign(counts, fillTables(fresh, [[table, rows]]))
        } catch (error) {
          console.error(`Nothing of ${table} could be taken over:`, error)
        }
      return counts
    })
  }

  private async open(): Promise<true> {
    try {
      const { dbPath } = this.storageInfo()
      const replacement = join(this.freshFolder, basename(dbPath))
      // A kill after the old file was put aside and before the new one took its place.
      if (!this.hasFile() && existsSync(replacement)) moveDatabase(replacement, dbPath)
      this.isFirst = !this.hasFile()
      this.openFile()
      guarded('What a kill has left half filled stays:', () => this.discardFresh())
      console.log(this.isFirst ? 'New database created at:' : 'Database loaded from:', this.dbPath)
      this.createTables()
      this.trouble = null
      return true
    } catch (error) {
      this.close()
      this.trouble = troubleOf(error)
      console.error('Could not initialize database', error)
      throw error
    }
  }

  /** One transaction: an opening that fails leaves the file as the earlier version wrote it. */
  createTables(): void {
    this._transaction(() => {
      this._exec(FIRST_TABLES)
      this.migrate()
    })
  }

  migrate(): void {
    migrateSchema(this)
    guarded('Sync tracking setup failed (the app still works, sync will not):', () =>
      this.changes.setupSyncTracking(),
    )
    guarded('Grove tables setup failed (the app still works, Grove will not):', () =>
      this.grove.setupSocial(),
    )
  }

  async query(sql: string, params: readonly unknown[] = []): Promise<QueryAnswer> {
    await this.opened()
    try {
      return this.runStatement(sql, params)
    } catch (error) {
      console.error('Query error:', error)
      throw error
    }
  }

  /** All of the statements or, when one fails, none. They are for writing rows: what they would read is not answered. */
  async queryTogether(statements: readonly Statement[]): Promise<{ readonly success: true }> {
    await this.opened()
    try {
      this._transaction(() => {
        for (const { sql, params = [], unasked } of statements) {
          // A "rollback" in their middle would let those after it through.
          if (!touchesOnlyRows(sql)) throw new Error('Only changes of rows can be written together.')
          if (unasked) this._unasked(() => this.runStatement(sql, params))
          else this.runStatement(sql, params)
        }
      })
      return { success: true }
    } catch (error) {
      console.error('Query error:', error)
      throw error
    }
  }

  /** Callers go on in a turn of their own, never inside a service's transaction. */
  private async opened(): Promise<void> {
    if (!this.initPromise) throw new Error('Database not initialized')
    await this.initPromise
  }

  private runStatement(sql: string, params: readonly unknown[]): QueryAnswer {
    switch (statementKind(sql)) {
      case 'read':
        return this._all<Row>(sql, params)
      case 'refused':
        throw new Error('Statements that reach other files are not available.')
      case 'ignored':
        return { success: true }
      case 'write':
        this._run(sql, params)
        return { success: true }
    }
  }

  isPrivateSql(sql: unknown): boolean {
    return PRIVATE_TABLE_RE.test(String(sql))
  }

  async exportAll(): Promise<ExportedTables> {
    await this.opened()
    const tables: ExportedTables = {}
    eachTable(this, (table, rows) => void (tables[table] = [...rows]))
    return tables
  }

  importAll(tables: unknown): ImportResult {
    const backup = new Backup(() => [JSON.stringify({ app: APP, tables })])
    backup.check().next()
    return this.importTables(backup.tables())
  }

  /** A restore also when the data cannot be used; their file then is the safety copy. */
  async restore(tables: GivenTables, options?: RestoreOptions): Promise<ImportResult> {
    if (!this.trouble) return this.importTables(tables, options)
    const { counts, keptAs } = await this.replace((fresh) => fresh.fill(tables, options))
    return { counts, safetyCopy: keptAs }
  }

  private importTables(tables: GivenTables, options: RestoreOptions = {}): ImportResult {
    const safetyCopy = writeSafetyCopy(this, options.pageValuesBefore)
    const counts = this.fill(tables, options)
    dropOldCopies(this.folder)
    return { counts, safetyCopy }
  }

  private fill(tables: GivenTables, options?: RestoreOptions): Counts {
    return this._transaction(() => {
      const before = this.sharedGoals.sharedItemIds()
      const counts = fillTables(this, tables, options)
      const brought = this.sharedGoals.sharedItemIds().filter((id) => !before.includes(id))
      placeRestored(this, this.sharedGoals, brought)
      return counts
    })
  }
}

function guarded(message: string, step: () => void): void {
  try {
    step()
  } catch (error) {
    // The transaction around it may be gone.
    if (troubleOf(error) !== 'closed') throw error
    console.error(message, error)
  }
}
