import { readFileSync, writeFileSync, existsSync } from 'node:fs'
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { expect, test, vi } from 'vitest'
import { DatabaseManager } from './DatabaseManager.ts'
import type { DataChange } from './StoreEngine.ts'
import { openStore, testFolder } from './testStore.ts'

const DONE = { success: true }

test('a text that begins with select answers rows, everything else answers success', async () => {
  const store = await openStore()
  const cases: [sql: string, answer: unknown][] = [
    ["INSERT INTO labels (id, name) VALUES ('a', 'A')", DONE],
    ['\n\n  SELECT id FROM labels', [{ id: 'a' }]],
    ["select id from labels where id = 'none'", []],
    ["UPDATE labels SET name = 'B' WHERE id = 'none'", DONE],
    ["INSERT INTO labels (id, name) VALUES ('b', 'B') RETURNING id", DONE],
    ["WITH x AS (SELECT 'c' AS id) INSERT INTO labels (id, name) SELECT id, id FROM x", DONE],
    ['WITH x AS (SELECT 1) SELECT * FROM x', DONE],
    ['/* note */ SELECT id FROM labels', DONE],
    ['PRAGMA user_version', DONE],
    ['SELECT COUNT(*) AS n FROM labels', [{ n: 3 }]],
  ]
  for (const [sql, answer] of cases) expect(await store.query(sql), sql).toEqual(answer)
})

test('values come back as they were given', async () => {
  const store = await openStore()
  await store.query('INSERT INTO app_meta (key, value) VALUES (?, ?)', ['count', 5])
  await store.query('INSERT INTO article_state (article_id, progress, read_at) VALUES (?, ?, ?)', [
    7,
    0.25,
    null,
  ])
  expect(await store.query('SELECT value FROM app_meta')).toEqual([{ value: '5' }])
  expect(await store.query('SELECT article_id, progress, read_at FROM article_state')).toEqual([
    { article_id: 7, progress: 0.25, read_at: null },
  ])
  vi.spyOn(console, 'error').mockReturnValue()
  await expect(store.query('SELECT ?, ?', [['a', 'b']])).rejects.toThrow('Only texts')
})

test('page statements reach no other file and leave the connection as it is', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const folder = testFolder()
  const store = await openStore(folder)
  const outside = join(folder, 'outside.db')
  const refused = [
    `ATTACH '${outside}' AS other`,
    `;; -- harmless\n /* really */ attach database '${outside}' as other`,
    'DETACH main',
    `VACUUM INTO '${outside}'`,
    `VACUUM/**/main/**/INTO'${outside}'`,
    "SELECT load_extension('evil')",
    "DELETE FROM labels; ATTACH 'x' AS y",
    'SELECT 1; DELETE FROM labels',
  ]
  for (const sql of refused) await expect(store.query(sql), sql).rejects.toThrow()
  expect(existsSync(outside)).toBe(false)

  for (const pragma of [
    'synchronous = OFF',
    'journal_mode = OFF',
    'foreign_keys = ON',
    'recursive_triggers = ON',
    'secure_delete = OFF',
  ]) {
    for (const before of [';', 'EXPLAIN', 'explain /**/ query plan'])
      expect(await store.query(`${before} PRAGMA ${pragma}`)).toEqual(DONE)
  }
  const setting = (name: string) => Object.values(store._get(`PRAGMA ${name}`) ?? {})[0]
  expect(
    ['synchronous', 'journal_mode', 'foreign_keys', 'recursive_triggers', 'secure_delete'].map(setting),
  ).toEqual([2, 'truncate', 0, 0, 1])
})

test('a transaction that a page leaves open holds nothing back', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const store = await openStore()
  await store.query('BEGIN')
  await store.query("INSERT INTO labels (id, name) VALUES ('a', 'A')")
  expect(store.db?.inTransaction).toBe(false)
  expect(await store.query('COMMIT')).toEqual(DONE)
  // Nothing can be taken back any more, and the answer says so.
  await expect(store.query('ROLLBACK')).rejects.toThrow('no transaction is active')
  expect(await store.query('SELECT id FROM labels')).toEqual([{ id: 'a' }])
})

test('a cached statement sees columns that were added later', async () => {
  const store = await openStore()
  await store.query("INSERT INTO labels (id, name) VALUES ('a', 'A')")
  await store.query('SELECT * FROM labels')
  await store.query("ALTER TABLE labels ADD COLUMN extra TEXT DEFAULT 'new'")
  expect(await store.query('SELECT * FROM labels')).toMatchObject([{ id: 'a', extra: 'new' }])
})

test('removed private text is gone from the files', async () => {
  const folder = testFolder()
  const store = await openStore(folder)
  const secret = 'the secret of the old oak '
  await store.query('INSERT INTO diary_entries (id, content) VALUES (?, ?)', ['d', secret.repeat(1000)])
  await store.query("UPDATE diary_entries SET content = NULL, cipher = 'x' WHERE id = 'd'")
  store.close()
  for (const file of ['productivity.db', 'productivity.db-journal']) {
    const path = join(folder, file)
    if (existsSync(path)) expect(readFileSync(path).includes(secret), file).toBe(false)
  }
})

test('a file that is no database stays as it is, and statements fail with its error', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const folder = testFolder()
  const path = join(folder, 'productivity.db')
  const content = 'Not a database. '.repeat(100)
  writeFileSync(path, content)
  const store = new DatabaseManager({ folder })
  await expect(store.query('SELECT 1')).rejects.toThrow('Database not initialized')
  await expect(store.init()).rejects.toThrow('not a database')
  await expect(store.query('SELECT 1')).rejects.toThrow('not a database')
  expect(readFileSync(path, 'utf8')).toBe(content)
})

test('pages may not name the bookkeeping tables', () => {
  const store = new DatabaseManager({ folder: testFolder() })
  const cases: [sql: unknown, isPrivate: boolean][] = [
    ['SELECT * FROM SYNC_STATE', true],
    ['SELECT * FROM "social_cache"', true],
    ['DELETE FROM main.shared_outbox', true],
    ['SELECT * FROM my_sync_state', false],
    ['SELECT * FROM sync_states', false],
    [undefined, false],
  ]
  for (const [sql, isPrivate] of cases) expect(store.isPrivateSql(sql), String(sql)).toBe(isPrivate)
  expect(store.storageInfo()).toMatchObject({ bytes: 0 })
})

test('the file can be read by any SQLite between writes', async () => {
  const folder = testFolder()
  const store = await openStore(folder)
  await store.query("INSERT INTO labels (id, name) VALUES ('a', 'A')")
  store.close()
  const other = new Database(join(folder, 'productivity.db'), { readonly: true })
  expect(other.prepare('SELECT id FROM labels').all()).toEqual([{ id: 'a' }])
  other.close()
})

test('statements written together are all there, or none; every change is told once', async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const store = await openStore()
  const turn = () => new Promise((resolve) => setImmediate(resolve))
  await turn()
  const heard: DataChange[] = []
  const stop = store.onChanged((change) => void heard.push(change))
  const label = (id: string) => ({ sql: 'INSERT INTO labels (id, name) VALUES (?, ?)', params: [id, id] })
  const ids = async () => (await store.query('SELECT id FROM labels ORDER BY id')) as { id: string }[]

  await store.queryTogether([
    label('a'),
    label('b'),
    {
      sql: "INSERT INTO app_meta (key, value) VALUES ('k', '1') ON CONFLICT (key) DO UPDATE SET value = '2'",
    },
  ])
  await turn()
  expect([await ids(), heard]).toEqual([
    [{ id: 'a' }, { id: 'b' }],
    [{ tables: ['labels', 'app_meta'], recorded: ['labels', 'app_meta'] }],
  ])

  for (const broken of [label('a'), { sql: "ATTACH 'x' AS y" }, { sql: 'ROLLBACK' }, { sql: 'no words' }]) {
    await expect(store.queryTogether([label('c'), broken, label('d')])).rejects.toThrow()
    expect(await ids(), broken.sql).toHaveLength(2)
    expect(store.db?.inTransaction).toBe(false)
  }

  await turn()
  heard.length = 0
  store.changes.applyRemote('labels', [{ id: 'b', name: 'From another PC' }])
  store.setSyncState('device_id', 'a PC')
  await turn()
  expect(heard).toEqual([{ tables: ['labels'], recorded: [] }])
  stop()
})
