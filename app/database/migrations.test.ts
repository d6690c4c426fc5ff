/*
 * Writes database files as earlier versions left them and opens them with the present store.
 * `writeOldFile` uses a plain SQLite connection, so nothing is migrated before `openStore` sees
 * the file, and it returns the rows for a later comparison. The schema is measured against that of
 * a fresh store, the content against those rows, and a second opening must change nothing more.
 * The remaining tests cover what a plain comparison cannot: conversions of data, what is logged,
 * and how a migration that fails is handled.
 */
import { join } from 'node:path'
import Database from 'better-sqlite3'
import { expect, test, vi } from 'vitest'
import type { Row } from '@bridge/appBridge.ts'
import type { DatabaseManager } from './DatabaseManager.ts'
import { SYNC_TABLES } from './tables.ts'
import { openStore, testFolder } from './testStore.ts'

/** What each earlier version added to the file, with rows as it wrote them. The first one stands alone. */
const versions: readonly string[] = [
  `CREATE TABLE tasks (id TEXT PRIMARY KEY, title TEXT NOT NULL, description TEXT, category TEXT, priority INTEGER DEFAULT 0,
     status TEXT DEFAULT 'pending', due_at TEXT, estimated_minutes INTEGER, is_recurring INTEGER DEFAULT 0,
     recurrence_rule TEXT, created_at TEXT NOT NULL, updated_at TEXT);
   CREATE TABLE subtasks (id TEXT PRIMARY KEY, task_id TEXT NOT NULL, title TEXT NOT NULL, is_done INTEGER DEFAULT 0);
   CREATE TABLE pomodoro_sessions (id TEXT PRIMARY KEY, task_id TEXT, start_at TEXT, end_at TEXT, duration_minutes INTEGER,
     interrupted INTEGER DEFAULT 0, type TEXT DEFAULT 'focus');
   CREATE TABLE diary_entries (id TEXT PRIMARY KEY, title TEXT, content TEXT, mood TEXT, created_at TEXT, updated_at TEXT);
   CREATE TABLE goals (id TEXT PRIMARY KEY, title TEXT NOT NULL, description TEXT, category TEXT, priority INTEGER DEFAULT 0,
     deadline TEXT, status TEXT DEFAULT 'active', created_at TEXT, updated_at TEXT);
   CREATE TABLE goal_phases (id TEXT PRIMARY KEY, goal_id TEXT, title TEXT NOT NULL, deadline TEXT, order_index INTEGER,
     is_completed INTEGER DEFAULT 0);
   CREATE TABLE habits (id TEXT PRIMARY KEY, title TEXT NOT NULL, category TEXT, created_at TEXT);
   CREATE TABLE habit_logs (id TEXT PRIMARY KEY, habit_id TEXT, completed_at TEXT);
   CREATE TABLE notes (id TEXT PRIMARY KEY, title TEXT, content TEXT, created_at TEXT, updated_at TEXT);
   CREATE TABLE alarms (id TEXT PRIMARY KEY, label TEXT);
   INSERT INTO tasks (id, title, created_at) VALUES ('t1', 'Water the plants', '2024-01-02T08:00:00.000Z');
   INSERT INTO subtasks (id, task_id, title) VALUES ('st1', 't1', 'Fill the can');
   INSERT INTO pomodoro_sessions (id, start_at) VALUES ('p1', '2024-01-02T09:00:00.000Z');
   INSERT INTO goals (id, title, created_at) VALUES ('g1', 'Read more', '2024-01-01T00:00:00.000Z');
   INSERT INTO goal_phases (id, goal_id, title) VALUES ('ph1', 'g1', 'Ten pages a day');
   INSERT INTO habits (id, title, created_at) VALUES ('h1', 'Read', '2024-01-01T00:00:00.000Z');
   INSERT INTO habit_logs (id, habit_id, completed_at) VALUES ('hl1', 'h1', '2024-01-02T20:00:00.000Z');
   INSERT INTO notes (id, title, content) VALUES ('n1', 'Ideas', '<p>One</p>');
   INSERT INTO alarms VALUES ('a1', 'Wake up');`,
  `ALTER TABLE goal_phases ADD COLUMN description TEXT; ALTER TABLE goal_phases ADD COLUMN start_date TEXT;
   ALTER TABLE goal_phases ADD COLUMN status TEXT DEFAULT 'pending';
   ALTER TABLE tasks ADD COLUMN is_today_focus INTEGER DEFAULT 0; ALTER TABLE diary_entries ADD COLUMN attachments TEXT;
   UPDATE tasks SET is_today_focus = 1; UPDATE goal_phases SET status = 'done';`,
  `ALTER TABLE tasks ADD COLUMN focus_date TEXT;
   CREATE TABLE task_completions (id TEXT PRIMARY KEY, task_id TEXT, title TEXT, category TEXT, priority INTEGER DEFAULT 0,
     estimated_minutes INTEGER, was_focus INTEGER DEFAULT 0, completed_at TEXT NOT NULL);
   INSERT INTO task_completions (id, completed_at) VALUES ('tc1', '2024-02-01T10:00:00.000Z');`,
  `ALTER TABLE habits ADD COLUMN max_streak INTEGER DEFAULT 0; ALTER TABLE goals ADD COLUMN why TEXT;
   ALTER TABLE habits ADD COLUMN emoji TEXT; ALTER TABLE habit_logs ADD COLUMN kind TEXT; ALTER TABLE habit_logs ADD COLUMN day TEXT;
   UPDATE habits SET max_streak = 12, emoji = '📚';`,
  `CREATE TABLE events (id TEXT PRIMARY KEY, title TEXT NOT NULL, start_at TEXT NOT NULL, end_at TEXT, all_day INTEGER DEFAULT 0,
     place TEXT, color TEXT, repeat TEXT, exdates TEXT, notes TEXT, created_at TEXT, updated_at TEXT);
   CREATE TABLE rest_blocks (id TEXT PRIMARY KEY, start_at TEXT NOT NULL, end_at TEXT NOT NULL, all_day INTEGER DEFAULT 0,
     label TEXT, created_at TEXT);
   CREATE TABLE app_migrations (id TEXT PRIMARY KEY, ran_at TEXT);
   INSERT INTO app_migrations VALUES ('calendar-events-from-tasks', '2024-03-01T00:00:00.000Z');
   INSERT INTO events (id, title, start_at) VALUES ('e1', 'Dentist', '2024-03-05T10:00:00.000Z');`,
  `CREATE TABLE reward_ledger (id TEXT PRIMARY KEY, seq INTEGER NOT NULL, day TEXT NOT NULL, source TEXT NOT NULL,
     source_id TEXT NOT NULL, coins INTEGER DEFAULT 0, xp INTEGER DEFAULT 0, note TEXT, meta TEXT, created_at TEXT NOT NULL,
     prev_hash TEXT, hash TEXT);
   CREATE UNIQUE INDEX idx_reward_ledger_source ON reward_ledger (source, source_id);
   CREATE UNIQUE INDEX idx_reward_ledger_seq ON reward_ledger (seq);
   CREATE TABLE app_meta (key TEXT PRIMARY KEY, value TEXT);
   INSERT INTO app_meta VALUES ('onboarding', '{"done":true}');
   INSERT INTO reward_ledger (id, seq, day, source, source_id, created_at)
     VALUES ('r1', 1, '2024-04-01', 'task', 't1', '2024-04-01T10:00:00.000Z');`,
]

/**
 * The tables whose rows are compared before and after the opening, together with the list below.
 * `diary_entries` is in neither, since the scripts above put no row into it; its conversion has a
 * test of its own.
 */
const OLD_TABLES = [
  'tasks',
  'subtasks',
  'pomodoro_sessions',
  'goals',
  'goal_phases',
  'habits',
  'habit_logs',
  'notes',
] as const
const LATER_TABLES = ['task_completions', 'events', 'reward_ledger', 'app_meta', 'alarms'] as const

/**
 * Returns each table's rows as they were before any migration. The connection must be closed
 * before the store opens the file.
 */
function writeOldFile(folder: string, sql: string): Map<string, Row[]> {
  const old = new Database(join(folder, 'productivity.db'))
  old.exec(sql)
  // Early versions lack some of the tables, and a SELECT from one of those would throw, so the
  // names are checked first.
  const present = new Set(old.prepare('SELECT name FROM sqlite_master').pluck().all())
  const rows = new Map(
    [...OLD_TABLES, ...LATER_TABLES]
      .filter((table) => present.has(table))
      .map((table) => [table, old.prepare(`SELECT * FROM ${table}`).all() as Row[]]),
  )
  old.close()
  return rows
}

/**
 * Gives one text for each column of a table and one for each index, trigger or view, such as
 * `table tasks priority INTEGER 0`. The texts are sorted, so the position of a column does not
 * count: one added by ALTER TABLE stands last in an old file but perhaps elsewhere in a fresh one.
 * `alarms` is left out of the comparison; that its rows survive is checked separately.
 */
const schemaOf = (store: DatabaseManager) =>
  store._all<{ entry: string }>(
    `SELECT m.type || ' ' || m.name || COALESCE(' ' || c.name || ' ' || c.type || ' ' || COALESCE(c.dflt_value, ''), '') AS entry
     FROM sqlite_master m LEFT JOIN pragma_table_info(m.name) c ON m.type = 'table' WHERE m.tbl_name <> 'alarms' ORDER BY entry`,
  )

/**
 * Whole rows with their stamps, so a second opening that merely stamped a row anew would show up
 * as a difference.
 */
const contentOf = (store: DatabaseManager) =>
  SYNC_TABLES.map(({ name }) => [name, store._all(`SELECT * FROM ${name}`)])

// Each version is the sum of the scripts up to its own: index 2 runs the first three, one after
// the other, on an empty file.
test.each(versions.map((_, index) => index))(
  'a file of version %i opens with the full schema and nothing lost, twice',
  async (index) => {
    const folder = testFolder()
    const before = writeOldFile(folder, versions.slice(0, index + 1).join('\n'))
    const store = await openStore(folder)
    // A store without a given folder serves as the measure, so the expected schema need not be
    // written down here.
    expect(schemaOf(store)).toEqual(schemaOf(await openStore()))
    for (const [table, rows] of before) {
      const now = store._all(`SELECT * FROM ${table}`)
      // Only the stamp may be filled in.
      const kept = rows.map(({ updated_at, ...row }) => (updated_at ? { ...row, updated_at } : row))
      // `toMatchObject` lets the migrated rows have more columns, but every old value must be
      // unchanged and the number of rows the same. An empty `updated_at` is taken out of the
      // expectation, while one that was set must stay.
      expect(now, table).toMatchObject(kept)
    }
    // The column came with the second script, which also set it to `done`. In a file of the first
    // version the migration adds it, and the row gets the default.
    expect(store._get('SELECT status FROM goal_phases')).toEqual({ status: index === 0 ? 'pending' : 'done' })
    // None of the scripts gives this table a stamp, so it has to come from `completed_at`. The
    // time of the opening would make an old entry look newly changed.
    expect(store._get('SELECT updated_at FROM habit_logs')).toEqual({
      updated_at: '2024-01-02T20:00:00.000Z',
    })

    const content = contentOf(store)
    store.close()
    const again = await openStore(folder)
    // Migrations must be repeatable, since they meet the same file at the next start: no row may
    // be added, converted or stamped a second time.
    expect(contentOf(again)).toEqual(content)
    expect(again._get('PRAGMA integrity_check')).toEqual({ integrity_check: 'ok' })
  },
)

test('only an older file tells of changes', async () => {
  // The spy may have recorded calls of earlier tests, so it is cleared; otherwise their migrations
  // would be counted here.
  const logged = vi.spyOn(console, 'log').mockClear()
  const changes = () => logged.mock.calls.flat().filter((line) => String(line).startsWith('Migrated'))
  // A new file gets its tables too, but that is no change to anybody's data and must not be
  // reported as one.
  await openStore()
  expect(changes()).toEqual([])
  const folder = testFolder()
  writeOldFile(folder, versions[0]!)
  await openStore(folder)
  expect(changes()).toContain('Migrated: Added focus_date to tasks')
})

test('calendar tasks become events and mood words become scores, once', async () => {
  const folder = testFolder()
  // The rows are chosen for the edges of the conversion: a time with an offset, no time, a text
  // that is no time, and moods that are known, absent or misleading. The diary time is noon on
  // this PC's clock, so its local day is 2024-05-01 in whatever zone the test runs.
  writeOldFile(
    folder,
    `${versions[0]}
     INSERT INTO tasks (id, title, description, category, due_at, created_at) VALUES
       ('m', 'Team', '', 'Meeting', '2024-05-01T09:00:00+02:00', 'c'),
       ('e', 'Fair', 'Bring cash', 'Event', '2024-05-02T10:00:00.000Z', 'c'),
       ('undated', 'Some day', NULL, 'Event', NULL, 'c'), ('odd', 'Odd', NULL, 'Event', 'soon', 'c');
     INSERT INTO diary_entries (id, mood, created_at) VALUES ('proud', 'productive', '${new Date('2024-05-01T12:00').toISOString()}'),
       ('none', NULL, 'no time'), ('trap', 'constructor', NULL);`,
  )
  const store = await openStore(folder)
  // 09:00 at +02:00 is stored as 07:00 UTC, and as a task has no end, the event gets one an hour
  // later. The category decides the colour, and an empty description becomes null.
  expect(store._all('SELECT id, start_at, end_at, color, notes FROM events ORDER BY id')).toEqual([
    {
      id: 'e',
      start_at: '2024-05-02T10:00:00.000Z',
      end_at: '2024-05-02T11:00:00.000Z',
      color: 'violet',
      notes: 'Bring cash',
    },
    {
      id: 'm',
      start_at: '2024-05-01T07:00:00.000Z',
      end_at: '2024-05-01T08:00:00.000Z',
      color: 'teal',
      notes: null,
    },
  ])
  // The two converted tasks are gone, so they do not appear twice. Those without a usable time
  // cannot stand in a calendar and must stay tasks instead of being lost.
  expect(store._all('SELECT id FROM tasks ORDER BY id')).toEqual([
    { id: 'odd' },
    { id: 't1' },
    { id: 'undated' },
  ])
  // Tests only that this has the form of a day, not which one, since these entries have no time
  // from which a particular day could follow.
  const today = expect.stringMatching(/^\d{4}-\d\d-\d\d$/)
  // `constructor` is a name that plain objects inherit, so a careless lookup in a table of moods
  // would find a function. It must end like a missing mood, with score 3 and no emotions, while
  // `productive` becomes score 4 and `proud`.
  expect(
    store._all('SELECT id, mood_score, emotions, entry_date, entry_type FROM diary_entries ORDER BY id'),
  ).toEqual([
    { id: 'none', mood_score: 3, emotions: '[]', entry_date: today, entry_type: 'free' },
    { id: 'proud', mood_score: 4, emotions: '["proud"]', entry_date: '2024-05-01', entry_type: 'free' },
    { id: 'trap', mood_score: 3, emotions: '[]', entry_date: today, entry_type: 'free' },
  ])

  // Meets every condition of the conversion but is written after it, so it must still be a task at
  // the next opening.
  await store.query(
    "INSERT INTO tasks (id, title, category, due_at, created_at) VALUES ('new', 'N', 'Event', '2024-05-02', 'c')",
  )
  store.close()
  const again = await openStore(folder)
  expect(again._get("SELECT id FROM tasks WHERE id = 'new'")).toEqual({ id: 'new' })
})

test('a failing data migration leaves nothing and runs again', async () => {
  const logged = vi.spyOn(console, 'error').mockReturnValue()
  const store = await openStore()
  // The callback writes before it throws, so an empty `labels` table shows that the write was
  // rolled back with the failure. The error is logged and not passed on, or this call would end
  // the test.
  store.runOnce('half', () => {
    store._run("INSERT INTO labels (id, name) VALUES ('a', 'A')")
    throw new Error('no')
  })
  expect(logged).toHaveBeenCalledWith('Migration half failed:', expect.any(Error))
  expect(store._all('SELECT * FROM labels')).toEqual([])
  const again = vi.fn()
  // The failed run was not noted as done, so the same name runs again; the second of these calls
  // finds it done and skips the work.
  store.runOnce('half', again)
  store.runOnce('half', again)
  expect(again).toHaveBeenCalledTimes(1)
})

test('a ledger with duplicate rows still starts, tracked', async () => {
  const warned = vi.spyOn(console, 'warn').mockReturnValue()
  const folder = testFolder()
  // Both rows have `seq` 1, so a unique index over that column cannot be built. Their `source_id`
  // differs, so the pair of source and id is no obstacle.
  writeOldFile(
    folder,
    `${versions[0]}
     CREATE TABLE reward_ledger (id TEXT PRIMARY KEY, seq INTEGER NOT NULL, day TEXT, source TEXT, source_id TEXT,
       coins INTEGER, xp INTEGER, note TEXT, meta TEXT, created_at TEXT, prev_hash TEXT, hash TEXT);
     INSERT INTO reward_ledger (id, seq, day, source, source_id) VALUES ('a', 1, 'd', 's', 'x'), ('b', 1, 'd', 's', 'y');`,
  )
  const store = await openStore(folder)
  // The opening gives one warning and goes on, because a ledger in disorder must not keep the
  // person from all other data.
  expect(warned).toHaveBeenCalledOnce()
  store.setSyncState('enabled', 1)
  await store.query("UPDATE tasks SET title = 'T' WHERE id = 't1'")
  // One update gives exactly one entry to send, which shows that the change tracking was still set
  // up after the trouble with the ledger.
  expect(store.changes.outboxCount()).toBe(1)
})
