import { expect, test } from 'vitest'
import type { DatabaseManager } from './DatabaseManager.ts'
import { openStore } from './testStore.ts'

const T1 = '2026-01-01T00:00:00.000Z'
const T2 = '2026-01-01T00:00:00.001Z'

async function withGrove(): Promise<DatabaseManager> {
  const store = await openStore()
  store.setSyncState('enabled', '1')
  store.setSyncState('social_user_id', 'me')
  return store
}

const outbox = (store: DatabaseManager, name: string) =>
  store
    ._all<{ entry: string }>(`SELECT DISTINCT op || ' ' || tbl AS entry FROM ${name} ORDER BY entry`)
    .map((e) => e.entry)

test('the cache and the queue keep what Grove gives them', async () => {
  const store = await openStore()
  store.grove.socialCacheSet('me', { name: 'Ada' })
  store._run("INSERT INTO social_cache VALUES ('bad', '{', 'x')")
  expect(store.grove.socialCacheGet('me')).toEqual({ value: { name: 'Ada' }, updatedAt: expect.any(String) })
  expect([store.grove.socialCacheGet('bad'), store.grove.socialCacheGet('none')]).toEqual([null, null])

  const first = store.grove.socialQueuePush('leaf', { to: 'u' })
  const second = store.grove.socialQueuePush('seen', { ids: [1] })
  store._run("UPDATE social_queue SET tries = NULL, payload = '{' WHERE id = ?", [first])
  store.grove.socialQueueFail(first, 'offline')
  expect(store.grove.socialQueueList()).toMatchObject([
    { id: first, payload: null, tries: 1, lastError: 'offline' },
    { id: second, payload: { ids: [1] }, tries: 0, lastError: null },
  ])
  store.grove.socialQueueDone(first)
  store.setSyncState('social_cursors', '{}')
  store.setSyncState('grove_enabled', '1')
  expect(store.grove.clearSocial()).toBe(4)
  expect(store.grove.clearSocial()).toBe(0)
  expect([store.getSyncState('social_cursors'), store.getSyncState('grove_enabled')]).toEqual([null, '1'])
})

test('rows of the backend never win when they are older, and never over personal ones', async () => {
  const store = await withGrove()
  await store.query("INSERT INTO goal_steps (id, goal_id, title) VALUES ('mine', 'p', 'Mine')")
  const step = { id: 's', goal_id: 'g', title: 'One', updated_at: T1 }
  const apply = (row: Record<string, unknown>) => store.sharedGoals.applyShared('goal_steps', [row]).upserted
  const cases: [row: Record<string, unknown>, written: number][] = [
    [step, 1],
    [step, 0],
    [{ ...step, title: 'Tie' }, 1],
    [{ ...step, title: 'Two', updated_at: T2, unknown: 'x' }, 1],
    [{ ...step, title: 'Older' }, 0],
    [{ ...step, id: 'mine', updated_at: T2 }, 0],
    [{ id: 'lost', title: 'No goal', updated_at: T2 }, 0],
  ]
  store._run("UPDATE goal_steps SET task_id = 'task' WHERE id = 's'")
  for (const [row, written] of cases) expect(apply(row), JSON.stringify(row)).toBe(written)
  expect(store.sharedGoals.getSharedRow('goal_steps', 's')).toMatchObject({
    title: 'Two',
    shared_id: 'g',
    updated_at: T2,
  })
  expect(store.grove.sharedOutboxCount()).toBe(0)

  expect(store.sharedGoals.applyShared('goal_steps', [], [{ id: 's', at: T1 }, { id: 'mine' }]).deleted).toBe(
    0,
  )
  expect(store.sharedGoals.applyShared('goal_steps', [], [{ id: 's', at: T2 }]).deleted).toBe(1)
  expect(() => store.sharedGoals.applyShared('tasks')).toThrow('Not a shared-goal table: tasks')
})

test('a goal is shared, kept as a copy and dropped with everything that points at it', async () => {
  const store = await withGrove()
  for (const sql of [
    "INSERT INTO goals (id, title) VALUES ('g', 'Read')",
    "INSERT INTO goal_phases (id, goal_id, title) VALUES ('p', 'g', 'Phase')",
    "INSERT INTO goal_steps (id, goal_id, phase_id, title, done) VALUES ('s1', 'g', 'p', 'Mine', 1), ('s2', 'g', 'none', 'Theirs', 0)",
    "INSERT INTO goal_activity (id, goal_id, type, created_at) VALUES ('a', 'g', 'made', 'x')",
    "INSERT INTO habits (id, title, goal_id) VALUES ('h', 'Read', 'g')",
    "INSERT INTO note_links (id, note_id, target_type, target_id) VALUES ('l', 'n', 'goal', 'g'), ('l2', 'n', 'task', 'g')",
  ]) {
    await store.query(sql)
  }
  store._run('DELETE FROM sync_outbox')

  const shared = store.sharedGoals.shareGoalLocal('g', { goalId: 'G', steps: { s1: 'S1', s2: 'S2' } })
  expect(shared).toMatchObject({ goalId: 'G', steps: { s1: 'S1', s2: 'S2' } })
  expect(store.sharedGoals.sharedRowsOf('G').goal_steps).toMatchObject([
    { id: 'S1', phase_id: shared?.phases['p'], done: 1 },
    { id: 'S2', phase_id: null },
  ])
  expect(outbox(store, 'shared_outbox')).toEqual(
    ['goal_activity', 'goal_phases', 'goal_steps', 'goals'].map((t) => `upsert ${t}`),
  )
  expect(outbox(store, 'sync_outbox')).toContain('delete goals')
  const links = () => [
    store._get('SELECT goal_id FROM habits'),
    ...store._all('SELECT target_id FROM note_links ORDER BY id'),
  ]
  expect(links()).toEqual([{ goal_id: 'G' }, { target_id: 'G' }, { target_id: 'g' }])
  expect(store.sharedGoals.shareGoalLocal('G')).toBeNull()
  await store.query("INSERT INTO goals (id, title) VALUES ('other', 'Other')")
  expect(() => store.sharedGoals.shareGoalLocal('other', { goalId: 'G' })).toThrow('already in use')

  store.sharedGoals.applyShared('goal_steps', [
    { id: 'S2', goal_id: 'G', title: 'Theirs', done: 1, done_by: 'u', updated_at: '2999' },
  ])
  const kept = store.sharedGoals.keepSharedCopy('G')
  expect(store.sharedGoals.sharedItemIds()).toEqual([])
  expect(store.grove.sharedOutboxCount()).toBe(0)
  expect(
    store._all('SELECT title, done, done_by, goal_id, shared_id FROM goal_steps ORDER BY title'),
  ).toEqual([
    { title: 'Mine', done: 1, done_by: null, goal_id: kept?.goalId, shared_id: null },
    { title: 'Theirs', done: 0, done_by: null, goal_id: kept?.goalId, shared_id: null },
  ])
  expect(links()[0]).toEqual({ goal_id: kept?.goalId })
  expect(store.getSyncState('applying')).toBe('0')

  const again = store.sharedGoals.shareGoalLocal(kept?.goalId ?? '')
  expect(store.sharedGoals.dropShared(again?.goalId ?? '')).toBe(5)
  expect([links()[0], store.grove.sharedOutboxCount()]).toEqual([{ goal_id: null }, 0])
  expect([store.sharedGoals.dropShared('none'), store.sharedGoals.keepSharedCopy('none')]).toEqual([0, null])
})

test('every shared row can be queued again', async () => {
  const store = await openStore()
  expect(store.grove.requeueShared()).toBe(0)
  store.sharedGoals.applyShared('goals', [
    { id: 'g', title: 'G' },
    { id: 'h', title: 'H' },
  ])
  store.sharedGoals.applyShared('goal_steps', [{ id: 's', goal_id: 'g', title: 'S' }])
  expect([store.grove.requeueShared('g'), store.grove.requeueShared()]).toEqual([2, 3])
  expect([...store.grove.sharedPending().keys()]).toEqual([
    'goals|{"id":"g"}',
    'goal_steps|{"id":"s"}',
    'goals|{"id":"h"}',
  ])
  expect(store.grove.clearSharedOutbox(['3', 'x', 4.5, 1])).toBe(2)
})

test('habits carry only a link, and a check-in without a day counts on its local day', async () => {
  const store = await withGrove()
  await store.query(
    "INSERT INTO habits (id, title, shared_habit_id) VALUES ('h', 'Read', NULL), ('e', 'Empty', '')",
  )
  expect([
    store.sharedGoals.setHabitLink('h', 'item'),
    store.sharedGoals.setHabitLink('none', 'item'),
  ]).toEqual([1, 0])
  expect(store.sharedGoals.linkedHabits()).toEqual([{ id: 'h', title: 'Read', shared_habit_id: 'item' }])
  const noon = new Date(2026, 4, 3, 12).toISOString()
  await store.query(
    "INSERT INTO habit_logs (id, habit_id, completed_at, day, kind) VALUES ('1', 'h', ?, NULL, NULL), ('2', 'h', ?, '2026-05-01', 'more')",
    [noon, noon],
  )
  expect(store.sharedGoals.habitLogsSince('h', '2026-05-02')).toEqual([{ day: '2026-05-03', kind: 'done' }])
  expect(store.sharedGoals.unlinkHabitsOfItem('item')).toBe(1)
  expect(store.sharedGoals.getHabitRow('h')).toMatchObject({ title: 'Read', shared_habit_id: null })
})
