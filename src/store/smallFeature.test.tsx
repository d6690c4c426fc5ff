// @vitest-environment happy-dom
/** What `docs/adding-a-feature.md` shows: a page with rows of its own, and rows that several screens share. */
import { act, render, screen, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { useStore } from 'zustand'
import { createStore } from 'zustand/vanilla'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { restoreService } from './restoreService.ts'
import { deleteStatement, insertRow, updateStatement } from '@/platform/writeRows.ts'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { CouldNotRead, EmptyState } from '@/ui/controls/EmptyState.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { removeRows, withFields, withoutRows, withRow } from './drafts.ts'
import { createFeature } from './feature.tsx'
import { createRowStore } from './rowStore.ts'
import { changeWithUndo } from './takeBack.ts'
import { useRows } from './useRows.ts'

type Errand = { readonly id: string; readonly title: string; readonly done: number }

const errandService = {
  getAll: () => runQuery<Errand>('SELECT id, title, done FROM errands ORDER BY title'),
  setDone: (id: string, done: number) => runTogether([updateStatement('errands', ['done'], id, { done })]),
}

const errandStore = createRowStore({
  tables: ['errands'],
  read: async () => ({ errands: await errandService.getAll() }),
  empty: { errands: [] as readonly Errand[] },
  onFailed: () => toastSink()?.('Could not save that. Nothing was changed.', 'error'),
})

const setDone = (id: string, done: number) =>
  errandStore.change(withFields('errands', [id], { done }), () => errandService.setDone(id, done))

const tick = ({ id, done }: Errand) =>
  changeWithUndo({
    change: () => setDone(id, 1 - done),
    restore: () => setDone(id, done),
    message: done ? 'Open again.' : 'Done.',
  })

function ErrandsPage() {
  const errands = useRows(errandStore, (rows) => rows.errands)
  const { loading, error } = useStore(errandStore.state)
  return (
    <div className="column">
      <PageHeader title="Errands" />
      {errands.length === 0 &&
        !loading &&
        (error ? (
          <CouldNotRead what="Your errands" onRetry={errandStore.reload} />
        ) : (
          <EmptyState title="No errands yet" />
        ))}
      {errands.map((errand) => (
        <Checkbox key={errand.id} checked={errand.done === 1} onChange={() => void tick(errand)}>
          {errand.title}
        </Checkbox>
      ))}
    </div>
  )
}

test('a page with a list, a tick with Undo, and words for an empty list', async () => {
  const database = await openPageDatabase()
  await database.query(
    'CREATE TABLE errands (id TEXT PRIMARY KEY, title TEXT, done INTEGER, updated_at TEXT)',
  )
  const repair = database.failWhen((sql) => sql.includes('errands'))
  render(
    <ToastProvider>
      <ErrandsPage />
    </ToastProvider>,
  )
  expect(screen.queryByText('No errands yet')).toBeNull()
  const again = await screen.findByText('Try again')
  repair()
  act(() => again.click())
  await screen.findByText('No errands yet')

  await database.query("INSERT INTO errands VALUES ('e', 'Fetch the parcel', 0, NULL)")
  const box = await screen.findByRole<HTMLInputElement>('checkbox', { name: 'Fetch the parcel' })
  const stored = async () => (await database.query<Errand>('SELECT done FROM errands'))[0]?.done
  act(() => box.click())
  expect(box.checked).toBe(true)
  await waitFor(async () => expect(await stored()).toBe(1))
  const undo = await screen.findByText('Undo')
  act(() => undo.click())
  await waitFor(async () => expect(await stored()).toBe(0))
  expect(box.checked).toBe(false)
})

type Label = { readonly id: string; readonly name: string }

const labelService = {
  getAll: () => runQuery<Label>('SELECT id, name FROM labels ORDER BY name'),
  add: (label: Label) => insertRow('labels', label),
  rename: (id: string, name: string) => runTogether([updateStatement('labels', ['name'], id, { name })]),
  capture: (id: string) => restoreService.captureRows([['labels', 'id = ?', [id]]]),
  delete: (id: string) => runTogether([deleteStatement('labels', 'id', id)]),
}

const [LabelsProvider, useLabels] = createFeature(() => {
  const store = createRowStore({
    tables: ['labels'],
    read: async () => ({ labels: await labelService.getAll() }),
    empty: { labels: [] as readonly Label[] },
    onFailed: () => toastSink()?.('Could not save that. Nothing was changed.', 'error'),
  })
  const shown = () => {
    const { rows, loading, error } = store.state.getState()
    return { ...rows, loading, error }
  }
  const value = createStore(() => ({
    ...shown(),
    addLabel(name: string) {
      const label = { id: newId(), name }
      return store.change(withRow('labels', label), () => labelService.add(label))
    },
    renameLabel: (id: string, name: string) =>
      store.change(withFields('labels', [id], { name }), () => labelService.rename(id, name)),
    deleteLabel: (id: string) =>
      removeRows(store, {
        draft: withoutRows('labels', [id]),
        capture: () => labelService.capture(id),
        remove: () => labelService.delete(id),
        message: 'Label deleted.',
      }),
  }))
  store.state.subscribe(() => value.setState(shown()))
  return { value, open: store.open }
})

function Labels() {
  const { labels, addLabel, renameLabel, deleteLabel } = useLabels()
  return (
    <>
      <ul>
        {labels.map(({ id, name }) => (
          <li key={id}>
            {name}
            <button onClick={() => void renameLabel(id, `${name}!`)}>Rename</button>
            <button onClick={() => void deleteLabel(id)}>Delete</button>
          </li>
        ))}
      </ul>
      <button onClick={() => void addLabel('Paper')}>Add</button>
    </>
  )
}

test('a list with add, rename, delete and Undo', async () => {
  const database = await openPageDatabase()
  const stored = () => database.query('SELECT name FROM labels')
  render(
    <ToastProvider>
      <LabelsProvider>
        <Labels />
      </LabelsProvider>
    </ToastProvider>,
  )
  const press = async (name: string) => {
    const button = await screen.findByText(name)
    await act(async () => button.click())
  }
  await press('Add')
  await press('Rename')
  expect(screen.getByRole('listitem').textContent).toContain('Paper!')
  await waitFor(async () => expect(await stored()).toEqual([{ name: 'Paper!' }]))
  await press('Delete')
  expect(screen.queryByRole('listitem')).toBeNull()
  await press('Undo')
  await waitFor(async () => expect(await stored()).toEqual([{ name: 'Paper!' }]))
  expect(screen.getByRole('listitem').textContent).toContain('Paper!')
})
