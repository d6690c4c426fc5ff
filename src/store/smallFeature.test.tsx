// @vitest-environment happy-dom
/** A whole small feature, as `docs/adding-a-feature.md` shows it. */
import { act, render, screen, waitFor } from '@testing-library/react'
import { expect, test } from 'vitest'
import { createStore } from 'zustand/vanilla'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { restoreService } from './restoreService.ts'
import { deleteStatement, insertRow, updateStatement } from '@/platform/writeRows.ts'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { removeRows, withFields, withoutRows, withRow } from './drafts.ts'
import { createFeature } from './feature.tsx'
import { createRowStore } from './rowStore.ts'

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
  const value = createStore(() => ({
    labels: store.rows().labels,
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
  store.state.subscribe(() => value.setState({ labels: store.rows().labels }))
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
