import { describe, expect, test } from 'vitest'
import { newAccount } from '../../tests/cloud.ts'
import { keepDefault } from './meeting.ts'
import { queue, remote } from './settingsSync.ts'
import { SyncError } from './SyncError.ts'
import { openPc, type TestPc } from './testPc.ts'
import type { SyncCloud } from './transport.ts'

const KEY = 'state:user-profile'
const usual = { name: '', bio: '', color: 'blue', values: [] as string[] }
type Value = typeof usual
const robin: Value = { name: 'Robin Hale', bio: 'Prints', color: 'teal', values: ['Care'] }

let minutes = 0
const nextStamp = () => new Date(Date.parse('2026-03-01') + (minutes += 1) * 60_000).toISOString()

/** Both kinds of whole value, as the pages read and write them. */
const kinds = [
  {
    kind: 'a small value',
    read: ({ store }: TestPc) =>
      JSON.parse(String(store.changes.getRow('app_meta', { key: KEY })?.['value'] ?? null)),
    write: ({ store }: TestPc, value: Value, at: string) =>
      store._run('INSERT OR REPLACE INTO app_meta (key, value, updated_at) VALUES (?, ?, ?)', [
        KEY,
        JSON.stringify(value),
        at,
      ]),
  },
  {
    kind: 'the settings',
    read: ({ store }: TestPc) => remote(store)?.data,
    write: ({ store }: TestPc, value: Value, at: string) => queue(store, value, at),
  },
]

describe.each(kinds)('$kind', ({ read, write }) => {
  const change = (pc: TestPc, members: Partial<Value>, at = nextStamp()) =>
    void write(pc, { ...usual, ...read(pc), ...members }, at)

  /** A PC that the account knows, and a new one. `onCall` comes after each of the new one's requests. */
  async function twoPcs(onCall: (name: string) => void = () => {}) {
    const account = await newAccount()
    const told = <T>(name: string, answer: Promise<T>) => answer.finally(() => onCall(name))
    const weather = (cloud: SyncCloud): SyncCloud => ({
      ...cloud,
      pull: (...args) => told('pull', cloud.pull(...args)),
      push: (...args) => told('push', cloud.push(...args)),
      pushSettings: (...args) => told('push', cloud.pushSettings(...args)),
    })
    const [first, second] = [await openPc(account), await openPc({ ...account, weather })]
    for (const { store } of [first, second])
      for (const name of [KEY, 'settings']) keepDefault(store, name, usual)
    change(first, robin)
    await first.engine.cycle()

    async function bothHold(value: Value): Promise<void> {
      for (const pc of [second, first, second, first]) await pc.engine.cycle()
      expect([read(first), read(second)]).toEqual([value, value])
      for (const pc of [second, first])
        expect(await pc.engine.cycle()).toMatchObject({ pushed: 0, applied: [] })
    }
    return { first, second, bothHold }
  }

  test.each([
    ['later', nextStamp],
    ['earlier', () => '2020-01-01T00:00:00.000Z'],
  ])("of a new PC, changed %s than the account's, brings only what was changed", async (_, stamp) => {
    const { second, bothHold } = await twoPcs()
    change(second, { bio: 'Sails', values: ['Calm'] }, stamp())
    await bothHold({ ...robin, bio: 'Sails', values: ['Care', 'Calm'] })
  })

  test('offered at the welcome only fills gaps', async () => {
    const { first, second, bothHold } = await twoPcs()
    change(first, { bio: '' })
    await first.engine.cycle()
    change(second, { name: 'Robin', bio: 'Sails' }, '1970-01-01T00:00:00.002Z')
    await bothHold({ ...robin, bio: 'Sails' })
  })

  test.each([1, 2, 3])('changed during request %i of the first download is joined too', async (moment) => {
    let calls = 0
    const { second, bothHold } = await twoPcs(() => {
      if ((calls += 1) === moment) change(second, { bio: 'Sails' })
    })
    second.store._run("INSERT INTO labels (id, name) VALUES ('a', 'A')")
    await bothHold({ ...robin, bio: 'Sails' })
  })

  test('changed on a PC that is behind takes back nothing; of one member the newer change stays', async () => {
    const { first, second, bothHold } = await twoPcs()
    await second.engine.cycle()
    change(second, { name: 'Older' })
    change(first, { name: 'Newer', values: [] })
    change(second, { name: 'Older', bio: 'Sails' }, new Date(Date.parse(nextStamp()) - 90_000).toISOString())
    await first.engine.cycle()
    await bothHold({ ...robin, name: 'Newer', bio: 'Sails', values: [] })
  })

  test('taken back after a lost answer stays taken back', async () => {
    let isLost = false
    const { second, bothHold } = await twoPcs((name) => {
      if (isLost && name === 'push') throw new SyncError('offline')
    })
    await second.engine.cycle()
    change(second, { color: 'rose' })
    isLost = true
    await expect(second.engine.cycle()).rejects.toMatchObject({ code: 'offline' })
    isLost = false
    change(second, { color: 'teal' })
    await bothHold(robin)
  })

  test.each(['merge', 'wipeLocal'])("of another account gives way to this one's (%s)", async (choice) => {
    const { second, bothHold } = await twoPcs()
    const { user } = second
    second.user = { userId: 'before', email: null }
    second.store.setSyncState('user_id', 'before')
    change(second, { name: 'Bob', values: ['Speed'] })
    second.user = user
    second.engine.decide(choice)
    await bothHold(robin)
  })
})

test('settings that a page changes before it has heard the newest ones keep those', async () => {
  const { store } = await openPc(await newAccount())
  queue(store, robin, nextStamp())
  const at = nextStamp()
  queue(store, { ...usual, bio: 'Sails' }, at, { data: usual, updatedAt: '' })
  expect(remote(store)?.data).toEqual({ ...robin, bio: 'Sails' })
  // Or the page would not take them.
  expect(remote(store)!.updatedAt > at).toBe(true)
})

test('an article that is opened on a new PC keeps its bookmark and stays read', async () => {
  const account = await newAccount()
  const [first, second] = [await openPc(account), await openPc(account)]
  first.store._insertRow('article_state', {
    article_id: 3,
    bookmarked: 1,
    progress: 1,
    read_at: '2026-03-01',
  })
  await first.engine.cycle()
  second.store._insertRow('article_state', { article_id: 3, bookmarked: 0, progress: 0.1, read_at: null })
  for (const pc of [second, first]) await pc.engine.cycle()
  for (const pc of [first, second])
    expect(pc.rows('article_state')).toMatchObject([{ bookmarked: 1, read_at: '2026-03-01' }])
})

test.each([
  ['the account', 0],
  ['the PC that signs in later', 1],
])("of two gardens' first sunflowers the one that %s has grown for longer stays", async (_, elder) => {
  const account = await newAccount()
  const pcs = [await openPc(account), await openPc(account)]
  const grown = { planted_at: '2026-01-01', gathered: 7, updated_at: '2026-02-01T00:00:00.000Z' }
  const watered = { planted_at: '2026-03-01', gathered: 0, updated_at: '2026-03-01T00:00:00.000Z' }
  for (const [at, { store }] of pcs.entries())
    store._insertRow('garden_plants', {
      id: 'starter-sunflower',
      species: 'sunflower',
      ...(at === elder ? grown : watered),
    })
  for (const pc of [...pcs, ...pcs]) await pc.engine.cycle()
  for (const pc of pcs)
    expect(pc.rows('garden_plants')).toMatchObject([{ planted_at: '2026-01-01', gathered: 7 }])
})

test("the diary's keys are never joined", async () => {
  const account = await newAccount()
  const pcs = [await openPc(account), await openPc(account)]
  for (const [at, pc] of pcs.entries()) {
    await pc.engine.cycle()
    pc.store._run("INSERT INTO app_meta VALUES ('diary_vault_offer:x', ?, ?)", [`{"${at}":1}`, nextStamp()])
  }
  for (const pc of [...pcs, ...pcs]) await pc.engine.cycle()
  expect(pcs[0]!.rows('app_meta')).toMatchObject([{ value: '{"1":1}' }])
})
