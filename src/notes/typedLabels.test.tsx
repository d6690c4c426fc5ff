// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { createRef, useState, type ReactNode } from 'react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { LabelsPopover } from './detail/LabelsPopover.tsx'
import { LabelNameField } from './nav/LabelNameField.tsx'
import { createLabel } from './noteActions.ts'
import { notesService } from './notesService.ts'
import { notesStore } from './notesStore.ts'

function Opened({ children }: { readonly children: (close: () => void) => ReactNode }) {
  const [isOpen, setOpen] = useState(true)
  return isOpen && children(() => setOpen(false))
}

async function setUp() {
  const { query } = await openPageDatabase()
  await notesService.create({ title: 'a' }, 'a')
  await notesStore.reload()
  onTestFinished(cleanup)
  return () => query('SELECT name FROM labels')
}

test('a look at another window makes no label of half a word', async () => {
  const labels = await setUp()
  const column = render(
    <Opened>{(close) => <LabelNameField value="" onSave={createLabel} onClose={close} />}</Opened>,
  )
  const field = screen.getByLabelText('Label name')
  fireEvent.change(field, { target: { value: 'Gar' } })
  vi.spyOn(document, 'hasFocus').mockReturnValueOnce(false)
  fireEvent.blur(field)
  fireEvent.change(field, { target: { value: 'Garden' } })
  fireEvent.blur(field)
  await waitFor(() => expect(screen.queryByLabelText('Label name')).toBeNull())
  column.unmount()
  expect(await labels()).toEqual([{ name: 'Garden' }])
})

test.each([
  [
    'on a note',
    'New label',
    (close: () => void) => (
      <LabelsPopover note={notesStore.rows().notes[0]!} anchor={createRef()} onClose={close} />
    ),
  ],
  [
    'in the column',
    'Label name',
    (close: () => void) => <LabelNameField value="" onSave={createLabel} onClose={close} />,
  ],
])('a label typed %s is kept by whoever leaves it there, and given up with Escape', async (_, name, part) => {
  const labels = await setUp()
  const type = (value: string) => fireEvent.change(screen.getByLabelText(name), { target: { value } })
  const first = render(<Opened>{part}</Opened>)
  type('Wrong')
  fireEvent.keyDown(window, { key: 'Escape' })
  first.unmount()
  const second = render(<Opened>{part}</Opened>)
  type('Home')
  second.unmount()
  await waitFor(async () => expect(await labels()).toEqual([{ name: 'Home' }]))
})
