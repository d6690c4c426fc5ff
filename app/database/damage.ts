import { existsSync, renameSync, rmSync, statSync, utimesSync } from 'node:fs'
import { dirname, join } from 'node:path'
import Database from 'better-sqlite3'
import type { Row, StoreTrouble } from '@bridge/appBridge.ts'
import { flushFolder } from '../wholeFile.ts'
import type { ExportedTables } from './backup.ts'
import { BACKUP_TABLES } from './tables.ts'

export function troubleOf(error: unknown): StoreTrouble {
  const code = String((error as NodeJS.ErrnoException).code)
  if (/^SQLITE_(CORRUPT|NOTADB)/.test(code)) return 'damaged'
  return /^(SQLITE_FULL|ENOSPC|EDQUOT)$/.test(code) ? 'full' : 'closed'
}

/** Without its journal a file that was being written could not be put right by anybody. */
const companions = ['', '-journal']

export function moveDatabase(from: string, to: string): void {
  for (const ending of companions)
    if (statSync(from + ending, { throwIfNoEntry: false })?.size) renameSync(from + ending, to + ending)
  flushFolder(dirname(to))
}

/**
 * Gives a database file that cannot be used a name that says so; one that is sound is offered as the copy from before a
 * restore. Answers that name, or null where there was no file, and the way back.
 */
export function moveAside(
  path: string,
  trouble: StoreTrouble | null,
): { readonly keptAs: string | null; putBack(): void } {
  const now = new Date()
  const time = now.toISOString().slice(0, 19).replaceAll(':', '-')
  const what = trouble === 'damaged' ? 'damaged' : 'before-restore'
  const keptAs = join(dirname(path), `productivity.${what}-${time}.db`)
  moveDatabase(path, keptAs)
  try {
    // A copy is listed under its file's time.
    utimesSync(keptAs, now, now)
  } catch {
    // It may belong to somebody else.
  }
  return {
    keptAs: existsSync(keptAs) ? keptAs : null,
    putBack() {
      for (const ending of companions) rmSync(path + ending, { force: true })
      moveDatabase(keptAs, path)
    },
  }
}

/** What a damaged file still gives: each table up to its first unreadable row. */
export function readableRows(path: string): ExportedTables {
  const tables: ExportedTables = {}
  let db: Database.Database
  try {
    db = new Database(path, { readonly: true, timeout: 0 })
  } catch {
    return tables
  }
  for (const table of BACKUP_TABLES) {
    const rows: Row[] = []
    try {
      for (const row of db.prepare<[], Row>(`SELECT * FROM ${table}`).iterate()) rows.push(row)
    } catch {
      // The rows before it are worth keeping.
    }
    if (rows.length > 0) tables[table] = rows
  }
  db.close()
  return tables
}
