/*
 * Checks, on real stores, what the triggers of the schema do when rows change: which entries reach
 * `sync_outbox` and `shared_outbox`, and how `updated_at` moves. The keys of `sync_state` steer
 * the recording, so the tests set them, run a statement and read the outbox or the stamp back. The
 * later tests go through `store.changes`, which empties the outbox, writes pulled rows with the
 * triggers silent and wipes synced data.
 */
import { expect, test } from 'vitest'
import type { DatabaseManager } from './DatabaseManager.ts'
import { openStore } from './testStore.ts'

const STAMP = '2020-01-01T00:00:00.000Z'
/**
 * Ends in .999 so that one more millisecond has to carry over into the next second.
 */
const FUTURE = '2999-01-01T00:00:00.999Z'

/**
 * Renders each entry as one line, such as `upsert labels {"id":"a"}`, in the order of recording.
 */
const entries = (store: DatabaseManager, outbox = 'sync_outbox') =>
  store
    ._all<{ tbl: string; op: string; pk: string }>(`SELECT tbl, op, pk FROM ${outbox} ORDER BY id`)
    .map(({ tbl, op, pk }) => `${op} ${tbl} ${pk}`)

/**
 * Undefined when no row matches, so a lost row does not pass for an unchanged stamp.
 */
const stampOf = (store: DatabaseManager, table: string, where = "id = 'a'") =>
  store._get<{ updated_at: string }>(`SELECT updated_at FROM ${table} WHERE ${where}`)?.updated_at

const insertLabel = "INSERT INTO labels (id, name, updated_at) VALUES ('a', 'A', '2020-01-01T00:00:00.000Z')"
const insertGoal = "INSERT INTO goals (id, title) VALUES ('a', 'A')"
const insertSharedGoal = "INSERT INTO goals (id, title, shared_id) VALUES ('a', 'A', 'a')"

type Case = {
  readonly name: string
  /**
   * Run before `state` is set, so these rows leave no entries of their own in the outbox.
   */
  readonly given?: readonly string[]
  readonly state?: Readonly<Record<string, string>>
  readonly when: string
  readonly recorded: readonly string[]
  /**
   * Expected in `shared_outbox`; a case that leaves it out expects nothing there.
   */
  readonly shared?: readonly string[]
}

const ON = { enabled: '1' }
/**
 * Sync is off but the account is still known: deletes are recorded, inserts are not.
 */
const REMEMBERED = { enabled: '0', user_id: 'u' }

/**
 * A replace yields one upsert and no delete, because SQLite fires delete triggers for replaced
 * rows only with `recursive_triggers` on, and the store turns that off. The keys `localize` and
 * `LOCAL_X` tell an exact `local_` prefix from a plain LIKE, where the underscore matches any
 * character and ASCII case is ignored. A goal that turns shared leaves the personal sync, hence
 * its delete there.
 */
const cases: readonly Case[] = [
  { name: 'a stamped insert', state: ON, when: insertLabel, recorded: ['upsert labels {"id":"a"}'] },
  {
    name: 'an insert without a stamp',
    state: ON,
    when: "INSERT INTO labels (id, name) VALUES ('a', 'A')",
    recorded: ['upsert labels {"id":"a"}'],
  },
  {
    name: 'an insert-or-replace over a row',
    state: ON,
    given: [insertLabel],
    when: "INSERT OR REPLACE INTO labels (id, name) VALUES ('a', 'B')",
    recorded: ['upsert labels {"id":"a"}'],
  },
  {
    name: 'an update',
    state: ON,
    given: [insertLabel],
    when: "UPDATE labels SET name = 'B'",
    recorded: ['upsert labels {"id":"a"}'],
  },
  {
    name: 'a changed key',
    state: ON,
    given: ["INSERT INTO note_labels (note_id, label_id) VALUES ('n', 'a')"],
    when: "UPDATE note_labels SET label_id = 'b'",
    recorded: [
      'upsert note_labels {"note_id":"n","label_id":"b"}',
      'delete note_labels {"note_id":"n","label_id":"a"}',
    ],
  },
  {
    name: 'a number as key',
    state: ON,
    when: 'INSERT INTO article_state (article_id) VALUES (12)',
    recorded: ['upsert article_state {"article_id":12}'],
  },
  {
    name: 'a delete',
    state: ON,
    given: [insertLabel],
    when: 'DELETE FROM labels',
    recorded: ['delete labels {"id":"a"}'],
  },
  {
    name: 'a delete while signed out',
    state: REMEMBERED,
    given: [insertLabel],
    when: 'DELETE FROM labels',
    recorded: ['delete labels {"id":"a"}'],
  },
  { name: 'an insert while signed out', state: REMEMBERED, when: insertLabel, recorded: [] },
  { name: 'a delete that nobody syncs', given: [insertLabel], when: 'DELETE FROM labels', recorded: [] },
  {
    name: 'device-only notes of the application',
    state: ON,
    when: "INSERT INTO app_meta (key) VALUES ('onboarding'), ('local_x'), ('localize'), ('LOCAL_X')",
    recorded: ['upsert app_meta {"key":"localize"}', 'upsert app_meta {"key":"LOCAL_X"}'],
  },
  {
    name: 'the last visit to the garden',
    state: ON,
    when: "INSERT INTO reward_meta (key) VALUES ('garden_last_visit'), ('started_at')",
    recorded: ['upsert reward_meta {"key":"started_at"}'],
  },
  {
    name: 'a shared goal with Grove',
    state: { ...ON, social_user_id: 'u' },
    when: insertSharedGoal,
    recorded: [],
    shared: ['upsert goals {"id":"a"}'],
  },
  { name: 'a shared goal without Grove', state: ON, when: insertSharedGoal, recorded: [], shared: [] },
  {
    name: 'a goal that turns shared',
    state: ON,
    given: [insertGoal],
    when: "UPDATE goals SET shared_id = 'a'",
    recorded: ['delete goals {"id":"a"}'],
  },
]

test.each(cases)('records $name', async ({ given = [], state = {}, when, recorded, shared = [] }) => {
  const store = await openStore()
  for (const sql of given) await store.query(sql)
  // The order matters: with the state set first, the inserts of `given` would be recorded as well.
  for (const [key, value] of Object.entries(state)) store.setSyncState(key, value)
  await store.query(when)
  expect(entries(store)).toEqual(recorded)
  expect(entries(store, 'shared_outbox')).toEqual(shared)
})

test('stamps move with every change, never back, and stay as a statement gives them', async () => {
  const store = await openStore()
  await store.query(insertLabel)
  expect(stampOf(store, 'labels')).toBe(STAMP)
  await store.query("UPDATE labels SET name = 'B'")
  // The update names no stamp, so it gets the current time; five seconds allow for a slow run.
  expect(Math.abs(Date.now() - Date.parse(stampOf(store, 'labels') ?? ''))).toBeLessThan(5000)

  await store.query('UPDATE labels SET updated_at = ?', [FUTURE])
  expect(stampOf(store, 'labels')).toBe(FUTURE)
  // The clock is behind the stored stamp, so the new one is that stamp plus a millisecond:
  // 00:00:00.999 becomes 00:00:01.000.
  await store.query("UPDATE labels SET name = 'C'")
  expect(stampOf(store, 'labels')).toBe('2999-01-01T00:00:01.000Z')
  // A statement that sets the stamp itself may also move it back.
  await store.query('UPDATE labels SET updated_at = ?', [STAMP])
  expect(stampOf(store, 'labels')).toBe(STAMP)
  // Sorts after every ISO date as text, so a bare comparison would take it for a stamp ahead of
  // the clock. The next change has to return to the current time.
  await store.query("UPDATE labels SET updated_at = 'zzz'")
  await store.query("UPDATE labels SET name = 'D'")
  expect(stampOf(store, 'labels')).toMatch(/^20\d\d-/)
})

test('changes in one millisecond get rising stamps', async () => {
  const store = await openStore()
  await store.query(insertLabel)
  // One transaction spares a disk write per update, so many of the 300 fall into the same
  // millisecond.
  const stamps = store._transaction(() =>
    Array.from({ length: 300 }, (_, turn) => {
      store._run('UPDATE labels SET name = ?', [turn])
      return stampOf(store, 'labels') ?? ''
    }),
  )
  expect(new Set(stamps).size).toBe(300)
  // ISO stamps of this form sort as text in the order of time.
  expect(stamps).toEqual(stamps.toSorted())
})

test('the outbox is read per key and cleared by id', async () => {
  const store = await openStore()
  store.setSyncState('enabled', '1')
  await store.query(insertLabel)
  await store.query("UPDATE labels SET name = 'B'")
  await store.query('DELETE FROM labels')
  // The fourth entry spells the same key with spaces, so grouping by the raw text would split it
  // from the other three.
  store._run(
    `INSERT INTO sync_outbox (tbl, pk, op, at) VALUES ('labels', '{ "id": "a" }', 'upsert', 'later')`,
  )
  // One key has one result: all four ids, with `op` and `at` of the last entry.
  expect([...store.changes.pendingMap()]).toEqual([
    ['labels|{"id":"a"}', { tbl: 'labels', pk: { id: 'a' }, ids: [1, 2, 3, 4], op: 'upsert', at: 'later' }],
  ])
  // The text '1' and the number 2 count as ids; 2.5 and 'x' are passed over.
  expect(store.changes.clearOutbox(['1', 2, 2.5, 'x'])).toBe(2)
  expect(store.changes.getOutbox(1).map(({ id }) => id)).toEqual([3])
  // The answer counts the ids taken, not the entries removed: 0 to 1000 make 1001, though just
  // entries 3 and 4 were left.
  expect(store.changes.clearOutbox(Array.from({ length: 1001 }, (_, id) => id))).toBe(1001)
  expect(store.changes.outboxCount()).toBe(0)
})

test('pulled rows are written as they come, unrecorded', async () => {
  const store = await openStore()
  // Without this an empty outbox at the end would prove nothing, as the triggers would not record
  // anyway.
  store.setSyncState('enabled', '1')
  const counts = store.changes.applyRemote(
    'labels',
    [{ id: 'a', name: 'A', updated_at: STAMP, user_id: 'u', synced_at: 'x' }, { name: 'without a key' }],
    [{ id: 'gone' }, { name: 'without a key' }],
  )
  // Rows without their key are skipped on both sides. The deletion counts although no row `gone`
  // was stored.
  expect(counts).toEqual({ upserted: 1, deleted: 1 })
  // Brings no `name`, which the table requires; an update of the stored row works where an insert
  // would be refused.
  store.changes.applyRemote('labels', [{ id: 'a', color: 'teal', updated_at: STAMP }])
  expect(store.changes.getRow('labels', { id: 'a' })).toMatchObject({
    name: 'A',
    color: 'teal',
    updated_at: STAMP,
  })
  store.changes.applyRemote('note_labels', [{ note_id: 'n', label_id: 'a' }])
  // Every given column belongs to the key, so there is nothing to update, and meeting the stored
  // row must not be an error.
  store.changes.applyRemote('note_labels', [{ note_id: 'n', label_id: 'a' }])
  expect(store.changes.getRow('note_labels', { note_id: 'n', label_id: 'a' })).not.toBeNull()
  // A device-only key is refused on the way in too, so another PC cannot overwrite it.
  expect(store.changes.applyRemote('app_meta', [{ key: 'local_x', value: 'theirs' }]).upserted).toBe(0)
  expect(store.changes.outboxCount()).toBe(0)
  expect(() => store.changes.applyRemote('subtasks')).toThrow('Not a synced table: subtasks')
})

test('a ledger row may take the place of a deleted one', async () => {
  const store = await openStore()
  const row = {
    seq: 1,
    device_id: 'd',
    day: 'd',
    source: 's',
    source_id: 'x',
    created_at: STAMP,
    updated_at: STAMP,
  }
  store.changes.applyRemote('reward_ledger', [{ ...row, id: 'old' }])
  // The new row differs from the deleted one in its `id` alone, and a single call has to bring the
  // exchange about.
  store.changes.applyRemote('reward_ledger', [{ ...row, id: 'new' }], [{ id: 'old' }])
  expect(store.changes.allRows('reward_ledger').map(({ id }) => id)).toEqual(['new'])
})

test('a failed apply changes nothing and leaves the triggers awake', async () => {
  const store = await openStore()
  store.setSyncState('enabled', '1')
  expect(() =>
    store.changes.applyRemote('labels', [
      { id: 'a', name: 'A' },
      { id: 'b', name: null },
    ]),
  ).toThrow('NOT NULL')
  // The first row was valid and already written; the failure of the second takes it back.
  expect(store.changes.allRows('labels')).toEqual([])
  await store.query(insertLabel)
  // The `applying` switch is a row set inside the transaction, so the rollback resets it and this
  // insert is recorded.
  expect(store.changes.outboxCount()).toBe(1)
})

test('a wipe leaves what belongs to this PC and to Grove', async () => {
  const store = await openStore()
  store.setSyncState('enabled', '1')
  await store.query("INSERT INTO app_meta (key) VALUES ('local_x'), ('onboarding'), ('state:theme')")
  await store.query(insertSharedGoal)
  await store.query("INSERT INTO goals (id, title) VALUES ('mine', 'M')")
  // `allRows` leaves out the shared goal, though it is in the table.
  expect(store.changes.allRows('goals').map(({ id }) => id)).toEqual(['mine'])
  store.changes.wipeSynced()
  expect(store._all('SELECT key FROM app_meta ORDER BY key')).toEqual([
    { key: 'local_x' },
    { key: 'onboarding' },
  ])
  expect(store._all('SELECT id FROM goals')).toEqual([{ id: 'a' }])
  // The entries for `state:theme` and `mine` are gone, and the wipe records no deletes, which
  // would otherwise reach the account's data.
  expect(store.changes.outboxCount()).toBe(0)
})
