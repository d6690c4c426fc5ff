import { expect, test, vi } from 'vitest'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { openStore } from '../database/testStore.ts'
import { createDiary } from './diary/diaryCloud.ts'
import { createMemoryStorage } from './diary/keyStorage.ts'
import { createEngine, CURRENT_MS, CycleEnded, type SyncUser } from './engine.ts'
import { queue, remote } from './settingsSync.ts'
import { SyncError } from './SyncError.ts'
import { scriptedCloud } from './testCloud.ts'

const ada: SyncUser = { userId: 'ada', email: 'ada@example.test' }
const bob: SyncUser = { userId: 'bob', email: 'bob@example.test' }

function engineOn(store: DatabaseManager, answer?: Parameters<typeof scriptedCloud>[0]) {
  const pc = { user: ada as SyncUser | null }
  const onWiped = vi.fn()
  const { cloud, calls } = scriptedCloud(answer)
  const diary = createDiary({
    store,
    storage: createMemoryStorage(),
    getUserId: () => pc.user?.userId ?? null,
  })
  const engine = createEngine({ store, cloud, diary, getUser: () => pc.user, onWiped })
  return { engine, pc, calls, onWiped }
}
const addLabel = (store: DatabaseManager, id: string) =>
  store._run('INSERT INTO labels (id, name) VALUES (?, ?)', [id, id])
const labels = (store: DatabaseManager) => store.changes.allRows('labels').map(({ id }) => id)

test('the first cycle sends every table whole; the next one costs two requests and no write', async () => {
  const store = await openStore()
  addLabel(store, 'old')
  const { engine, calls } = engineOn(store)
  expect(engine.owesUpload()).toBe(true)
  expect(await engine.cycle()).toEqual({
    status: 'ok',
    pushed: 0,
    applied: [],
    settings: false,
    refusal: null,
  })
  expect(calls.filter(({ name }) => name === 'push')).toHaveLength(1)
  expect(engine.owesUpload()).toBe(false)

  calls.length = 0
  const writes = () => store._get<{ n: number }>('SELECT total_changes() AS n')?.n
  const before = writes()
  await engine.cycle()
  expect(calls.map(({ name }) => name)).toEqual(['pull', 'pull'])
  expect(writes()).toBe(before)
})

test('an account whose first sync breaks off has not synced, whoever did here before', async () => {
  const store = await openStore()
  let isDown = false
  const { engine, pc } = engineOn(store, () => {
    if (isDown) throw new SyncError('unreachable')
    return undefined
  })
  await engine.cycle()
  expect(engine.lastSyncedAt()).not.toBeNull()
  engine.stop()
  expect(engine.lastSyncedAt()).not.toBeNull()
  isDown = true
  pc.user = bob
  engine.decide('merge')
  await expect(engine.cycle()).rejects.toMatchObject({ code: 'unreachable' })
  expect(engine.lastSyncedAt()).toBeNull()
})

test('the first download lasts across a restart, and after it a PC is behind until it has heard the account', async () => {
  const store = await openStore()
  const broken = engineOn(store, () => Promise.reject(new SyncError('offline'))).engine
  expect(broken.copy()).toBe('current')
  await expect(broken.cycle()).rejects.toMatchObject({ code: 'offline' })

  const restarted = engineOn(store).engine
  expect(restarted.copy()).toBe('downloading')
  await restarted.cycle()
  expect(restarted.copy()).toBe('current')
  expect(engineOn(store).engine.copy()).toBe('behind')

  const afterSleep = vi.spyOn(Date, 'now').mockReturnValue(Date.now() + CURRENT_MS)
  expect(restarted.copy()).toBe('behind')
  afterSleep.mockRestore()
  restarted.stop()
  expect(restarted.copy()).toBe('current')
})

test('an upload that breaks off goes on with the table where it stopped', async () => {
  const store = await openStore()
  for (const id of ['a', 'b'])
    store._run('INSERT INTO tasks (id, title, created_at) VALUES (?, ?, ?)', [id, id, id])
  addLabel(store, 'l')
  let isDown = true
  const { engine, calls } = engineOn(store, (call) => {
    if (isDown && call.name === 'push' && call.table === 'labels') throw new SyncError('unreachable')
    return undefined
  })
  await expect(engine.cycle()).rejects.toMatchObject({ code: 'unreachable' })
  expect(engine.owesUpload()).toBe(true)
  isDown = false
  calls.length = 0
  await engine.cycle()
  expect(calls.flatMap((call) => (call.name === 'push' ? call.table : []))).toEqual(['labels'])
})

test('another account is asked first; its answer holds for it alone and once', async () => {
  const store = await openStore()
  addLabel(store, 'of-ada')
  const { engine, pc, calls, onWiped } = engineOn(store)
  await engine.cycle()
  addLabel(store, 'gone')
  queue(store, { theme: 'ada' }, '2026-03-01T08:00:00.000Z')
  engine.stop()
  store._run("DELETE FROM labels WHERE id = 'gone'")

  pc.user = bob
  calls.length = 0
  expect(engine.lastSyncedAt()).toBeNull()
  expect(await engine.cycle()).toEqual({ status: 'needsDecision', email: 'bob@example.test' })
  expect(calls).toEqual([])

  engine.decide('merge')
  pc.user = { userId: 'cyd', email: null }
  expect(await engine.cycle()).toEqual({ status: 'needsDecision', email: null })
  expect(labels(store)).toEqual(['of-ada'])

  pc.user = bob
  engine.decide('wipeLocal')
  await engine.cycle()
  expect(labels(store)).toEqual([])
  expect(onWiped).toHaveBeenCalledOnce()
  expect(calls.filter(({ name }) => name !== 'pull')).toEqual([])
})

test('keeping both takes the rows along, but none of the deletes and diary keys of the account before', async () => {
  const store = await openStore()
  const { engine, pc, calls } = engineOn(store)
  await engine.cycle()
  addLabel(store, 'stays')
  addLabel(store, 'gone')
  queue(store, { theme: 'ada' }, '2026-03-01T08:00:00.000Z')
  store._run(
    "INSERT INTO app_meta (key, value) VALUES ('diary_sync_params', '{}'), ('diary_vault_offer:x', '')",
  )
  engine.stop()
  store._run("DELETE FROM labels WHERE id = 'gone'")
  pc.user = bob
  calls.length = 0
  await engine.cycle()
  engine.decide('merge')
  await engine.cycle()
  expect(calls.filter(({ name }) => name !== 'pull')).toEqual([
    expect.objectContaining({ name: 'push', table: 'labels' }),
    // Waited since before the sign-out.
    expect.objectContaining({ name: 'push', table: 'labels' }),
    // This account has none of its own.
    { name: 'pushSettings', data: { theme: 'ada' } },
  ])
  expect(labels(store)).toEqual(['stays'])
})

test('removing the data leaves nothing of the account, and the next one is not asked', async () => {
  const store = await openStore()
  const { engine, pc, onWiped } = engineOn(store, (call) =>
    call.name === 'pull' && 'user_settings' in call.since
      ? { user_settings: [{ data: { theme: 'ada' }, updated_at: '2026', synced_at: '2026' }] }
      : undefined,
  )
  expect(await engine.cycle()).toMatchObject({ settings: true })
  addLabel(store, 'a')
  engine.stop({ wipe: true })
  expect(onWiped).toHaveBeenCalledOnce()
  expect([labels(store), remote(store), engine.pending()]).toEqual([[], null, 0])
  pc.user = bob
  expect(await engine.cycle()).toMatchObject({ status: 'ok' })
})

test('what comes after the account has left is neither stored nor answered', async () => {
  const store = await openStore()
  const { engine, pc } = engineOn(store, (call) => {
    if (call.name !== 'pull' || !('labels' in call.since)) return undefined
    pc.user = bob
    return { labels: [{ id: 'of-ada', name: 'A', updated_at: 'z', synced_at: 'z' }] }
  })
  await expect(engine.cycle()).rejects.toThrow(CycleEnded)
  expect(labels(store)).toEqual([])

  // Nobody has to wait for a request that hangs.
  const hanging = engineOn(await openStore(), () => new Promise(() => {}))
  const cycle = hanging.engine.cycle()
  hanging.engine.interrupt()
  await expect(cycle).rejects.toThrow(CycleEnded)
})

test('a failure tells the log where it happened, without the rows that the backend quotes', async () => {
  const store = await openStore()
  addLabel(store, 'a')
  const { engine } = engineOn(store, (call) => {
    if (call.name === 'push')
      throw new SyncError('other', 'Sync ran into a problem.', { raw: 'my secret', backendCode: '42501' })
    return undefined
  })
  await expect(engine.cycle()).rejects.toThrow('[pushAll:labels] Sync ran into a problem. (42501)')
})

test('what waits is counted by row, and the diary only once it takes part', async () => {
  const store = await openStore()
  const { engine } = engineOn(store)
  await engine.cycle()
  addLabel(store, 'a')
  store._run("UPDATE labels SET name = 'B'")
  store._run("INSERT INTO diary_entries (id) VALUES ('d')")
  expect(engine.pending()).toBe(1)
  queue(store, {}, '2026')
  expect(engine.pending()).toBe(2)
})
