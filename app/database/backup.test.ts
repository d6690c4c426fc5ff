/*
 * Runs backups and restores against real stores in test folders and reads the outcome back from
 * tables, files and logged errors. Data leaves by `exportAll`, passes through JSON and returns by
 * `importAll`, which replaces the given tables and tries to make a safety copy of what was there
 * before. Some tests first set keys of `sync_state`, because these decide whether restored rows
 * get new stamps and whether shared goals are held. No store is shared between tests, so their
 * order does not matter.
 */
import { mkdirSync, readdirSync, readFileSync, statSync, writeFileSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { expect, test, vi } from 'vitest'
import { writeWholeFile } from '../wholeFile.ts'
import { BACKUP_TABLES, SYNC_TABLES } from './tables.ts'
import { openStore, testFolder } from './testStore.ts'

/**
 * Lies before any run of the tests, so a row that kept this stamp can be told from one stamped by
 * the restore.
 */
const OLD = '2020-01-01T00:00:00.000Z'

test('a backup and sync take every table of the schema but the bookkeeping of this PC', async () => {
  const store = await openStore()
  const exported = await store.exportAll()
  const tables = store._all<{ name: string }>(
    "SELECT name FROM sqlite_schema WHERE type = 'table' AND name NOT LIKE 'sqlite%' ORDER BY name",
  )
  // The list is exact: a table added to the schema fails here until it is either exported or named
  // as an exception.
  expect(tables.map(({ name }) => name).filter((name) => !(name in exported))).toEqual([
    'app_migrations',
    'shared_outbox',
    'social_cache',
    'social_queue',
    // Nothing writes to it.
    'subtasks',
    'sync_outbox',
    'sync_state',
  ])
  // A restore that stamps rows finds their keys through `_syncTable`, which throws for a table
  // outside `SYNC_TABLES`, so both lists must name the same tables.
  expect(SYNC_TABLES.map(({ name }) => name).toSorted()).toEqual(BACKUP_TABLES.toSorted())
})

test('a backup goes through a real file into another store', async () => {
  const folder = testFolder()
  const first = await openStore()
  await first.query('INSERT INTO notes (id, title, content, updated_at) VALUES (?, ?, ?, ?)', [
    'n',
    'ß “”',
    '<p>🌱</p>',
    OLD,
  ])
  await first.query("INSERT INTO app_meta (key, value) VALUES ('onboarding', 'done')")
  const exported = await first.exportAll()
  const file = join(folder, 'backup.json')
  await writeWholeFile(file, JSON.stringify(exported))
  // Others who use the machine may not read it.
  expect(statSync(file).mode & 0o077).toBe(0)

  const second = await openStore()
  // Not in the backup, so it has to disappear: a restore replaces a table instead of merging into
  // it.
  await second.query("INSERT INTO notes (id, title) VALUES ('other', 'goes')")
  const tables = JSON.parse(readFileSync(file, 'utf8')) as unknown
  expect(second.importAll(tables).counts).toMatchObject({ notes: 1, app_meta: 1, tasks: 0 })
  // Equality covers `updated_at` too: with sync off, `fillTables` has no stamp to give and the
  // note keeps `OLD`.
  expect(await second.exportAll()).toEqual(exported)
  second.importAll(tables)
  expect(await second.exportAll()).toEqual(exported)
})

test('the safety copy holds the data from before the restore', async () => {
  const folder = testFolder()
  const store = await openStore(folder)
  await store.query("INSERT INTO notes (id, title) VALUES ('n', 'before')")
  // An empty list still counts as a given table and empties `notes`, which leaves the old row in
  // the copy alone.
  const { safetyCopy } = store.importAll({ notes: [] })
  expect(safetyCopy).toBe(join(folder, 'productivity.before-restore.db'))
  const copy = new Database(safetyCopy ?? '', { readonly: true })
  expect(copy.prepare('SELECT title FROM notes').all()).toEqual([{ title: 'before' }])
  copy.close()
  expect(readdirSync(folder).filter((name) => name.endsWith('.tmp'))).toEqual([])
})

test('a safety copy that cannot be written is not named', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const store = await openStore()
  // No copy can be made within a transaction.
  const answer = store._transaction(() => store.importAll({ notes: [{ id: 'n' }] }))
  // The restore goes through without its copy, and null tells the caller that there is no file to
  // point to.
  expect(answer).toEqual({ counts: { notes: 1 }, safetyCopy: null })
})

test('a file is taken by its known tables, columns and rows', async () => {
  const store = await openStore()
  await store.query("INSERT INTO labels (id, name) VALUES ('a', 'A')")
  await store.query("INSERT INTO stickers (id, src) VALUES ('s', 'x')")
  // `JSON.parse` makes `__proto__` an own member, where an object literal would set the prototype.
  // Of the three notes, the first keeps just its `id`, the second has no known column and the
  // third is no object, hence the count of 1.
  const tables = JSON.parse(
    `{"__proto__": {"tasks": []}, "sync_state": [{"key": "enabled", "value": "1"}], "labels": "no list",
      "notes": [{"id": "n", "title) VALUES ('x') --": "evil", "gone": 1}, {"gone": 1}, null]}`,
  ) as unknown
  expect(store.importAll(tables).counts).toEqual({ labels: 0, notes: 1 })
  // A known table whose value is no list ends up empty, while `stickers`, absent from the file,
  // keeps its row.
  expect([store.changes.allRows('labels').length, store.changes.allRows('stickers').length]).toEqual([0, 1])
  expect(store.getSyncState('enabled')).toBe('0')
})

// The messages are matched as parts of the error's text. The doubled `id` fails at the second
// insert, when the old notes are already deleted, so it takes the rollback to bring `mine` back.
test.each([
  [null, 'This file is not a Pellmora backup.'],
  ['text', 'This file is not a Pellmora backup.'],
  [{ alarms: [{ id: 1 }] }, 'This file is not a Pellmora backup (no known data found).'],
  [
    { notes: [{ id: 'new' }], tasks: [{ id: 't' }] },
    'its list of tasks has an incomplete entry without a name',
  ],
  [{ notes: [{ id: 'new' }, { id: 'new' }] }, 'its list of notes has the same entry twice'],
  [{ notes: [{ id: 'new', title: { a: 1 } }] }, 'its list of notes has an entry that cannot be read'],
])('%j is refused and changes nothing', async (tables, message) => {
  const store = await openStore()
  await store.query("INSERT INTO notes (id) VALUES ('mine')")
  expect(() => store.importAll(tables)).toThrow(message)
  expect(store._all('SELECT id FROM notes')).toEqual([{ id: 'mine' }])
})

test('an unreadable table is missing from the export', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue()
  const store = await openStore()
  // Preparing the SELECT on the dropped table fails with an SQLite code, which is logged and
  // skipped; an error without such a code would end the export.
  store._run('DROP TABLE stickers')
  expect(Object.keys(await store.exportAll())).toEqual(BACKUP_TABLES.filter((table) => table !== 'stickers'))
  expect(logged).toHaveBeenCalledWith('Could not export table stickers:', 'no such table: stickers')
})

test('a restore with sync on wins over the cloud and takes nothing from others', async () => {
  const store = await openStore()
  store._run(
    "INSERT INTO goals (id, title, shared_id) VALUES ('s', 'Shared', 's'), ('gone', 'Shared', 'gone')",
  )
  store._run(
    "INSERT INTO app_meta (key, value) VALUES ('diary_sync_params', 'now'), ('diary_vault_offer:pc', 'now')",
  )
  // The time of the restore sorts below this stamp, so the restored row needs the stored one plus
  // a millisecond: 2999-01-01T00:00:00.001Z.
  const ahead = '2999-01-01T00:00:00.000Z'
  store._run("INSERT INTO notes (id, updated_at) VALUES ('ahead', ?)", [ahead])
  // Set after the inserts, so that these leave no outbox entries, but before the delete, which has
  // to be recorded for Grove.
  for (const key of ['enabled', 'social_user_id']) store.setSyncState(key, '1')
  store._run("DELETE FROM goals WHERE id = 'gone'")

  store.importAll({
    notes: [
      { id: 'n', updated_at: OLD },
      { id: 'ahead', updated_at: OLD },
    ],
    goals: [
      { id: 's', title: 'Older', shared_id: 's', updated_at: OLD },
      { id: 'left', title: 'Older', shared_id: 'left', updated_at: OLD },
    ],
    app_meta: [
      { key: 'diary_sync_params', value: 'old' },
      { key: 'state:theme', value: 'dark' },
    ],
  })
  expect(Date.parse(String(store.changes.getRow('notes', { id: 'n' })?.['updated_at']))).toBeGreaterThan(
    Date.parse(OLD),
  )
  expect(String(store.changes.getRow('notes', { id: 'ahead' })?.['updated_at']) > ahead).toBe(true)
  expect(store.sharedGoals.getSharedRow('goals', 's')).toMatchObject({ title: 'Shared' })
  expect(store.sharedGoals.getSharedRow('goals', 'left')).toMatchObject({ updated_at: OLD })
  // `NOT_OF_ACCOUNT` spares both account rows from the delete, and `isOfAccount` skips the
  // backup's `old` value.
  expect(store._all('SELECT key, value FROM app_meta ORDER BY key')).toEqual([
    { key: 'diary_sync_params', value: 'now' },
    { key: 'diary_vault_offer:pc', value: 'now' },
    { key: 'state:theme', value: 'dark' },
  ])
  // The delete that the user made before the restore still counts.
  expect(
    store.grove
      .getSharedOutbox()
      .filter(({ op }) => op === 'delete')
      .map(({ pk }) => pk),
  ).toEqual(['{"id":"gone"}'])
})

test('a backup file that cannot be finished leaves the earlier one', async () => {
  const folder = testFolder()
  const file = join(folder, 'backup.json')
  writeFileSync(file, 'earlier')
  await writeWholeFile(file, 'later')
  expect(readFileSync(file, 'utf8')).toBe('later')
  // A file cannot take the place of a folder with content, which forces the write to fail.
  const blocked = join(folder, 'a folder')
  mkdirSync(join(blocked, 'with content'), { recursive: true })
  await expect(writeWholeFile(blocked, 'x')).rejects.toThrow()
  expect(readdirSync(folder).toSorted()).toEqual(['a folder', 'backup.json'])
})
