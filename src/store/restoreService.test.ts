import type { Row, SqlValue, Statement } from '@bridge/appBridge.ts'
import Database from 'better-sqlite3'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { restoreService } from './restoreService.ts'

let database: Database.Database
let syncState = 'off'

beforeEach(() => {
  database = new Database(':memory:')
  database.exec(`
    CREATE TABLE tasks (id TEXT PRIMARY KEY, title TEXT NOT NULL, updated_at TEXT);
    CREATE TABLE note_labels (note_id TEXT, label_id TEXT, updated_at TEXT, PRIMARY KEY (note_id, label_id));
    INSERT INTO tasks VALUES ('a', 'First', '2020-01-01T00:00:00.000Z'), ('b', 'Second', NULL);
    INSERT INTO note_labels VALUES ('n', 'l', '2020-01-01T00:00:00.000Z');
  `)
  syncState = 'off'
  vi.stubGlobal('window', {
    AppBridge: {
      dbQuery: async (sql: string, params: readonly SqlValue[]) => {
        const statement = database.prepare(sql)
        return statement.reader ? statement.all(...params) : (statement.run(...params), { success: true })
      },
      dbBatch: async (statements: readonly Statement[]) =>
        database.transaction(() => {
          for (const { sql, params = [] } of statements) database.prepare(sql).run(...params)
        })(),
      sync: { status: async () => ({ state: syncState }) },
    },
  })
})
afterEach(() => {
  vi.unstubAllGlobals()
  database.close()
})

const all = () => [
  ...database.prepare('SELECT * FROM tasks ORDER BY id').all(),
  ...database.prepare('SELECT * FROM note_labels').all(),
]
const capture = () =>
  restoreService.captureRows([
    ['tasks', 'id IN (?, ?)', ['a', 'b']],
    ['note_labels', 'note_id = ?', ['n']],
    ['tasks', 'id = ?', ['gone']],
  ])

it('brings rows back exactly as they were', async () => {
  const before = all()
  const captured = await capture()
  database.exec('DELETE FROM tasks; DELETE FROM note_labels')
  await restoreService.restoreRows(captured)
  expect(all()).toEqual(before)
})

it('stamps them anew while sync is on, so that the synced deletion loses', async () => {
  const captured = await capture()
  database.exec('DELETE FROM tasks')
  syncState = 'synced'
  await restoreService.restoreRows(captured)
  for (const row of all() as Row[]) expect(String(row.updated_at) > '2020-01-02').toBe(true)
})

it('changes nothing when one row cannot be written', async () => {
  const captured = await capture()
  database.exec("DELETE FROM tasks WHERE id = 'a'; UPDATE tasks SET title = 'Newer'")
  const before = all()
  const broken = [...captured, { table: 'tasks', rows: [{ id: 'c', title: null }] }]
  await expect(restoreService.restoreRows(broken)).rejects.toThrow('NOT NULL')
  expect(all()).toEqual(before)
})

it.each(['Tasks', 'tasks; DROP TABLE tasks', '1tasks', ''])('refuses the name "%s"', async (name) => {
  const refusal = `restoreService: bad name "${name}"`
  await expect(restoreService.captureRows([[name, '1']])).rejects.toThrow(refusal)
  await expect(restoreService.restoreRows([{ table: name, rows: [{ id: 'x' }] }])).rejects.toThrow(refusal)
  await expect(restoreService.restoreRows([{ table: 'tasks', rows: [{ [name]: 'x' }] }])).rejects.toThrow(
    refusal,
  )
})
