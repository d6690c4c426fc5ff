import { expect, onTestFinished, test, vi } from 'vitest'
import type { GroveStatus } from '@bridge/status.ts'
import type { SocialOperation } from '@bridge/appBridge.ts'
import { hasParkedChanges } from '../database/parkedGoals.ts'
import type { Accounts } from '../accounts/accounts.ts'
import { openStore } from '../database/testStore.ts'
import { queue } from '../sync/settingsSync.ts'
import type { ServiceHost } from '../ServiceHost.ts'
import { addGoal } from './engine/testFriends.ts'
import { createGroveService } from './GroveService.ts'
import { createFakeWorld } from './simulated/createFakeWorld.ts'

/** A busy machine takes its time. */
const patience = { timeout: 20_000 }

async function setUp(signedIn: string | null = 'ada') {
  const store = await openStore()
  const pc = { user: signedIn, online: true }
  const told: [event: string, payload: unknown][] = []
  const listeners = { session: () => {}, leaving: async () => {} }
  const accounts = {
    getSocialSession: () => (pc.user ? { client: null, userId: pc.user, email: null, fake: true } : null),
    onSessionChange: (listener: () => void) => (listeners.session = listener),
    onBeforeSignOut: (hook: () => Promise<void>) => (listeners.leaving = hook),
  } as unknown as Accounts
  const host = {
    store,
    shell: { isOnline: () => pc.online },
    tell: (event: string, payload: unknown) => told.push([event, payload]),
    isVisible: () => true,
  } as unknown as ServiceHost
  const world = createFakeWorld(() => pc.user)
  const start = () => {
    const started = createGroveService({ host, accounts, cloud: world.cloud, isHosted: false })
    started.start()
    onTestFinished(started.end)
    return started
  }
  const service = start()
  const ask = (operation: SocialOperation, payload?: unknown) =>
    Promise.resolve(service.handlers[operation](payload)) as Promise<Record<string, never>>
  const reaches = (state: GroveStatus['state']) =>
    expect.poll(() => service.status().state, patience).toBe(state)
  const becomes = (user: string | null) => {
    pc.user = user
    listeners.session()
  }
  const signOut = async () => {
    await listeners.leaving()
    becomes(null)
  }
  const events = (name: string) => told.filter(([event]) => event === name).map(([, payload]) => payload)
  return { store, pc, world, service, start, ask, reaches, becomes, signOut, events }
}

test('from no card to a card: the status follows, and the pages hear what has changed', async () => {
  const { ask, reaches, events, service } = await setUp()
  await reaches('needsProfile')
  expect(await ask('startGrove', { displayName: 'Ada', avatar: null })).toMatchObject({ ok: true })
  expect(service.status()).toMatchObject({ state: 'ready', me: { displayName: 'Ada' } })
  expect(events('social:changed')).toContainEqual({ parts: ['me'] })
  expect(await ask('sendLeaf', {})).toEqual({
    ok: false,
    error: { code: 'not_allowed', message: 'Choose who to send it to.' },
  })
  await ask('forgetMe')
  expect(service.status()).toMatchObject({ state: 'needsProfile', me: null })
})

test('nobody signed in: nothing is asked of the cloud, and every request says why', async () => {
  const { ask, world, service } = await setUp(null)
  expect(service.status().state).toBe('signedOut')
  for (const operation of ['getMe', 'grove', 'shareGoal'] as const)
    expect(await ask(operation)).toMatchObject({ ok: false, error: { code: 'not_signed_in' } })
  expect(world.control({ calls: true })).toEqual({ ok: true, calls: [] })
})

test('switched off, everything stays, also over a sign-out, and nothing runs', async () => {
  const { ask, reaches, signOut, becomes, store, world } = await setUp()
  await ask('startGrove', { displayName: 'Ada', avatar: null })
  await reaches('ready')
  const { goalId: itemId } = await ask('shareGoal', { goalId: addGoal(store) })
  expect(await ask('setEnabled', '0')).toMatchObject({ state: 'off', me: { displayName: 'Ada' } })
  expect(store.getSyncState('grove_enabled')).toBe('0')
  world.control({ clearCalls: true })
  expect(await ask('grove')).toMatchObject({ error: { message: 'Grove is not available here.' } })
  expect(await ask('getMe')).toMatchObject({ ok: true, me: { displayName: 'Ada' } })
  expect(await ask('members', { itemId })).toMatchObject({ members: [{ name: 'Ada', isMe: true }] })
  await signOut()
  const goals = () => store._all('SELECT id FROM goals')
  expect(goals()).toEqual([])
  becomes('ada')
  expect(goals()).toEqual([{ id: itemId }])
  store._run("UPDATE goal_steps SET title = 'Written meanwhile'")
  expect(world.control({ calls: true })).toMatchObject({ calls: [] })
  await ask('setEnabled', true)
  await reaches('ready')
  const written = { title: 'Written meanwhile' }
  expect(world.control({ shared: true })).toMatchObject({ goal_steps: [written, written, written] })
})

test('switched off without a network, Grove does nothing after the next start but take back what was unticked', async () => {
  const { store, pc, world, service, start, ask } = await setUp()
  const seen = () => world._state().snapshots.get('ada')
  const steps = () => (world.control({ shared: true }) as unknown as { goal_steps: object[] }).goal_steps
  const written = { title: 'Written meanwhile' }
  await expect.poll(() => service.status().lastRefreshedAt, patience).not.toBeNull()
  await ask('startGrove', { displayName: 'Ada', avatar: null })
  await ask('shareGoal', { goalId: addGoal(store) })
  await ask('publishSnapshot', { data: { level: 4, since: '2026-01' } })
  await expect.poll(seen, patience).toEqual({ level: 4, since: '2026-01' })
  await expect.poll(steps, patience).toHaveLength(3)
  pc.online = false
  world.control({ offline: true })
  queue(store, { grove: { visibility: { level: false } } }, new Date().toISOString())
  await ask('setEnabled', false)
  store._run("UPDATE goal_steps SET title = 'Written meanwhile'")
  await service.end()

  pc.online = true
  world.control({ offline: false })
  const next = start()
  await expect.poll(seen, patience).toEqual({ since: '2026-01' })
  await expect.poll(next.scheduler.isRunning, patience).toBe(false)
  expect(steps()).not.toContainEqual(expect.objectContaining(written))
  expect(next.scheduler.isActive()).toBe(false)

  next.handlers.setEnabled(true)
  await expect.poll(steps, patience).toMatchObject([written, written, written])
})

test('what is unticked leaves friends at once, also when Grove is switched off during a look at the cloud', async () => {
  const { store, world, service, ask } = await setUp()
  const seen = () => world._state().snapshots.get('ada')
  await ask('startGrove', { displayName: 'Ada', avatar: null })
  await ask('publishSnapshot', { data: { level: 4, since: '2026-01' } })
  await expect.poll(seen, patience).toEqual({ level: 4, since: '2026-01' })
  await expect.poll(service.scheduler.isRunning, patience).toBe(false)

  const { getMe } = world.cloud
  let answer = () => {}
  vi.spyOn(world.cloud, 'getMe').mockImplementationOnce(async () => {
    await new Promise<void>((resolve) => (answer = resolve))
    return getMe()
  })
  await ask('refresh')
  await expect.poll(service.scheduler.isRunning, patience).toBe(true)
  queue(store, { grove: { visibility: { level: false } } }, new Date().toISOString())
  await ask('setEnabled', false)
  answer()
  await expect.poll(seen, patience).toEqual({ since: '2026-01' })
})

test('offline is no error; a failure has its words, and private ones stay out of the log', async () => {
  const { pc, ask, reaches, world, service } = await setUp()
  await reaches('needsProfile')
  pc.online = false
  await ask('refresh')
  await reaches('offline')
  expect(service.status().error).toBeNull()
  pc.online = true
  const warned = vi.spyOn(console, 'warn').mockReturnValue()
  const getMe = vi.spyOn(world.cloud, 'getMe')
  getMe.mockRejectedValue(Object.assign(new Error('odd'), { details: 'Failing row contains (Dear diary' }))
  await ask('refresh')
  await reaches('error')
  expect(JSON.stringify(warned.mock.calls)).not.toContain('diary')
  getMe.mockRestore()
  await ask('refresh')
  await reaches('needsProfile')
})

test('a sign-out sends what is unsent and clears this PC; the cloud keeps the goal', async () => {
  const { ask, signOut, becomes, store, world, reaches, events } = await setUp()
  await ask('startGrove', { displayName: 'Ada', avatar: null })
  const { goalId } = await ask('shareGoal', { goalId: addGoal(store) })
  expect(await ask('sharedGoals')).toMatchObject({ items: [{ id: goalId }], pendingShared: 4 })
  await signOut()
  expect(store._all('SELECT id FROM goals')).toEqual([])
  expect(events('social:applied').at(-1)).toEqual(['goals'])
  expect(world.control({ shared: true })).toMatchObject({ goal_steps: [{}, {}, {}] })
  becomes('ada')
  await reaches('ready')
  expect(store._all('SELECT id FROM goal_steps')).toHaveLength(3)
})

test('a session that ends by itself takes no unsent work with it, whoever signs in meanwhile', async () => {
  const { ask, becomes, store, reaches, pc } = await setUp()
  await ask('startGrove', { displayName: 'Ada', avatar: null })
  await ask('shareGoal', { goalId: addGoal(store) })
  await ask('refresh')
  await expect.poll(async () => (await ask('status'))['pendingShared'], patience).toBe(0)
  pc.online = false
  const edit = () => store._run("UPDATE goal_steps SET title = 'Unsent'")
  edit()
  becomes(null)
  expect(store._all('SELECT id FROM goal_steps')).toEqual([])
  pc.online = true
  becomes('ada')
  await reaches('ready')
  const titles = () => store._all('SELECT DISTINCT title FROM goal_steps')
  await expect.poll(titles, patience).toEqual([{ title: 'Unsent' }])

  pc.online = false
  store._run("UPDATE goal_steps SET title = 'Unsent again'")
  becomes(null)
  becomes('bob')
  expect(store._all('SELECT id FROM goal_steps')).toEqual([])
  expect(hasParkedChanges(store)).toBe(true)
  becomes(null)
  pc.online = true
  becomes('ada')
  await expect.poll(titles, patience).toEqual([{ title: 'Unsent again' }])
})
