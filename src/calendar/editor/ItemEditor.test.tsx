// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { CalendarItemEditor } from './ItemEditor.tsx'

afterEach(cleanup)

// Saving is tried on two editors in turn: the first takes a plain Enter, the second Ctrl+Enter
// while a button is the target. Both report to the same `onSave`, so its calls add up.
test('Enter saves once from the title, Ctrl+Enter from anywhere, and neither without a title', () => {
  const onSave = vi.fn()
  const onClose = vi.fn()
  const initial = { kind: 'event', start: new Date('2026-03-05T10:00') } as const
  // Another key makes React mount a new editor, with an empty title and nothing saved yet.
  const editor = (key: number) => (
    <CalendarItemEditor
      key={key}
      isOpen
      initial={initial}
      onSave={onSave}
      onClose={onClose}
      onDelete={vi.fn()}
    />
  )
  const { rerender } = render(editor(1))
  const title = () => screen.getByRole('textbox', { name: 'Title' })
  const notes = () => screen.getByRole('textbox', { name: /Notes/ })

  fireEvent.keyDown(title(), { key: 'Enter' })
  expect(onSave).not.toHaveBeenCalled()

  fireEvent.change(title(), { target: { value: ' Call ' } })
  // In the notes a plain Enter belongs to the text, even though the title would now allow saving.
  fireEvent.keyDown(notes(), { key: 'Enter' })
  expect(onSave).not.toHaveBeenCalled()
  fireEvent.keyDown(title(), { key: 'Enter' })
  // The second press comes while the form is still there, as a held key would send it, and must
  // not add the item twice.
  fireEvent.keyDown(title(), { key: 'Enter' })
  expect(onSave).toHaveBeenCalledOnce()

  rerender(editor(2))
  fireEvent.change(title(), { target: { value: 'Call' } })
  fireEvent.keyDown(screen.getByRole('button', { name: 'Cancel' }), { key: 'Enter', ctrlKey: true })
  expect(onSave).toHaveBeenCalledTimes(2)
  // The initial values name no end, so the hour is the default length. The null says that nothing
  // existing was edited.
  expect(onSave).toHaveBeenLastCalledWith(expect.objectContaining({ title: 'Call', minutes: 60 }), null)
})

test('a title that was typed in the quick add is not given up unasked', () => {
  const onClose = vi.fn()
  const initial = { kind: 'event', start: new Date('2026-03-05T09:00'), title: 'Piano' } as const
  render(
    <ConfirmProvider>
      <CalendarItemEditor isOpen initial={initial} onSave={vi.fn()} onClose={onClose} onDelete={vi.fn()} />
    </ConfirmProvider>,
  )
  fireEvent.click(screen.getByRole('button', { name: 'Cancel' }))
  expect(screen.getByRole('button', { name: 'Keep editing' })).toBeTruthy()
  expect(onClose).not.toHaveBeenCalled()
})

test('an end that is chosen again as it was is nothing to lose', async () => {
  const onClose = vi.fn()
  const initial = { kind: 'event', start: new Date('2026-03-05T09:00') } as const
  render(
    <ConfirmProvider>
      <CalendarItemEditor isOpen initial={initial} onSave={vi.fn()} onClose={onClose} onDelete={vi.fn()} />
    </ConfirmProvider>,
  )
  fireEvent.click(await screen.findByRole('button', { name: /^End time/ }))
  // Ten o'clock is already the end, an hour after the start. Choosing it leaves the times as they
  // were, so Cancel must close without a question.
  fireEvent.click(screen.getByRole('button', { name: '10am', pressed: true }))
  fireEvent.click(screen.getByRole('button', { name: 'Done' }))
  fireEvent.click(screen.getByRole('button', { name: 'Cancel' }))
  expect(onClose).toHaveBeenCalledOnce()
})
