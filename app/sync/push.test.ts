import { expect, test } from 'vitest'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { openStore } from '../database/testStore.ts'
import { SetAside } from './delivery.ts'
import { pushAll, pushOutbox } from './push.ts'
import { SyncError } from './SyncError.ts'
import type { CycleContext } from './syncedTables.ts'
import { scriptedCloud } from './testCloud.ts'

const context: CycleContext = { diaryReady: false, vaultHold: false }

async function syncingStore(): Promise<DatabaseManager> {
  const store = await openStore()
  store.setSyncState('enabled', '1')
  return store
}
const addLabels = (store: DatabaseManager, count: number, name = 'A') =>
  store._transaction(() => {
    for (let id = 0; id < count; id++)
      store._run('INSERT INTO labels (id, name) VALUES (?, ?)', [String(id), name])
  })

test('many changes go up in slices, each settled as soon as the cloud has it', async () => {
  const store = await syncingStore()
  addLabels(store, 450)
  const waiting: number[] = []
  const { cloud, calls } = scriptedCloud(() => {
    waiting.push(store.changes.outboxCount())
    if (waiting.length === 2) throw new SyncError('offline')
    return undefined
  })
  await expect(pushOutbox(store, cloud, context)).rejects.toThrow('offline')
  expect(store.changes.outboxCount()).toBe(250)
  expect(await pushOutbox(store, cloud, context)).toBe(250)
  expect(waiting).toEqual([450, 250, 250, 50])
  expect(calls.map((call) => (call.name === 'push' ? call.rows.length : call))).toEqual([200, 200, 200, 50])
})

test('deletes go up with the time at which each was made', async () => {
  const store = await syncingStore()
  addLabels(store, 300)
  store.changes.clearOutbox(store.changes.getOutbox(1000).map(({ id }) => id))
  store._run("DELETE FROM labels WHERE id IN ('1', '2')")
  await expect.poll(() => store._isoNow()).not.toBe(store.changes.getOutbox()[0]?.at)
  store._run('DELETE FROM labels')
  store._run("INSERT INTO labels (id, name) VALUES ('1', 'back')")
  const { cloud, calls } = scriptedCloud()
  await pushOutbox(store, cloud, context)
  expect(calls.map((call) => (call.name === 'del' ? call.keys.length : call.name))).toEqual([
    'push',
    1,
    200,
    98,
  ])
  expect(new Set(calls.map((call) => (call.name === 'del' ? call.at : ''))).size).toBe(3)
  expect(store.changes.outboxCount()).toBe(0)
})

test('what turned shared leaves the personal cloud, and later changes of it send nothing', async () => {
  const store = await syncingStore()
  store._run("INSERT INTO goals (id, title) VALUES ('a', 'A'), ('b', 'B')")
  store.changes.clearOutbox(store.changes.getOutbox().map(({ id }) => id))
  store._run("UPDATE goals SET shared_id = 'a' WHERE id = 'a'")
  store.changes.queue('goals', { id: 'a' })
  store.changes.queue('goals', { id: 'gone' })
  store._run("UPDATE goals SET shared_id = 'b' WHERE id = 'b'")
  const { cloud, calls } = scriptedCloud()
  await pushOutbox(store, cloud, context)
  expect(calls).toEqual([{ name: 'del', table: 'goals', keys: [{ id: 'b' }], at: expect.any(String) }])
  expect(store.changes.outboxCount()).toBe(0)
})

test('a change made while its row is on the way waits for the next cycle; the diary waits for its key', async () => {
  const store = await syncingStore()
  addLabels(store, 1)
  store._run("INSERT INTO diary_entries (id) VALUES ('d')")
  const { cloud } = scriptedCloud(() => void store._run("UPDATE labels SET name = 'B'"))
  expect(await pushOutbox(store, cloud, context)).toBe(1)
  expect([...store.changes.pendingMap().keys()]).toEqual(['diary_entries|{"id":"d"}', 'labels|{"id":"0"}'])
})

test('long rows end a call early', async () => {
  const store = await syncingStore()
  addLabels(store, 5, 'x'.repeat(900_000))
  const { cloud, calls } = scriptedCloud()
  await pushAll(store, cloud, 'labels', context)
  expect(calls.map((call) => (call.name === 'push' ? call.rows.length : 0))).toEqual([2, 2, 1])
})

test.each(['whole table', 'changes'])(
  'a row that the cloud cannot take stays queued, and the others go up: %s',
  async (way) => {
    const store = await syncingStore()
    if (way === 'whole table') store.setSyncState('enabled', '0')
    addLabels(store, 20)
    const refusal = new SyncError('other', 'refused', { backendCode: '22P05' })
    const taken: unknown[] = []
    const { cloud } = scriptedCloud((call) => {
      if (call.name !== 'push') return undefined
      if (call.rows.some(({ id }) => id === '7')) throw refusal
      taken.push(...call.rows)
      return undefined
    })
    const aside = new SetAside()
    const sent =
      way === 'whole table'
        ? await pushAll(store, cloud, 'labels', context, aside)
        : await pushOutbox(store, cloud, context, aside)
    expect([sent, aside.refusal()]).toEqual([19, refusal])
    expect(taken).toHaveLength(19)
    expect([...store.changes.pendingMap().keys()]).toEqual(['labels|{"id":"7"}'])
  },
)
