import { existsSync } from 'node:fs'
import { join } from 'node:path'
import { expect, onTestFinished, test, vi } from 'vitest'
import type { ServiceResult, SyncStatus } from '@bridge/status.ts'
import type { Accounts } from '../accounts/accounts.ts'
import { SAFETY_COPY_FILE } from '../database/backup.ts'
import { openStore } from '../database/testStore.ts'
import type { ServiceHost } from '../ServiceHost.ts'
import type { Handler, Shell } from '../shell/Shell.ts'
import { registerSync } from './register.ts'
import { SyncError } from './SyncError.ts'
import { scriptedCloud } from './testCloud.ts'

/** A busy machine takes its time. */
const poll = { timeout: 15_000 }

type Answer = SyncStatus & { readonly status: SyncStatus } & ServiceResult

/** The whole service on a real store, with accounts and a cloud that do as the test says. */
async function setUp(answer?: Parameters<typeof scriptedCloud>[0], signedIn: string | null = 'ada') {
  const store = await openStore()
  const { cloud, calls } = scriptedCloud(answer)
  const pc = { user: signedIn, online: true }
  const told: { readonly event: string; readonly payload: unknown }[] = []
  const handlers = new Map<string, Handler>()
  let sessionChanged = () => {}
  const session = () =>
    pc.user ? ({ userId: pc.user, email: `${pc.user}@example.test`, client: null } as never) : null
  const signIn = (user: string | null) => {
    pc.user = user
    sessionChanged()
  }
  const accounts: Accounts = {
    known: Promise.resolve(),
    getSyncSession: session,
    getSocialSession: session,
    onSessionChange: (listener) => {
      sessionChanged = listener
      return () => {}
    },
    onBeforeSignOut: () => () => {},
    signOut: async () => {
      signIn(null)
      return { ok: true, status: { signedIn: false, email: null, userId: null, resendSeconds: 60 } }
    },
  }
  const shell: Partial<Shell> = {
    userData: store.storageInfo().folder,
    messages: { handle: (channel, handler) => void handlers.set(channel, handler) },
    secrets: async () => null,
    isOnline: () => pc.online,
  }
  const host: ServiceHost = {
    store,
    shell: shell as Shell,
    tell: (event, payload) => void told.push({ event, payload }),
    isVisible: () => true,
    onEnd: (stop) => onTestFinished(stop),
  }
  registerSync(host, accounts, cloud)
  const ask = async (channel: string, payload?: unknown) =>
    (await handlers.get(`sync:${channel}`)?.(null as never, payload as never)) as Answer
  const events = (event: string) => told.filter((one) => one.event === event).map(({ payload }) => payload)
  const reaches = (state: string) => expect.poll(async () => (await ask('status')).state, poll).toBe(state)
  return { store, pc, calls, ask, events, reaches, signIn }
}

test('signed in, it syncs by itself and after every change; each state is told once', async () => {
  const { store, ask, events, reaches, calls } = await setUp()
  await reaches('synced')
  const told = events('sync:status').length
  await ask('status')
  expect(events('sync:status')).toHaveLength(told)
  expect(await ask('status')).toMatchObject({
    pending: 0,
    email: 'ada@example.test',
    diary: 'needsPassphrase',
  })
  await store.query("INSERT INTO labels (id, name) VALUES ('a', 'A')")
  await expect.poll(() => calls.some((call) => call.name === 'push'), poll).toBe(true)
})

test('what a pull wrote is told, and is no change of this PC', async () => {
  const row = { id: 'a', name: 'A', updated_at: '2026', synced_at: '2026-03-01T10:00:00.000Z' }
  let isNew = true
  const { events, reaches, ask } = await setUp((call) => {
    if (call.name !== 'pull' || !('labels' in call.since) || !isNew) return undefined
    isNew = false
    return { labels: [row] }
  })
  await reaches('synced')
  expect(events('sync:applied')).toEqual([['labels']])
  expect((await ask('status')).pending).toBe(0)
})

test('offline and failing clouds have words of their own', async () => {
  vi.spyOn(console, 'warn').mockReturnValue()
  let failure: SyncError | null = new SyncError('unreachable', 'resting')
  const { pc, ask, reaches } = await setUp(() => {
    if (failure) throw failure
    return undefined
  })
  await reaches('error')
  expect((await ask('status')).error).toEqual({ code: 'unreachable', message: 'resting' })
  pc.online = false
  await ask('now')
  await reaches('offline')
  pc.online = true
  failure = null
  await ask('now')
  await reaches('synced')
})

test('data is removed only once the cloud has it, or when the user insists', async () => {
  const failure = new SyncError('offline')
  let isDown = true
  const { store, ask, events, calls } = await setUp(() => {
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
  store._run('DELETE FROM diary_entries')

  isDown = false
  expect(await ask('signOut', { wipe: true })).toMatchObject({
    ok: true,
    status: { state: 'off', email: null },
    auth: { signedIn: false },
  })
  expect(calls.some((call) => call.name === 'push' && call.table === 'labels')).toBe(true)
  expect(store.changes.allRows('labels')).toEqual([])
  expect(existsSync(copy)).toBe(false)
  expect(events('sync:applied')).toEqual([['*']])
})

test('another account is asked once what to do with the data that is here', async () => {
  const { store, ask, events, reaches, signIn } = await setUp()
  await reaches('synced')
  await store.query("INSERT INTO labels (id, name) VALUES ('a', 'A')")
  await ask('signOut', {})
  expect(store.changes.allRows('labels')).toHaveLength(1)
  signIn('bob')
  await expect.poll(async () => (await ask('status')).needsDecision, poll).toBe(true)
  await ask('now')
  await expect.poll(() => events('sync:needsDecision'), poll).toEqual([{ email: 'bob@example.test' }])
  await ask('decide', 'wipeLocal')
  await reaches('synced')
  expect(store.changes.allRows('labels')).toEqual([])
  expect(events('sync:applied')).toEqual([['*']])
  expect((await ask('status')).needsDecision).toBe(false)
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
