import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { pathToFileURL } from 'node:url'
import Database from 'better-sqlite3'
import { DatabaseManager } from '../../app/database/DatabaseManager.ts'

export type Measure = {
  readonly name: string
  readonly value: number
  readonly unit: string
  /** What the value is held against, and in words what that is. */
  readonly other: number
  readonly otherIs: string
  readonly ratio: number
  readonly limit?: number
}

const NOTE_BYTES = 4000
const WRITES = 400
const SMALL_MB = 1
const LARGE_MB = 100

const noteText = (seed: number): string => `${seed} `.repeat(NOTE_BYTES).slice(0, NOTE_BYTES)

type Subject = { readonly write: (turn: number) => Promise<unknown> | void; readonly times: number[] }

async function openStore(folder: string, megabytes: number): Promise<DatabaseManager> {
  const store = new DatabaseManager({ folder: join(folder, `store-${megabytes}`) })
  await store.init()
  store._transaction(() => {
    for (let id = 0; id < notesIn(megabytes); id += 1) {
      store._run('INSERT INTO notes (id, content) VALUES (?, ?)', [String(id), noteText(id)])
    }
  })
  return store
}

/** The same rows and the same promise to the disk, with nothing around the engine. */
function openBare(folder: string, megabytes: number): Database.Database {
  const db = new Database(join(folder, `bare-${megabytes}.db`))
  for (const setting of ['locking_mode = EXCLUSIVE', 'journal_mode = TRUNCATE', 'synchronous = FULL'])
    db.pragma(setting)
  db.exec('CREATE TABLE notes (id TEXT PRIMARY KEY, content TEXT)')
  const insert = db.prepare('INSERT INTO notes (id, content) VALUES (?, ?)')
  db.transaction(() => {
    for (let id = 0; id < notesIn(megabytes); id += 1) insert.run(String(id), noteText(id))
  })()
  return db
}

const notesIn = (megabytes: number): number => Math.round((megabytes * 1_000_000) / NOTE_BYTES)

/** Spreads the writes over the whole file. */
const noteOf = (turn: number, megabytes: number): string => String((turn * 7919) % notesIn(megabytes))

export const median = (values: readonly number[]): number =>
  values.toSorted((a, b) => a - b)[values.length >> 1] ?? 0

/** What saving one note costs in a small and in a large database. */
export async function benchStore(): Promise<Measure[]> {
  const folder = mkdtempSync(join(tmpdir(), 'pellmora-bench-'))
  const log = console.log
  console.log = () => {}
  try {
    const sizes = [SMALL_MB, LARGE_MB]
    const stores = await Promise.all(sizes.map((size) => openStore(folder, size)))
    const bares = sizes.map((size) => openBare(folder, size))
    const sql = 'UPDATE notes SET content = ? WHERE id = ?'
    const subjects: Subject[] = [
      ...stores.map((store, index) => ({
        write: (turn: number) => store.query(sql, [noteText(turn), noteOf(turn, sizes[index] ?? 1)]),
        times: [],
      })),
      ...bares.map((db, index) => {
        const update = db.prepare(sql)
        return {
          write: (turn: number) => void update.run(noteText(turn), noteOf(turn, sizes[index] ?? 1)),
          times: [],
        }
      }),
    ]
    // Taking turns spreads the disk's moods evenly over all of them.
    for (let turn = 0; turn < WRITES; turn += 1) {
      for (const { write, times } of subjects) {
        const start = performance.now()
        await write(turn)
        times.push(performance.now() - start)
      }
    }
    for (const open of [...stores, ...bares]) open.close()

    const [small = 0, large = 0, bareSmall = 0, bareLarge = 0] = subjects.map(({ times }) => median(times))
    const measure = (name: string, value: number, other: number, otherIs = 'SQLite alone'): Measure => ({
      name,
      value,
      unit: 'ms',
      other,
      otherIs,
      ratio: value / other,
    })
    return [
      measure(`Save a note, ${SMALL_MB} MB of data`, small, bareSmall),
      measure(`Save a note, ${LARGE_MB} MB of data`, large, bareLarge),
      {
        ...measure(
          `Save a note, ${LARGE_MB} MB against ${SMALL_MB} MB`,
          large,
          small,
          `${SMALL_MB} MB of data`,
        ),
        limit: 1.5,
      },
    ]
  } finally {
    console.log = log
    rmSync(folder, { recursive: true, force: true })
  }
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) {
  benchStore().then(console.table, (error: unknown) => {
    console.error(error)
    process.exitCode = 1
  })
}
