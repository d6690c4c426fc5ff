/*
 * Brings a store into each state in which it cannot be opened and checks which data survive the
 * way out. The helpers build a damaged file or one locked by another connection, let `init` fail
 * and hand over the manager with its `trouble` set. The tests then go on through `restore`,
 * `startAnew`, `reopen` or the functions that serve the dialogs, and look at both the rows and the
 * files left in the folder. Throughout, a file may give way only when its replacement is complete,
 * and sound data are never dropped without a copy.
 */
import {
  chmodSync,
  mkdirSync,
  readdirSync,
  readFileSync,
  renameSync,
  rmSync,
  statSync,
  utimesSync,
  writeFileSync,
} from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { expect, test, vi } from 'vitest'
import { recoverStore, restoreData } from '../backupFiles.ts'
import type { Shell } from '../shell/Shell.ts'
import { DatabaseManager } from './DatabaseManager.ts'
import { readSafetyCopy, safetyCopies } from './safetyCopies.ts'
import { openStore, testFolder } from './testStore.ts'

/** A store whose file is overwritten from this part of it to its end, opened in vain. */
async function damagedStore(part: number): Promise<{ store: DatabaseManager; folder: string; file: Buffer }> {
  vi.spyOn(console, 'error').mockReturnValue()
  const folder = testFolder()
  const before = await openStore(folder)
  await before.query("INSERT INTO tasks (id, title, created_at) VALUES ('t', 'Water the fern', 'c')")
  // 200 notes of 3,500 characters each make some 700 kB, so a file spoiled from 70 % on still has
  // many whole notes in front of the damage.
  for (let index = 0; index < 200; index++)
    await before.query('INSERT INTO notes (id, title, content) VALUES (?, ?, ?)', [
      `n${index}`,
      'Tea',
      'leaf '.repeat(700),
    ])
  before.close()
  const path = join(folder, 'productivity.db')
  const file = readFileSync(path)
  // A part of 0 overwrites everything, the header included, so no row can be read; 0.7 leaves the
  // first seven tenths as they were.
  file.fill(0xa5, Math.floor(file.length * part))
  writeFileSync(path, file)
  const store = new DatabaseManager({ folder })
  await expect(store.init()).rejects.toThrow()
  expect(store.trouble).toBe('damaged')
  return { store, folder, file }
}

const keptFiles = (folder: string) =>
  readdirSync(folder).filter((name) => name.startsWith('productivity.damaged-'))

test('a backup takes the place of a damaged file, which is kept', async () => {
  const { store, folder, file } = await damagedStore(0)
  // The backup is refused for its content while the damaged file still stands untouched under its
  // own name, so the person can try another backup.
  await expect(store.restore(Object.entries({ notes: [{ id: 'a' }, { id: 'a' }] }))).rejects.toThrow(
    'the same entry twice',
  )
  expect([store.trouble, keptFiles(folder)]).toEqual(['damaged', []])
  expect(readFileSync(join(folder, 'productivity.db')).equals(file)).toBe(true)
  // So a kill in the middle leaves no empty database in its place.
  const during = function* () {
    // The rows are drawn one by one, so this line runs in the middle of the restore and sees the
    // folder as a kill would leave it then.
    expect(readFileSync(join(folder, 'productivity.db')).equals(file)).toBe(true)
    yield { id: 'a' }
    throw new Error('The file ends here.')
  }
  await expect(store.restore([['notes', during()]])).rejects.toThrow('could not be restored')

  const { counts, safetyCopy } = await store.restore(Object.entries({ notes: [{ id: 'a', title: 'Back' }] }))
  expect([counts, store.trouble]).toEqual([{ notes: 1 }, null])
  // The way back is the damaged file itself, byte for byte, not an export of what could be read
  // from it.
  expect(readFileSync(safetyCopy!).equals(file)).toBe(true)
  expect(await store.query('SELECT title FROM notes')).toEqual([{ title: 'Back' }])
  expect(readdirSync(folder)).not.toContain('new-database')
  store.close()
})

test('a new beginning takes over what a half-damaged file still gives', async () => {
  const { store, folder } = await damagedStore(0.7)
  const { counts } = await store.startAnew()
  // Each table is read up to its first unreadable row, so the number of notes depends on where the
  // damage begins; the single task, written before them, must come through.
  expect(counts['notes']).toBeGreaterThan(10)
  expect(counts['tasks']).toBe(1)
  expect([store.trouble, keptFiles(folder).length]).toEqual([null, 1])
  expect(store._get('PRAGMA integrity_check')).toEqual({ integrity_check: 'ok' })
  store.close()
})

test('a kill after the old file was put aside, and before the new one took its place, leaves no empty database', async () => {
  const folder = testFolder()
  // Builds a finished database in the subfolder and none in the folder itself, which is the state
  // between the two renames. The next opening has to move it up instead of starting an empty
  // store.
  const fresh = await openStore(join(folder, 'new-database'))
  await fresh.query("INSERT INTO notes (id, title) VALUES ('n', 'Back')")
  fresh.close()
  const store = await openStore(folder)
  expect(await store.query('SELECT title FROM notes')).toEqual([{ title: 'Back' }])
  expect(readdirSync(folder)).not.toContain('new-database')
})

/** A store with one note, opened in vain while another program held its file. */
async function heldStore() {
  vi.spyOn(console, 'error').mockReturnValue()
  const folder = testFolder()
  const before = await openStore(folder)
  await before.query("INSERT INTO notes (id, title) VALUES ('n', 'Mine')")
  before.close()
  // Dates the file to 1970, so a safety copy that kept this time would fail the check that it is
  // less than an hour old.
  utimesSync(join(folder, 'productivity.db'), 0, 0)
  const holder = new Database(join(folder, 'productivity.db'))
  // The exclusive lock keeps other connections from reading, so the opening fails though the data
  // are sound. That counts as `closed`, not `damaged`, and decides under which name the file is
  // kept.
  holder.exec('BEGIN EXCLUSIVE')
  const store = new DatabaseManager({ folder })
  await expect(store.init()).rejects.toThrow()
  expect(store.trouble).toBe('closed')
  return { store, folder, holder }
}

test.each(['has let go', 'still holds it'])(
  'a restore leaves a way back to sound data when the program that held them %s',
  async (now) => {
    const { store, folder, holder } = await heldStore()
    // In one case the old data can be read again by the time of the restore, in the other the lock
    // is still there; both must end with the same kind of copy. Closing the holder once more
    // further down does nothing.
    if (now === 'has let go') holder.close()
    const { safetyCopy } = await store.restore(Object.entries({ notes: [{ id: 'a', title: 'Old' }] }))
    holder.close()
    expect(await store.query('SELECT title FROM notes')).toEqual([{ title: 'Old' }])
    expect(keptFiles(folder)).toEqual([])
    const [copy] = safetyCopies(folder)
    expect(join(folder, copy!.file)).toBe(safetyCopy)
    expect(Date.parse(copy!.at)).toBeGreaterThan(Date.now() - 3_600_000)
    // The copy has to be readable and hold the old note; a file that merely exists would be no way
    // back.
    expect(new Map(readSafetyCopy(folder, copy!.file).tables).get('notes')).toMatchObject([{ title: 'Mine' }])
    store.close()
  },
)

/** Chosen from `folder` after `meanwhile`, in place of data that could not be opened. */
async function restoreChosen(store: DatabaseManager, folder: string, meanwhile = () => {}) {
  mkdirSync(folder, { recursive: true })
  const path = join(folder, 'backup.json')
  writeFileSync(path, JSON.stringify({ tables: { notes: [{ id: 'a', title: 'Old' }] } }))
  // `meanwhile` runs before the path is handed over, so the state of the files changes after the
  // restore was begun and before it has a backup to work with.
  const openDialog = async () => (meanwhile(), path)
  return (await restoreData({ openDialog } as unknown as Shell, store, null).next()).value
}

test.each(['before it is chosen', 'while it is being chosen'])(
  'a backup replaces no data that can be opened again %s',
  async (when) => {
    const { store, folder, holder } = await heldStore()
    if (when === 'before it is chosen') holder.close()
    // The person's own data win over the chosen backup: nothing is restored, and the store is open
    // with them. The second case needs another try at opening after the dialog, since the lock is
    // still held when the dialog opens.
    expect(await restoreChosen(store, folder, () => void holder.close())).toEqual({
      restored: false,
      opened: true,
    })
    expect([safetyCopies(folder), await store.query('SELECT title FROM notes')]).toEqual([
      [],
      [{ title: 'Mine' }],
    ])
    store.close()
  },
)

test.each(['before it is chosen', 'while it is being chosen'])(
  'a backup is restored when the damaged file is moved away %s',
  async (when) => {
    const { store, folder } = await damagedStore(0)
    const moveAway = () => renameSync(join(folder, 'productivity.db'), join(folder, 'mine.db'))
    const isBefore = when === 'before it is chosen'
    if (isBefore) moveAway()
    // With the damaged file gone there is nothing to put aside, hence no safety copy; the restore
    // itself must still go through.
    expect(await restoreChosen(store, folder, isBefore ? undefined : moveAway)).toMatchObject({
      restored: true,
      rows: 1,
      safetyCopy: null,
    })
    expect(await store.query('SELECT title FROM notes')).toEqual([{ title: 'Old' }])
    store.close()
  },
)

test('data that are gone when they are tried again are not taken for new ones, until somebody begins anew', async () => {
  const { store, folder, holder } = await heldStore()
  holder.close()
  renameSync(join(folder, 'productivity.db'), join(folder, 'mine.db'))
  // Without the wish to begin anew, a missing file is an error and no empty store is made.
  // Otherwise the file that is moved back next would find its place taken.
  expect(await recoverStore(store, false)).toMatchObject({ opened: false })
  renameSync(join(folder, 'mine.db'), join(folder, 'productivity.db'))
  expect(await recoverStore(store, false)).toMatchObject({ opened: true })
  expect(await store.query('SELECT title FROM notes')).toEqual([{ title: 'Mine' }])
  store.close()

  const damaged = await damagedStore(0)
  renameSync(join(damaged.folder, 'productivity.db'), join(damaged.folder, 'mine.db'))
  // Here the wish is given, so the missing file leads to a new store; `keptAs` is null because no
  // file was there to keep.
  expect(await recoverStore(damaged.store, true)).toEqual({ opened: true, rows: 0, keptAs: null })
  damaged.store.close()
})

test('whoever begins anew once their sound data can be opened again just has them', async () => {
  const { store, folder, holder } = await heldStore()
  holder.close()
  // The same answer as for an empty beginning, but the note is still there: `rows` counts what was
  // taken over from a file put aside, and none was.
  expect(await recoverStore(store, true)).toEqual({ opened: true, rows: 0, keptAs: null })
  expect([keptFiles(folder), await store.query('SELECT title FROM notes')]).toEqual([[], [{ title: 'Mine' }]])
  store.close()
})

/** Root may write everywhere, so the store is opened as somebody else. */
async function asAnybody<T>(work: () => Promise<T>): Promise<T> {
  const isRoot = process.getuid?.() === 0
  // Changes only the effective user, so the process may become root again in `finally`. The change
  // holds for the whole process, so nothing else should run beside `work`.
  if (isRoot) process.seteuid!(65_534)
  try {
    return await work()
  } finally {
    if (isRoot) process.seteuid!(0)
  }
}

test('an opening that fails half way leaves nothing open, so that sync and Grove do not start on it', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const folder = testFolder()
  const before = await openStore(folder)
  // A view in the place of `tasks` lets the file open but makes a later step of the opening fail.
  before._exec('DROP TABLE tasks; CREATE VIEW tasks AS SELECT 1 AS id')
  before.close()
  const store = new DatabaseManager({ folder })
  await expect(store.init()).rejects.toThrow()
  expect(store.trouble).toBe('closed')
  expect(() => store.getSyncState('device_id')).toThrow('not initialized')
  await expect(store.query('SELECT 1')).rejects.toThrow()
})

test('a disk that is found full in the middle of the opening is named', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const store = new DatabaseManager({ folder: testFolder() })
  // Throws from a step inside the opening, with the code that `troubleOf` turns into `full`;
  // without that code the answer would be `closed`.
  vi.spyOn(store.changes, 'setupSyncTracking').mockImplementation(() => {
    throw Object.assign(new Error('database or disk is full'), { code: 'SQLITE_FULL' })
  })
  await expect(store.init()).rejects.toThrow('disk is full')
  expect(store.trouble).toBe('full')
})

test.each(['is tried again', 'gets a backup'])(
  'a first start that could not make its file begins when it can, and %s',
  async (what) => {
    vi.spyOn(console, 'error').mockReturnValue()
    const folder = join(testFolder(), 'data')
    // A plain file where the folder should be keeps the store from creating its database, so this
    // first start never had any data to protect.
    writeFileSync(folder, 'in the way')
    const store = new DatabaseManager({ folder })
    await expect(store.init()).rejects.toThrow()
    rmSync(folder)
    if (what === 'is tried again') expect(await recoverStore(store, false)).toMatchObject({ opened: true })
    else expect(await restoreChosen(store, folder)).toMatchObject({ restored: true, rows: 1 })
    store.close()
  },
)

test.skipIf(process.platform === 'win32')(
  'a file that may not be written is not taken for an open one',
  async () => {
    vi.spyOn(console, 'error').mockReturnValue()
    const folder = testFolder()
    const before = await openStore(folder)
    await before.query("INSERT INTO notes (id, title) VALUES ('n', 'Here')")
    before.close()
    // Nobody else on this PC can read it, whatever the folder's rights were.
    expect([folder, join(folder, 'productivity.db')].map((path) => statSync(path).mode & 0o077)).toEqual([
      0, 0,
    ])
    // Neither the file nor its folder can be written, so no journal can be made either. Reading
    // would still work, which is why a successful read alone must not count as open.
    chmodSync(folder, 0o555)
    chmodSync(join(folder, 'productivity.db'), 0o444)
    const store = new DatabaseManager({ folder })
    await asAnybody(() => expect(store.init()).rejects.toThrow())
    expect(store.trouble).toBe('closed')

    chmodSync(folder, 0o755)
    chmodSync(join(folder, 'productivity.db'), 0o644)
    // The same manager recovers once the rights are back; `trouble` returns to null and the note
    // is there.
    await store.reopen()
    expect([store.trouble, await store.query('SELECT title FROM notes')]).toEqual([null, [{ title: 'Here' }]])
    store.close()
  },
)
