import { describe, expect, onTestFinished, test, vi } from 'vitest'
import { joinHistories } from '@/timer/focusHistory.ts'
import { joinAlbums } from '@/garden/oldAlbum.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { createSyncedStore, type SyncedChange } from './syncedStore.ts'

type Stored = { value: string; updated_at: string }

const early = '2024-05-01T08:00:00.000Z'
const noon = '2024-05-01T12:00:00.000Z'
const late = '2024-05-01T20:00:00.000Z'

const textMerge =
  <T>(join: (ours: readonly T[], theirs: readonly T[]) => readonly T[]) =>
  (ours: string, theirs: string) =>
    JSON.stringify(join(JSON.parse(ours) as T[], JSON.parse(theirs) as T[]))

function setUp(
  local: Record<string, string> = {},
  stamps: Record<string, string> = {},
  rows: Record<string, Stored> = {},
) {
  const values = new Map(Object.entries({ ...local, 'syncedStore:at': JSON.stringify(stamps) }))
  const table = new Map(Object.entries(rows).map(([key, row]) => [`state:${key}`, row]))
  const query = vi.fn(async (sql: string, params: readonly unknown[] = []): Promise<unknown> => {
    if (sql.startsWith('SELECT')) return [...table].map(([key, row]) => ({ key, ...row }))
    const [key, value, updated_at] = params as [string, string, string]
    table.set(key, { value, updated_at })
    return { success: true }
  })
  let pulled: (tables: readonly string[]) => void = () => {}
  const storage = {
    getItem: (key: string) => values.get(key) ?? null,
    setItem: (key: string, value: string) => void values.set(key, value),
    removeItem: (key: string) => void values.delete(key),
  }
  const store = createSyncedStore({
    storage,
    query,
    now: () => noon,
    onApplied: (listener) => {
      pulled = listener
      return () => {}
    },
  })
  for (const key of ['user-profile', 'theme', 'accent', 'focus_duration']) store.follow(key)
  store.follow('focus_history', { merge: textMerge(joinHistories) })
  store.follow('garden_album', { merge: textMerge(joinAlbums) })
  const stampOf = (key: string) =>
    (JSON.parse(values.get('syncedStore:at') ?? '{}') as Record<string, string>)[key]
  return {
    store,
    values,
    table,
    query,
    storage,
    stampOf,
    pull: (tables: readonly string[]) => pulled(tables),
  }
}

test('the default over a missing value writes nothing; a change is stamped, told and saved', async () => {
  const { store, values, table, stampOf } = setUp()
  const heard: SyncedChange[] = []
  store.subscribe('focus_duration', (change) => heard.push(change))
  store.setRaw('focus_duration', '25', '25')
  expect([values.has('focus_duration'), heard]).toEqual([false, []])
  store.setRaw('focus_duration', '50', '25')
  expect([stampOf('focus_duration'), heard]).toEqual([
    noon,
    [{ key: 'focus_duration', raw: '50', remote: false }],
  ])
  await store.flush()
  expect(table.get('state:focus_duration')).toEqual({ value: '50', updated_at: noon })
})

describe('a refresh decides by the newest change', () => {
  const row = { value: 'light', updated_at: noon }
  test.each([
    ['no local value', null, undefined, 'light', ['theme']],
    ['a local value without a stamp', 'dark', undefined, 'light', ['theme']],
    ['an older local value', 'dark', early, 'light', ['theme']],
    ['a newer local value', 'dark', late, 'dark', []],
    ['the same moment', 'dark', noon, 'dark', []],
  ])('%s', async (_, local, stamp, value, changed) => {
    const { store, table } = setUp(local ? { theme: local } : {}, stamp ? { theme: stamp } : {}, {
      theme: row,
    })
    expect(await store.refresh()).toEqual(changed)
    expect(store.getRaw('theme')).toBe(value)
    await store.flush()
    expect(table.get('state:theme')?.value).toBe(stamp === late ? 'dark' : 'light')
  })
})

test('a value that no PC has stamped goes up with the weakest stamp', async () => {
  const { store, table } = setUp({ accent: 'noir-ink' })
  await store.refresh()
  await store.flush()
  expect(table.get('state:accent')).toEqual({ value: 'noir-ink', updated_at: '1970-01-01T00:00:00.000Z' })
})

test('focus history of two PCs is joined, and the joined list beats a row from a faster clock', async () => {
  const { store, table } = setUp(
    { focus_history: '[{"date":"2024-05-03","minutes":20},{"date":"2024-05-01","minutes":30}]' },
    { focus_history: early },
    {
      focus_history: {
        value: '[{"date":"2024-05-01","minutes":45},{"date":"2024-05-02","minutes":10}]',
        updated_at: late,
      },
    },
  )
  expect(await store.refresh()).toEqual(['focus_history'])
  expect(JSON.parse(store.getRaw('focus_history')!)).toEqual([
    { date: '2024-05-01', minutes: 45 },
    { date: '2024-05-02', minutes: 10 },
    { date: '2024-05-03', minutes: 20 },
  ])
  await store.flush()
  expect(table.get('state:focus_history')?.updated_at).toBe('2024-05-01T20:00:00.001Z')
})

test('the album keeps the 300 newest flowers of both PCs', async () => {
  const flowers = (from: number) =>
    JSON.stringify(
      Array.from({ length: 200 }, (_, at) => ({ id: `f${from + at}`, pressedAt: String(1000 + from + at) })),
    )
  const { store } = setUp(
    { garden_album: flowers(200) },
    {},
    { garden_album: { value: flowers(0), updated_at: noon } },
  )
  await store.refresh()
  const album = JSON.parse(store.getRaw('garden_album')!) as { id: string }[]
  expect([album.length, album[0]?.id, album.at(-1)?.id]).toEqual([300, 'f100', 'f399'])
})

test('a write that fails is tried again by itself, and holds no later change back', async () => {
  vi.useFakeTimers()
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const { store, table, query } = setUp()
  store.setRaw('accent', 'noir-ink')
  query.mockRejectedValueOnce(new Error('locked')).mockRejectedValueOnce(new Error('locked'))
  await store.flush()
  expect(table.size).toBe(0)
  store.setRaw('theme', 'light')
  await vi.advanceTimersByTimeAsync(500)
  expect([...table.keys()]).toEqual(['state:theme'])
  await vi.advanceTimersByTimeAsync(5000)
  expect([...table.keys()]).toEqual(['state:theme', 'state:accent'])
  vi.useRealTimers()
})

test('signing out with the data removed leaves nothing to upload to the next account', async () => {
  const { store, table, pull } = setUp(
    { 'user-profile': '{"name":"Ada"}', theme: 'light' },
    { 'user-profile': late, theme: late },
  )
  const heard: SyncedChange[] = []
  store.subscribe('user-profile', (change) => heard.push(change))
  store.start()
  await store.flush()
  table.clear()
  pull(['*'])
  await vi.waitFor(() => expect(heard).toEqual([{ key: 'user-profile', raw: null, remote: true }]))
  await store.refresh()
  await store.flush()
  expect([...table]).toEqual([['state:theme', { value: 'light', updated_at: '1970-01-01T00:00:00.000Z' }]])
})

test('after a restore the rows win over newer local values, except the ones that the backup carried itself', async () => {
  const { store } = setUp(
    { focus_duration: '50', theme: 'dark' },
    { focus_duration: late, theme: late },
    { focus_duration: { value: '30', updated_at: early }, theme: { value: 'light', updated_at: early } },
  )
  await store.adoptRows(['theme'])
  expect([store.getRaw('focus_duration'), store.getRaw('theme')]).toEqual(['30', 'dark'])
})

test('full storage keeps the old value and does not throw', () => {
  const { store, storage } = setUp({ theme: 'dark' })
  vi.spyOn(console, 'error').mockImplementation(() => {})
  storage.setItem = () => {
    throw new Error('full')
  }
  store.setRaw('theme', 'light')
  expect(store.getRaw('theme')).toBe('dark')
})

test('on a PC whose clock lags a change still beats the value that it replaced', async () => {
  const { store } = setUp(
    { theme: 'light' },
    { theme: late },
    { theme: { value: 'light', updated_at: late } },
  )
  store.setRaw('theme', 'dark')
  expect(await store.refresh()).toEqual([])
  expect(store.getRaw('theme')).toBe('dark')
})

test('a value whose screen has not been opened leaves with its user, and a text that nobody can read stays out', async () => {
  const { store, values, pull } = setUp(
    { wellness_tried: '[1]', theme: 'dark' },
    { wellness_tried: late },
    { theme: { value: 'plaid', updated_at: late } },
  )
  store.follow('theme', { canRead: (text) => text !== 'plaid' })
  expect([await store.refresh(), store.getRaw('theme')]).toEqual([[], 'dark'])
  store.start()
  pull(['*'])
  expect(values.has('wellness_tried')).toBe(false)
})

test("a value that stays here but holds the user's words leaves with them, also before its screen has been opened", () => {
  const { store, storage, values } = setUp({ typed_before: 'Dear diary' })
  for (const key of ['typed_before', 'typed_since']) store.claim(key)
  store.setRaw('typed_since', 'Dear diary')
  store.setRaw('volume', '7')
  let remove: (tables: readonly string[]) => void = () => {}
  const restarted = createSyncedStore({
    storage,
    query: async () => [],
    onApplied: (listener) => {
      remove = listener
      return () => {}
    },
  })
  restarted.start()
  remove(['*'])
  expect([...values.keys()]).toEqual(['volume'])
})

test('a value that a restore has stamped, and nobody has changed since, gives way to what the account brings', async () => {
  const { store, table } = setUp(
    { theme: 'dark' },
    { theme: late },
    { theme: { value: 'dark', updated_at: early } },
  )
  await store.refresh()
  table.set('state:theme', { value: 'light', updated_at: noon })
  await store.refresh()
  expect(store.getRaw('theme')).toBe('light')
})

test('a value whose row a restore on another PC has deleted goes up newer than that delete, not again and again', async () => {
  const { store, table } = setUp({}, {}, { theme: { value: 'dark', updated_at: early } })
  await store.refresh()
  table.delete('state:theme')
  await store.refresh()
  await store.flush()
  expect(table.get('state:theme')).toEqual({ value: 'dark', updated_at: noon })
})

describe('on a real database', () => {
  const empty = { name: '', bio: '' }
  async function openProfile() {
    const { store: database, query } = await openPageDatabase()
    const store = createSyncedStore({ storage: setUp().storage })
    store.follow('user-profile', { fallback: empty })
    store.start()
    onTestFinished(() => store.stop())
    await store.refresh()
    return {
      store,
      arrive: (value: object, updated_at: string) =>
        database.changes.applyRemote('app_meta', [
          { key: 'state:user-profile', value: JSON.stringify(value), updated_at },
        ]),
      holds: (profile: object) =>
        vi.waitFor(async () => {
          await store.flush()
          const [row] = await query<Stored>("SELECT value FROM app_meta WHERE key = 'state:user-profile'")
          expect([JSON.parse(store.getRaw('user-profile')!), JSON.parse(row!.value)]).toEqual([
            profile,
            profile,
          ])
        }),
    }
  }

  test.each([
    ['a change', 'setRaw', 'Robin'],
    ['an offer', 'offerRaw', 'Robin Hale'],
  ] as const)('%s that meets a pull on its way to the row is joined with it', async (_, write, name) => {
    const { store, arrive, holds } = await openProfile()
    store[write]('user-profile', JSON.stringify({ ...empty, name: 'Robin' }))
    arrive({ name: 'Robin Hale', bio: 'Prints' }, early)
    await store.flush()
    await holds({ name, bio: 'Prints' })
  })

  test('a change that is taken back while it is written stays taken back', async () => {
    const { store, holds } = await openProfile()
    store.setRaw('user-profile', JSON.stringify({ name: 'Robin', bio: 'Prints' }))
    const writing = store.flush()
    await Promise.resolve()
    store.setRaw('user-profile', JSON.stringify({ name: 'Robin', bio: '' }))
    await writing
    await holds({ name: 'Robin', bio: '' })
  })

  test('the older row of a restored backup is not written over', async () => {
    const { store, arrive, holds } = await openProfile()
    store.setRaw('user-profile', JSON.stringify({ name: 'Now', bio: '' }))
    await store.flush()
    arrive({ name: 'Then', bio: '' }, early)
    await holds({ name: 'Then', bio: '' })
  })
})
