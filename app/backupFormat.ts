import { readSync } from 'node:fs'
import Database from 'better-sqlite3'
import type { Song } from '@bridge/appBridge.ts'
import { keptSongSource, settingsKey } from '@bridge/ownSongs.ts'
import { isRecord } from '@bridge/isRecord.ts'
import { eachTable } from './database/backup.ts'
import type { PageValues } from './database/pageValues.ts'
import { RefusedBackup } from './database/refusedBackup.ts'
import * as schema from './database/schema.ts'
import type { StoreEngine } from './database/StoreEngine.ts'
import { BACKUP_TABLES } from './database/tables.ts'
import { JsonPieces } from './jsonPieces.ts'
import type { NewFile } from './wholeFile.ts'

/**
 * A backup file is one JSON record: `app`, `format`, `appVersion`, `createdAt`, `tables` (lists of rows by table) and
 * `local` (texts of page storage by key, where the settings hold the user's own songs as data URLs). The first backups
 * were the bare `tables`. A file may be longer than the longest string, so it is written and read in pieces.
 */
export const APP = 'pellmora'
const FORMAT = 1

type Track = Song & Readonly<Record<string, unknown>>

const isTrack = (value: unknown): value is Track =>
  isRecord(value) && typeof value['id'] === 'string' && typeof value['src'] === 'string'

const parsed = (text: string): unknown => {
  try {
    return JSON.parse(text)
  } catch {
    return null
  }
}

export type Written = { readonly rows: number; readonly missing: readonly string[] }

/** Asks for each song by its id. */
export function* writeBackup(
  file: NewFile,
  store: StoreEngine,
  { appVersion, createdAt, local }: { appVersion: string; createdAt: string; local: PageValues },
): Generator<string, Written, string | null> {
  const head = JSON.stringify({ app: APP, format: FORMAT, appVersion, createdAt })
  file.write(`${head.slice(0, -1)},"tables":{`)
  let total = 0
  const written: string[] = []
  eachTable(store, (table, rows) => {
    const mark = file.mark()
    let count = 0
    try {
      file.write(`${written.length > 0 ? ',' : ''}"${table}":[`)
      for (const row of rows) file.write((count++ ? ',' : '') + JSON.stringify(row))
      file.write(']')
    } catch (error) {
      file.backTo(mark)
      throw error
    }
    written.push(table)
    total += count
  })
  file.write('},"local":{')
  for (const [place, [key, text]] of Object.entries(local).entries()) {
    file.write(`${place > 0 ? ',' : ''}${JSON.stringify(key)}:`)
    if (key === settingsKey) yield* writeSettings(file, text)
    else file.write(JSON.stringify(text))
  }
  file.write('}}')
  return { rows: total, missing: BACKUP_TABLES.filter((table) => !written.includes(table)) }
}

const isOwnSong = (value: unknown): boolean => isTrack(value) && value.src.startsWith(keptSongSource)

/** A song whose file is gone is left out. Without own songs the text stays as it stands. */
function* writeSettings(file: NewFile, text: string): Generator<string, void, string | null> {
  const settings = parsed(text)
  if (!isRecord(settings) || !Array.isArray(settings['playlist']) || !settings['playlist'].some(isOwnSong))
    return file.write(JSON.stringify(text))
  const quoted = (part: string) => JSON.stringify(part).slice(1, -1)
  const { playlist, ...others } = settings
  file.write(`"${quoted(JSON.stringify({ ...others, playlist: [] }).slice(0, -2))}`)
  let isFirst = true
  for (const track of (playlist as unknown[]).filter(isTrack)) {
    const src = isOwnSong(track) ? yield track.id : track.src
    if (src === null) continue
    file.write(quoted((isFirst ? '' : ',') + JSON.stringify({ ...track, src })))
    isFirst = false
  }
  file.write(`${quoted(']}')}"`)
}

const PIECE = 1 << 20

/** Without the invisible mark that some text editors put first. */
export function* textOf(handle: number): Generator<string> {
  const decoder = new TextDecoder()
  const buffer = Buffer.alloc(PIECE)
  for (let at = 0, count = 0; (count = readSync(handle, buffer, 0, PIECE, at)) > 0; at += count)
    yield decoder.decode(buffer.subarray(0, count), { stream: true })
  yield decoder.decode()
}

export type Checked = {
  readonly pageValues: PageValues | null
  /** Of a backup in the earlier format; null for any other. */
  readonly earlierTables: ReadonlySet<string> | null
}

/** Each as "tasks.title". Of a new database, since the user's own may be damaged. */
function ourColumns(): ReadonlySet<string> {
  const db = new Database(':memory:')
  db.exec([schema.FIRST_TABLES, ...Object.values(schema)].join(''))
  const columns = db.prepare<[], string>(
    "SELECT t.name || '.' || c.name FROM sqlite_schema AS t, pragma_table_info(t.name) AS c",
  )
  return new Set(columns.pluck().all())
}

/** Reads a backup twice, each time from the beginning of what `open` answers. */
export class Backup {
  private readonly columns = ourColumns()

  constructor(private readonly open: () => Iterable<string>) {}

  /**
   * Goes through the whole file before anything is touched. Hands out each song; the reply says whether it is kept.
   * Throws what is wrong with the file: for one that is no JSON a `SyntaxError`.
   */
  *check(): Generator<Song, Checked, boolean> {
    const json = new JsonPieces(this.open())
    if (json.kind() !== '{') {
      json.value()
      json.end()
      throw new RefusedBackup('This file is not a Pellmora backup.')
    }
    const marks: Record<string, unknown> = {}
    const tables = new Set<string>()
    let isEarlier = true
    let isForeign = false
    let pageValues: PageValues | null = null
    for (const name of json.members()) {
      if (name === 'tables' && json.kind() === '{') {
        isEarlier = false
        for (const table of json.members()) if (!this.looksOurs(table, json, tables)) isForeign = true
      } else if (name === 'local' && json.kind() === '{') pageValues = yield* readPageValues(json)
      else if (json.kind() !== '[') marks[name] = json.value()
      else if (!this.looksOurs(name, json, tables)) isForeign = true
    }
    json.end()

    const { app = APP, format = FORMAT, ...others } = marks
    if (app !== APP || (isEarlier && Object.keys(others).length > 0) || (isForeign && !('app' in marks)))
      throw new RefusedBackup('This file is not a Pellmora backup.')
    if (typeof format === 'number' && format > FORMAT)
      throw new RefusedBackup(
        'This backup was made by a newer version of Pellmora, which is needed to restore it. Your data was not changed.',
      )
    if (tables.size === 0)
      throw new RefusedBackup('This file is not a Pellmora backup (no known data found).')
    return { pageValues, earlierTables: isEarlier ? tables : null }
  }

  /** Other programs have lists of tasks and notes, too, but most of what their rows hold are no columns of ours. */
  private looksOurs(name: string, json: JsonPieces, tables: Set<string>): boolean {
    if (!BACKUP_TABLES.includes(name)) return true
    tables.add(name)
    if (json.kind() !== '[') return true
    let [known, others] = [0, 0]
    for (const row of json.entries())
      for (const member of isRecord(row) ? Object.keys(row) : [])
        if (this.columns.has(`${name}.${member}`)) known += 1
        else others += 1
    return others === 0 || known > others
  }

  /** In the file's order; the rows have to be read before the next table is asked for. */
  *tables(): Generator<readonly [string, Iterable<unknown>]> {
    const json = new JsonPieces(this.open())
    const listsIn = function* (): Generator<readonly [string, Iterable<unknown>]> {
      for (const name of json.members())
        if (name === 'tables' && json.kind() === '{') yield* listsIn()
        else if (BACKUP_TABLES.includes(name)) yield [name, json.kind() === '[' ? json.entries() : []]
    }
    yield* listsIn()
  }
}

/** The settings come without the songs, which they then name. */
function* readPageValues(json: JsonPieces): Generator<Song, PageValues, boolean> {
  const values: [string, string][] = []
  for (const key of json.members()) {
    if (json.kind() !== '"') continue
    const text = key === settingsKey ? yield* readSettings(json.text()) : String(json.value())
    values.push([key, text])
  }
  return Object.fromEntries(values)
}

/** A text without songs stays as it stands, also one that cannot be read. */
function* readSettings(text: Generator<string>): Generator<Song, string, boolean> {
  let asItStands: string | null = ''
  const pieces = (function* () {
    for (const piece of text) {
      if (asItStands !== null) asItStands += piece
      yield piece
    }
  })()
  const json = new JsonPieces(pieces)
  const settings: [string, unknown][] = []
  try {
    for (const name of json.members()) {
      if (name !== 'playlist' || json.kind() !== '[') {
        settings.push([name, json.value()])
        continue
      }
      const playlist: Track[] = []
      settings.push([name, playlist])
      for (const track of json.entries()) {
        if (!isTrack(track)) continue
        const { id, src } = track
        const isSong = src.startsWith('data:')
        if (isSong) asItStands = null
        if (isSong && !(yield { id, src }))
          throw new RefusedBackup(
            'There is not enough room for the music of this backup. Your data was not changed.',
          )
        playlist.push(isSong ? { ...track, src: keptSongSource + id } : track)
      }
    }
    json.end()
  } catch (error) {
    if (!(error instanceof SyntaxError)) throw error
    for (const _ of pieces);
  }
  return asItStands ?? JSON.stringify(Object.fromEntries(settings))
}
