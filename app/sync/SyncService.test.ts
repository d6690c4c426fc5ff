import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { setImmediate as turn } from 'node:timers/promises'
import { expect, test, vi } from 'vitest'
import { newAccount, theCloud } from '../../tests/cloud.ts'
import { SAFETY_COPY_FILE } from '../database/safetyCopies.ts'
import { SYNC_TABLES } from '../database/tables.ts'
import { SyncError } from './SyncError.ts'
import { scriptedCloud } from './testCloud.ts'
import { ada, bob, patience, startService } from './testService.ts'

async function setUp(answer?: Parameters<typeof scriptedCloud>[0], user: typeof ada | null = ada) {
  const { cloud, calls } = scriptedCloud(answer)
  return { ...(await startService({ user, cloud })), calls }
}

test('signed in, it syncs by itself and after every change; each state is told once', async () => {
  const { store, ask, events, reaches, calls } = await setUp()
  await reaches({ state: 'synced' })
  const told = events('sync:status').length
  await ask('status')
  expect(events('sync:status')).toHaveLength(told)
  expect(await ask('status')).toMatchObject({
    pending: 0,
    email: 'ada@example.test',
    diary: 'needsPassphrase',
  })
  await store.query("INSERT INTO labels (id, name) VALUES ('a', 'A')")
  await expect.poll(() => calls.some((call) => call.name === 'push'), patience).toBe(true)
})

test('on a full disk sync and Grove say why they do not start, and leave the application alone', async () => {
  const complaints = vi.spyOn(console, 'error').mockReturnValue()
  const { ask, askGrove } = await startService({ user: null, hasGrove: true, isFull: true })
  await expect
    .poll(() => complaints.mock.calls.map(([text]) => String(text).split(' ')[0]).toSorted(), patience)
    .toEqual(['Grove', 'Sync'])
  expect([(await ask('status')).state, (await askGrove('status')).state]).toEqual(['off', 'signedOut'])
})

test('what a pull wrote is told, and is no change of this PC', async () => {
  const row = { id: 'a', name: 'A', updated_at: '2026', synced_at: '2026-03-01T10:00:00.000Z' }
  let isNew = true
  const { events, reaches, ask } = await setUp((call) => {
    if (call.name !== 'pull' || call.since['labels'] !== null || !isNew) return undefined
    isNew = false
    return { labels: [row] }
  })
  await reaches({ state: 'synced' })
  expect(events('sync:applied')).toEqual([['labels']])
  expect((await ask('status')).pending).toBe(0)
})

test('what has come is told although the cycle fails after it', async () => {
  const row = { id: 'a', name: 'A', updated_at: '2026', synced_at: '2026-03-01T10:00:00.000Z' }
  let hasCome = false
  const { events, reaches } = await setUp((call) => {
    if (hasCome) throw new SyncError('offline')
    hasCome = call.name === 'pull' && call.since['labels'] === null
    return hasCome ? { labels: [row], more: ['labels'] } : undefined
  })
  await reaches({ state: 'offline', copy: 'downloading' })
  expect(events('sync:applied')).toEqual([['labels']])
})

test('offline and failing clouds have words of their own', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  let failure: SyncError | null = new SyncError('unreachable', 'resting')
  const { pc, ask, reaches } = await setUp(() => {
    if (failure) throw failure
    return undefined
  })
  await reaches({ state: 'error' })
  expect((await ask('status')).error).toEqual({ code: 'unreachable', message: 'resting' })
  pc.online = false
  await ask('now')
  await reaches({ state: 'offline' })
  pc.online = true
  failure = null
  await ask('now')
  await reaches({ state: 'synced' })
})

test('data is removed only once the cloud has it, or when the user insists', async () => {
  const failure = new SyncError('offline')
  let isDown = true
  const { store, ask, events, calls, pc } = await setUp(() => {
    if (isDown) throw failure
    return undefined
  })
  await store.query("INSERT INTO labels (id, name) VALUES ('older-than-the-account', 'A')")
  store.importAll({ labels: store.changes.allRows('labels') })
  const copy = join(store.storageInfo().folder, SAFETY_COPY_FILE)
  expect(existsSync(copy)).toBe(true)

  expect(await ask('signOut', { wipe: true })).toMatchObject({ ok: false, error: { code: 'unsynced' } })
  store._run("INSERT INTO diary_entries (id) VALUES ('d')")
  const asked = calls.length
  expect(await ask('signOut', { wipe: true })).toMatchObject({ error: { code: 'diaryNotSynced' } })
  expect(calls).toHaveLength(asked)

  const force = ['diaryNotSynced']
  expect(await ask('signOut', { wipe: true, force })).toMatchObject({ error: { code: 'unsynced' } })
  isDown = false
  // As Grove does when the session ends.
  pc.beforeSignOut = async () => store.setSyncState('parked_shared', '{}')
  expect(await ask('signOut', { wipe: true, force })).toMatchObject({ error: { code: 'oldCopies' } })
  expect(await ask('signOut', { wipe: true, force: [...force, 'oldCopies'] })).toMatchObject({
    ok: true,
    status: { state: 'off', email: null },
    auth: { signedIn: false },
  })
  expect(calls.some((call) => call.name === 'push' && call.table === 'labels')).toBe(true)
  expect(store.changes.allRows('labels')).toEqual([])
  expect(existsSync(copy)).toBe(false)
  expect(store.getSyncState('parked_shared')).toBeNull()
  expect(events('sync:applied')).toEqual([['*']])
})

test('another account is asked once what to do with the data that is here', async () => {
  const { store, ask, events, reaches, signIn } = await setUp()
  await reaches({ state: 'synced' })
  await store.query("INSERT INTO labels (id, name) VALUES ('a', 'A')")
  await ask('signOut', {})
  expect(store.changes.allRows('labels')).toHaveLength(1)
  signIn(bob)
  await reaches({ needsDecision: true })
  await ask('now')
  await expect.poll(() => events('sync:needsDecision'), patience).toEqual([{ email: 'bob@example.test' }])
  await ask('decide', 'wipeLocal', ['unsynced'])
  await reaches({ state: 'synced' })
  expect(store.changes.allRows('labels')).toEqual([])
  expect(events('sync:applied')).toEqual([['*']])
  expect((await ask('status')).needsDecision).toBe(false)
})

test('an answered question is not asked again while the cloud is out of reach', async () => {
  const { store, pc, ask, events, reaches, signIn } = await setUp()
  await reaches({ state: 'synced' })
  await store.query("INSERT INTO labels (id, name) VALUES ('a', 'A')")
  await ask('signOut', {})
  signIn(bob)
  await reaches({ needsDecision: true })
  pc.online = false
  await ask('decide', 'wipeLocal', ['unsynced'])
  await reaches({ state: 'offline', needsDecision: false })
  await store.query("INSERT INTO labels (id, name) VALUES ('written-since', 'B')")
  pc.online = true
  await ask('now')
  await reaches({ state: 'synced' })
  expect(store.changes.allRows('labels')).toMatchObject([{ id: 'written-since' }])
  expect(events('sync:needsDecision')).toHaveLength(1)
})

test('offline, every window hears how many changes wait', async () => {
  const { store, pc, ask, events, reaches } = await setUp()
  await reaches({ state: 'synced' })
  pc.online = false
  await ask('now')
  await reaches({ state: 'offline' })
  await store.query("INSERT INTO labels (id, name) VALUES ('a', 'A')")
  await store.query("INSERT INTO labels (id, name) VALUES ('b', 'B')")
  await turn()
  expect(events('sync:status').at(-1)).toMatchObject({ pending: 2 })
})

test('data that has been removed does not come back with a session that is renewed on the way out', async () => {
  const row = { id: 'a', name: 'A', updated_at: '2026', synced_at: '2026-03-01T10:00:00.000Z' }
  const { store, pc, ask, reaches, signIn } = await setUp((call) =>
    call.name === 'pull' && 'labels' in call.since ? { labels: [row] } : undefined,
  )
  await reaches({ state: 'synced' })
  expect(store.changes.allRows('labels')).toHaveLength(1)
  pc.beforeSignOut = async () => {
    signIn(ada)
    await new Promise((resolve) => setTimeout(resolve, 500))
  }
  expect(await ask('signOut', { wipe: true })).toMatchObject({ ok: true })
  expect(store.changes.allRows('labels')).toEqual([])
})

test('the cloud diary is removed after what is still on its way there', async () => {
  let arrive = () => {}
  const { store, ask, reaches, calls } = await setUp((call) =>
    call.name === 'push' ? new Promise<void>((resolve) => (arrive = resolve)) : undefined,
  )
  await reaches({ state: 'synced' })
  await store.query("INSERT INTO labels (id, name) VALUES ('a', 'A')")
  await expect.poll(() => calls.some(({ name }) => name === 'push'), patience).toBe(true)
  const reset = ask('resetDiaryCloud')
  await turn()
  expect(calls.some(({ name }) => name === 'purge')).toBe(false)
  arrive()
  expect(await reset).toMatchObject({ ok: true })
  expect(calls.filter(({ name }) => name === 'purge')).toHaveLength(4)
})

test('signed out, nothing runs, and settings wait for the next account', async () => {
  const { ask, calls } = await setUp(undefined, null)
  expect(await ask('now')).toMatchObject({ state: 'off', diary: 'off', email: null })
  expect(await ask('setDiaryPassphrase', 'long enough')).toMatchObject({
    error: { message: 'Sign in first.' },
  })
  expect(await ask('pushSettings', { data: {}, at: '2026-01-01' })).toBe(true)
  expect(await ask('pushSettings', { data: {}, at: '2026-01-01' })).toBe(false)
  expect(await ask('pushSettings', { data: 'text', at: '2027-01-01' })).toBe(false)
  expect(calls).toEqual([])
})

test('nothing of one account reaches the next one on the same PC', async () => {
  const [first, second] = [await newAccount(), await newAccount()]
  const { store, ask, signIn, reaches } = await startService({ user: first })
  await reaches({ state: 'synced' })
  await ask('setDiaryPassphrase', 'a walk by the sea')
  store._run("INSERT INTO diary_entries (id, content) VALUES ('d', 'of-the-first')")
  store._run("INSERT INTO app_meta (key, value) VALUES ('state:user-profile', 'of-the-first')")
  store._run("INSERT INTO tasks (id, title, created_at) VALUES ('t', 'of-the-first', 'now')")
  await ask('pushSettings', { data: { name: 'of-the-first' }, at: store._isoNow() })
  await ask('now')
  await reaches({ state: 'synced', pending: 0, diary: 'on' })

  expect(await ask('signOut', { wipe: true })).toMatchObject({ ok: true })
  signIn(second)
  await reaches({ state: 'synced', diary: 'needsPassphrase' })
  expect(await ask('getSettings')).toBeNull()
  expect(JSON.stringify(await store.exportAll())).not.toContain('of-the-first')

  const { sql } = await theCloud()
  const stored = await Promise.all(
    [...SYNC_TABLES.map(({ name }) => name), 'user_settings'].map(
      (name) => sql`SELECT * FROM ${sql(name)} WHERE user_id = ${second.userId}`,
    ),
  )
  expect(stored.flat()).toEqual([])
}, 120_000)
