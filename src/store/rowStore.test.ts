import { expect, test, vi } from 'vitest'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { runQuery } from '@/platform/index.ts'
import { createRowStore, type Draft } from './rowStore.ts'

type Label = { readonly id: string; readonly name: string }
type Rows = { readonly labels: readonly Label[] }

async function setUp() {
  const database = await openPageDatabase()
  await database.query("INSERT INTO labels (id, name) VALUES ('a', 'A'), ('b', 'B')")
  const onFailed = vi.fn()
  const store = createRowStore<Rows>({
    tables: ['labels'],
    read: async () => ({ labels: await runQuery<Label>('SELECT id, name FROM labels ORDER BY id') }),
    empty: { labels: [] },
    onFailed,
  })
  const close = store.open()
  await vi.waitFor(() => expect(store.rows().labels).toHaveLength(2))
  const named =
    (id: string, name: string): Draft<Rows> =>
    ({ labels }) => ({ labels: labels.map((label) => (label.id === id ? { ...label, name } : label)) })
  const rename = (id: string, name: string) =>
    store.change(named(id, name), () => runQuery('UPDATE labels SET name = ? WHERE id = ?', [name, id]))
  const names = () => store.rows().labels.map((label) => label.name)
  return { database, store, close, rename, names, onFailed }
}

test('a change shows before it is written, and changes reach the disk in their order', async () => {
  const { database, rename, names } = await setUp()
  const writes = [rename('a', 'first'), rename('a', 'second'), rename('b', 'other')]
  expect(names()).toEqual(['second', 'other'])
  await Promise.all(writes)
  expect(await database.query('SELECT name FROM labels ORDER BY id')).toEqual([
    { name: 'second' },
    { name: 'other' },
  ])
})

test('a change that fails is taken back and told; the ones around it stay', async () => {
  const { database, rename, names, onFailed } = await setUp()
  const good = rename('b', 'good')
  await good
  const repair = database.failWhen((sql) => sql.startsWith('UPDATE'))
  const bad = rename('a', 'bad')
  expect(names()).toEqual(['bad', 'good'])
  await expect(bad).rejects.toThrow('disk')
  repair()
  expect([names(), onFailed.mock.calls.length]).toEqual([['A', 'good'], 1])
  await rename('a', 'again')
  expect(names()).toEqual(['again', 'good'])
})

test('what somebody else writes is read at once; rows that stay the same are the same objects', async () => {
  const { database, store, close, names } = await setUp()
  const [, before] = store.rows().labels
  const heard = vi.fn()
  store.state.subscribe(heard)
  await database.query("UPDATE labels SET name = 'from afar' WHERE id = 'a'")
  await vi.waitFor(() => expect(names()).toEqual(['from afar', 'B']))
  expect([store.rows().labels[1] === before, heard.mock.calls.length]).toEqual([true, 1])

  await database.query("INSERT INTO app_meta (key, value) VALUES ('k', 'v')")
  close()
  await database.query("DELETE FROM labels WHERE id = 'a'")
  await new Promise((resolve) => setTimeout(resolve, 20))
  expect(heard).toHaveBeenCalledTimes(1)
})

test('what changes while a read fails is read all the same', async () => {
  const { database, store, close, names } = await setUp()
  close()
  await database.query("UPDATE labels SET name = 'new' WHERE id = 'a'")
  const repair = database.failWhen(() => {
    repair()
    void store.reload()
    return true
  })
  await store.reload()
  expect([names(), store.state.getState().error]).toEqual([['new', 'B'], null])
})

test('a long list shows its first rows while the rest is read', async () => {
  let answer: (rows: Rows) => void = () => {}
  const [first, second] = [
    { id: 'a', name: 'A' },
    { id: 'b', name: 'B' },
  ]
  const store = createRowStore<Rows>({
    tables: ['labels'],
    read(showFirst) {
      showFirst({ labels: [first] })
      return new Promise((resolve) => (answer = resolve))
    },
    empty: { labels: [] },
  })
  const reading = store.reload()
  await vi.waitFor(() =>
    expect(store.state.getState()).toMatchObject({ rows: { labels: [first] }, loading: true }),
  )
  answer({ labels: [first, second] })
  await reading
  expect(store.state.getState()).toMatchObject({ rows: { labels: [first, second] }, loading: false })
})
