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
import { settingsKey } from '@bridge/ownSongs.ts'
import { flushFolder } from '../wholeFile.ts'
import { PAGE_VALUES_KEY, type PageValues } from './pageValues.ts'
import { RefusedBackup } from './refusedBackup.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { BACKUP_TABLES } from './tables.ts'

/** The data as they were before a restore. The latest copy bears the plain name, and its file's time is when it was made. */
export const SAFETY_COPY_FILE = 'productivity.before-restore.db'
export const SAFETY_COPY_NAME = /^productivity\.before-restore(?:-[\w-]+)?\.db$/

/** The first wrong restore may be found out after the next ones. */
const KEPT = 5
const KEPT_OF_EARLIER = 5
const DAY_MS = 24 * 3_600_000

/**
 * A file that another program holds is not waited for: everything else would wait, too. Opened only for reading, one that
 * a kill has left half written could not be put right.
 */
const inFile = <T>(path: string, work: (file: Database.Database) => T): T => {
  const file = new Database(path, { fileMustExist: true, timeout: 0 })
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

/** Settings that cannot be read name none. */
const SONGS = `SELECT json_extract(track.value, '$.id')
  FROM (SELECT json_extract(value, '$.${settingsKey}') AS text FROM sync_state WHERE key = ?),
    json_each(iif(json_valid(text), text, '{}'), '$.playlist') AS track`

const contentOf = (path: string): Pick<SafetyCopy, 'rows' | 'songs'> =>
  inFile(path, (file) => ({
    rows: tablesIn(file).reduce(
      (sum, table) => sum + (file.prepare(`SELECT count(*) FROM ${table}`).pluck().get() as number),
      0,
    ),
    songs: file.prepare<[string], string>(SONGS).pluck().all(PAGE_VALUES_KEY),
  }))

/** The latest first. One that cannot be read is none. */
export function safetyCopies(folder: string): readonly SafetyCopy[] {
  if (!existsSync(folder)) return []
  return readdirSync(folder)
    .filter((name) => SAFETY_COPY_NAME.test(name))
    .flatMap((file) => {
      try {
        const path = join(folder, file)
        return [{ file, at: statSync(path).mtime.toISOString(), ...contentOf(path) }]
      } catch (error) {
        console.error(`The copy ${file} cannot be read:`, error)
        return []
      }
    })
    .toSorted((one, other) => other.at.localeCompare(one.at))
}

/** Answers its path; null when it could not be written. */
export function writeSafetyCopy(store: StoreEngine, pageValues?: PageValues): string | null {
  const { folder } = store.storageInfo()
  const copy = join(folder, SAFETY_COPY_FILE)
  const partial = `${copy}.tmp`
  try {
    rmSync(partial, { force: true })
    // Copied through the store's own connection; see `openFile` for why it is not copied as a file.
    store._run('VACUUM INTO ?', [partial])
    if (pageValues)
      inFile(partial, (file) =>
        file
          .prepare('INSERT OR REPLACE INTO sync_state (key, value) VALUES (?, ?)')
          .run(PAGE_VALUES_KEY, JSON.stringify(pageValues)),
      )
    flush(partial)
    const made = statSync(copy, { throwIfNoEntry: false })?.mtime.toISOString().replace(/\W/g, '-')
    if (made) renameSync(copy, join(folder, `productivity.before-restore-${made}.db`))
    renameSync(partial, copy)
    flushFolder(folder)
    return copy
  } catch (error) {
    console.error('Could not write safety copy:', error instanceof Error ? error.message : error)
    rmSync(partial, { force: true })
    return null
  }
}

/**
 * Which of the earlier copies, the latest first, have had their time. Before the last ones those stay whose data had been in
 * use the longest, which counts for less with every day. So who looks through many backups finds again what stood there
 * when they began, and not what they only looked at.
 */
export function outlived<Copy extends Pick<SafetyCopy, 'at'>>(earlier: readonly Copy[], now: number): Copy[] {
  const worth = new Map(
    earlier.map((copy, place) => {
      const time = Date.parse(copy.at)
      const before = earlier[place + 1]
      const use = before ? time - Date.parse(before.at) : DAY_MS
      // A clock that was wrong may have left copies of years to come.
      return [copy, use / (DAY_MS + Math.abs(now - time))]
    }),
  )
  return earlier
    .slice(KEPT - 1)
    .toSorted((one, other) => worth.get(other)! - worth.get(one)!)
    .slice(KEPT_OF_EARLIER)
}

/** With the journal that a file may have brought along when it was put aside. */
export function removeCopy(folder: string, file: string): void {
  for (const ending of ['', '-journal']) rmSync(join(folder, file + ending), { force: true })
}

/** Once a restore has gone well: until then the oldest may be the one that is wanted back. */
export function dropOldCopies(folder: string): void {
  const earlier = safetyCopies(folder).filter(({ file }) => file !== SAFETY_COPY_FILE)
  for (const { file } of outlived(earlier, Date.now()))
    try {
      removeCopy(folder, file)
    } catch (error) {
      console.error(`The old copy ${file} stays:`, error)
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
  return inFile(join(folder, name), (file) => {
    const text = file.prepare('SELECT value FROM sync_state WHERE key = ?').pluck().get(PAGE_VALUES_KEY)
    return {
      tables: tablesIn(file).map((table) => [table, file.prepare<[], Row>(`SELECT * FROM ${table}`).all()]),
      pageValues: typeof text === 'string' ? (JSON.parse(text) as PageValues) : null,
    }
  })
}
