// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { GoalCoverPicker } from './GoalCoverPicker.tsx'

afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
})

/**
 * One mock serves all the tests, so `open` clears its calls before each render.
 */
const onClose = vi.fn()

function open(cover: string | null, onSave: (cover: string | null, position: number | null) => unknown) {
  onClose.mockClear()
  render(
    <ToastProvider>
      <GoalCoverPicker isOpen goal={{ id: 'abc', cover }} onClose={onClose} onSave={onSave} />
    </ToastProvider>,
  )
  // Looks the button up anew at each call, so a test sees its present state after a render.
  return (name: string) => screen.getByRole<HTMLButtonElement>('button', { name })
}

it('saves a scene once and closes', async () => {
  const onSave = vi.fn(async () => {})
  const button = open(null, onSave)
  // Without a stored cover there is nothing to remove.
  expect(button('Remove cover').disabled).toBe(true)
  // The scene that stands for no choice is not marked as one.
  expect(button('Open sea cover').getAttribute('aria-pressed')).toBe('false')
  fireEvent.click(button('Still lake cover'))
  // The second click comes while the first save is still running and must be ignored, so only the
  // lake is saved.
  fireEvent.click(button('Terraces cover'))
  await vi.waitFor(() => expect(onClose).toHaveBeenCalled())
  expect(onSave.mock.calls).toEqual([['preset:lake', null]])
})

it('stays open when the cover could not be saved, and can be tried again', async () => {
  // The picker logs the failure; the mock keeps this expected error out of the test output.
  vi.spyOn(console, 'error').mockImplementation(() => {})
  const onSave = vi.fn(() => Promise.reject(new Error('disk full')))
  const button = open('preset:lake', onSave)
  expect(button('Still lake cover').getAttribute('aria-pressed')).toBe('true')
  fireEvent.click(button('Remove cover'))
  // Waiting for the message makes sure that the first attempt has failed before the second click,
  // which must reach `onSave` again.
  await screen.findByText('The cover could not be saved. Try again.')
  expect(onClose).not.toHaveBeenCalled()
  fireEvent.click(button('Remove cover'))
  expect(onSave.mock.calls).toEqual([
    [null, null],
    [null, null],
  ])
})
