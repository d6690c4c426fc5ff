import { expect, test, vi } from 'vitest'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { openStore } from '../database/testStore.ts'
import { createPull, readCursors } from './pull.ts'
import type { CloudRow, CycleContext } from './syncedTables.ts'
import { SyncError } from './SyncError.ts'
import { scriptedCloud } from './testCloud.ts'
import type { SyncCloud } from './transport.ts'

const context: CycleContext = { diaryReady: false, vaultHold: false }
const OLD = '2026-03-01T08:00:00.000Z'
const SAME = '2026-03-01T09:00:00.000Z'
const NEW = '2026-03-01T10:00:00.000Z'

const label = (id: string, fields: CloudRow = {}): CloudRow => ({
  id,
  name: 'theirs',
  updated_at: NEW,
  synced_at: '2026-03-01T10:00:01.500Z',
  deleted_at: null,
  ...fields,
})

/** Answers each call with the next page; then there is nothing new. */
function pagesOf(...pages: readonly Readonly<Record<string, readonly unknown[]>>[]) {
  const left = [...pages]
  return scriptedCloud(() => left.shift())
}
/** Answers the tables that have changed. */
async function pull(store: DatabaseManager, cloud: ReturnType<typeof pagesOf>['cloud']) {
  const applied = new Set<string>()
  await createPull(store)(cloud, { ...context, onApplied: (table) => applied.add(table) })
  return [...applied]
}

test.each([
  { name: 'a newer row', row: {}, left: 'theirs' },
  { name: 'a row as old', row: { updated_at: SAME }, left: 'ours' },
  { name: 'an older row', row: { updated_at: OLD }, left: 'ours' },
  { name: 'a later delete', row: { deleted_at: NEW }, left: undefined },
  { name: 'a delete as old', row: { deleted_at: SAME, updated_at: SAME }, left: undefined },
  { name: 'an earlier delete', row: { deleted_at: OLD, updated_at: OLD }, left: 'ours' },
  { name: 'a newer row over a waiting change', row: {}, left: 'ours', waits: true },
  { name: 'a later delete over a waiting change', row: { deleted_at: NEW }, left: 'ours', waits: true },
])('$name', async ({ row, left, waits = false }) => {
  const store = await openStore()
  store.setSyncState('enabled', waits ? '1' : '0')
  store._run("INSERT INTO labels (id, name, updated_at) VALUES ('a', 'ours', ?)", [SAME])
  const { cloud } = pagesOf({ labels: [label('a', row)] })
  const changed = await pull(store, cloud)
  expect(store.changes.getRow('labels', { id: 'a' })?.['name']).toBe(left)
  expect(changed).toEqual(left === 'ours' ? [] : ['labels'])
  expect(store.changes.outboxCount()).toBe(waits ? 1 : 0)
})

test('a shared goal is never changed by the personal cloud', async () => {
  const store = await openStore()
  store._run("INSERT INTO goals (id, title, shared_id, updated_at) VALUES ('a', 'ours', 'a', ?)", [OLD])
  const { cloud } = pagesOf({ goals: [{ id: 'a', title: 'theirs', updated_at: NEW, synced_at: NEW }] })
  expect(await pull(store, cloud)).toEqual([])
})

test('full pages go on from the last stamp that is surely complete; cursors rest two seconds back', async () => {
  const store = await openStore()
  const stampOf = (at: number) => new Date(Date.parse(NEW) + Math.floor(at / 2) * 10).toISOString()
  const rows = Array.from({ length: 510 }, (_, at) => label(`${at}`, { synced_at: stampOf(at) }))
  const { cloud, calls } = pagesOf(
    { labels: rows.slice(0, 500), events: [{ id: 'e', title: 'E', start_at: NEW, synced_at: stampOf(0) }] },
    { labels: rows.slice(498) },
  )
  expect(await pull(store, cloud)).toEqual(['events', 'labels'])
  expect(calls).toHaveLength(2)
  expect(calls[1]).toEqual({ name: 'pull', since: { labels: stampOf(497) } })
  expect(store.changes.allRows('labels')).toHaveLength(510)
  expect(readCursors(store)).toEqual({
    labels: new Date(Date.parse(stampOf(509)) - 2000).toISOString(),
    events: '2026-03-01T09:59:58.000Z',
  })
})

test('a long answer that was cut off goes on behind its last row', async () => {
  const store = await openStore()
  const { cloud, calls } = pagesOf(
    { labels: [label('a')], more: ['labels', 'events'] },
    { labels: [label('b')], events: [] },
  )
  await pull(store, cloud)
  expect(calls.slice(1)).toEqual([
    { name: 'pull', since: { labels: '2026-03-01T10:00:01.500Z', events: null } },
  ])
})

test('what was read again after the overlap is not fetched a third time', async () => {
  vi.useFakeTimers({ toFake: ['performance'] })
  const store = await openStore()
  const { cloud, calls } = scriptedCloud(() => ({ labels: [label('a')] }))
  const pullAll = createPull(store)
  for (let cycle = 0; cycle < 3; cycle++) {
    await pullAll(cloud, context)
    vi.advanceTimersByTime(2500)
  }
  vi.useRealTimers()
  expect(calls.map((call) => (call.name === 'pull' ? call.since['labels'] : ''))).toEqual([
    null,
    '2026-03-01T09:59:59.500Z',
    '2026-03-01T10:00:01.500Z',
  ])
})

test('a row that cannot be stored or read keeps no other away, and is asked for again', async () => {
  const warn = vi.spyOn(console, 'warn').mockReturnValue()
  const store = await openStore()
  const early = '2026-03-01T10:00:00.000Z'
  const { cloud } = pagesOf({
    labels: [7, label('nameless', { name: null, synced_at: early }), label('b')],
  })
  expect(await pull(store, cloud)).toEqual(['labels'])
  expect(store.changes.allRows('labels').map(({ id }) => id)).toEqual(['b'])
  expect(readCursors(store)['labels']).toBe('2026-03-01T09:59:58.000Z')
  expect(warn.mock.calls.map(([text]) => String(text))).toEqual([
    '[sync] skipped a malformed labels row from the cloud',
    '[sync] could not store a labels row:',
  ])
})

test('after an answer that did not arrive less is asked for, until the line bears more', async () => {
  const store = await openStore()
  const limits: unknown[] = []
  const cloud: SyncCloud = {
    ...scriptedCloud().cloud,
    async pull(_since, limit) {
      limits.push(limit)
      if (limits.length === 1) throw new SyncError('offline')
      return {}
    },
  }
  const pullAll = createPull(store)
  await expect(pullAll(cloud, context)).rejects.toThrow()
  for (let cycle = 0; cycle < 4; cycle++) await pullAll(cloud, context)
  expect(limits).toEqual([500, 64, 128, 256, 500])
})
