import {
  closeSync,
  existsSync,
  fsyncSync,
  openSync,
  readdirSync,
  renameSync,
  rmSync,
  statSync,
} from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import type { Row, SafetyCopy } from '@bridge/appBridge.ts'
import { flushFolder } from '../wholeFile.ts'
import { PAGE_VALUES_KEY, type PageValues } from './pageValues.ts'
import { RefusedBackup } from './refusedBackup.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { BACKUP_TABLES } from './tables.ts'

/**
 * The data as they were before a restore. The latest copy bears the plain name. An earlier one goes only when the later
 * one holds at least as many rows: after a wrong restore, the next one would otherwise replace all that there was.
 */
export const SAFETY_COPY_FILE = 'productivity.before-restore.db'
export const SAFETY_COPY_NAME = /^productivity\.before-restore(?:-[\w-]+)?\.db$/

const inFile = <T>(path: string, options: Database.Options, work: (file: Database.Database) => T): T => {
  const file = new Database(path, { fileMustExist: true, ...options })
  try {
    return work(file)
  } finally {
    file.close()
  }
}

const tablesIn = (file: Database.Database): readonly string[] => {
  const present = file.prepare("SELECT name FROM sqlite_schema WHERE type = 'table'").pluck().all()
  return BACKUP_TABLES.filter((table) => present.includes(table))
}

const countRows = (path: string): number =>
  inFile(path, { readonly: true }, (file) =>
    tablesIn(file).reduce(
      (sum, table) => sum + (file.prepare(`SELECT count(*) FROM ${table}`).pluck().get() as number),
      0,
    ),
  )

/** The latest first. One that cannot be read is none. */
export function safetyCopies(folder: string): readonly SafetyCopy[] {
  if (!existsSync(folder)) return []
  return readdirSync(folder)
    .filter((name) => SAFETY_COPY_NAME.test(name))
    .flatMap((file) => {
      try {
        const path = join(folder, file)
        return [{ file, at: statSync(path).mtime.toISOString(), rows: countRows(path) }]
      } catch (error) {
        console.error(`The copy ${file} cannot be read:`, error)
        return []
      }
    })
    .toSorted((one, other) => other.at.localeCompare(one.at))
}

/** Answers its path; null when it could not be written. The copy that is being restored stays whatever it holds. */
export function writeSafetyCopy(
  store: StoreEngine,
  pageValues?: PageValues,
  restored?: string,
): string | null {
  const { folder } = store.storageInfo()
  const copy = join(folder, SAFETY_COPY_FILE)
  const partial = `${copy}.tmp`
  try {
    rmSync(partial, { force: true })
    // Copied through the store's own connection; see `openFile` for why it is not copied as a file.
    store._run('VACUUM INTO ?', [partial])
    if (pageValues)
      inFile(partial, {}, (file) =>
        file
          .prepare('INSERT OR REPLACE INTO sync_state (key, value) VALUES (?, ?)')
          .run(PAGE_VALUES_KEY, JSON.stringify(pageValues)),
      )
    flush(partial)
    makeRoom(folder, countRows(partial), restored)
    renameSync(partial, copy)
    flushFolder(folder)
    return copy
  } catch (error) {
    console.error('Could not write safety copy:', error instanceof Error ? error.message : error)
    rmSync(partial, { force: true })
    return null
  }
}

function makeRoom(folder: string, rows: number, restored?: string): void {
  for (const earlier of safetyCopies(folder)) {
    const time = earlier.at.replace(/\W/g, '-')
    if (earlier.rows <= rows && earlier.file !== restored) rmSync(join(folder, earlier.file))
    else if (earlier.file === SAFETY_COPY_FILE)
      renameSync(join(folder, earlier.file), join(folder, `productivity.before-restore-${time}.db`))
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

export type ReadCopy = {
  readonly tables: readonly (readonly [string, readonly Row[]])[]
  readonly pageValues: PageValues | null
}

export function readSafetyCopy(folder: string, name: string): ReadCopy {
  if (!SAFETY_COPY_NAME.test(name)) throw new RefusedBackup('There is no such copy.')
  return inFile(join(folder, name), { readonly: true }, (file) => {
    const text = file.prepare('SELECT value FROM sync_state WHERE key = ?').pluck().get(PAGE_VALUES_KEY)
    return {
      tables: tablesIn(file).map((table) => [table, file.prepare<[], Row>(`SELECT * FROM ${table}`).all()]),
      pageValues: typeof text === 'string' ? (JSON.parse(text) as PageValues) : null,
    }
  })
}
