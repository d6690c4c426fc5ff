// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { notesService } from '@/notes/notesService.ts'
import { CaptureWindow } from './CaptureWindow.tsx'

let reopen = () => {}
const closeCapture = vi.fn()
const create = vi.spyOn(notesService, 'create')

const field = () => screen.getByLabelText<HTMLTextAreaElement>('Quick capture')
const type = (value: string) => fireEvent.change(field(), { target: { value } })
const enter = () => fireEvent.keyDown(field(), { key: 'Enter' })
const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))

beforeEach(() => {
  localStorage.clear()
  vi.useFakeTimers()
  vi.clearAllMocks()
  create.mockResolvedValue('n1')
  const bridge = {
    closeCapture,
    onCaptureOpen: (listener: () => void) => {
      reopen = listener
      return () => {}
    },
  }
  vi.stubGlobal('AppBridge', bridge)
  render(<CaptureWindow />)
})
afterEach(() => {
  cleanup()
  vi.unstubAllGlobals()
  vi.useRealTimers()
})

it('makes one note of a double Enter, says so and closes', async () => {
  type('Buy milk')
  enter()
  enter()
  await pass(0)
  expect(screen.getByRole('status').textContent).toContain('Saved to Inbox')
  await pass(450)
  expect(create).toHaveBeenCalledExactlyOnceWith({ title: 'Buy milk', content: '', inbox: 1 })
  expect(closeCapture).toHaveBeenCalledTimes(1)
})

it('keeps half a thought through a look at another window and a restart, until Escape', () => {
  type('Ask Ines about')
  act(() => reopen())
  expect(field().value).toBe('Ask Ines about')
  cleanup()
  render(<CaptureWindow />)
  expect(field().value).toBe('Ask Ines about')
  fireEvent.keyDown(field(), { key: 'Escape' })
  expect(closeCapture).toHaveBeenCalledTimes(1)
  act(() => reopen())
  expect(field().value).toBe('')
})

it('neither closes nor empties a box that was opened again meanwhile', async () => {
  type('First')
  enter()
  await pass(200)
  act(() => reopen())
  type('Second')
  await pass(1000)
  expect(closeCapture).not.toHaveBeenCalled()
  expect(field().value).toBe('Second')
})

it('brings a note back that could not be written, says so, and tries again', async () => {
  create.mockRejectedValueOnce(new Error('disk full'))
  type('Keep me')
  enter()
  await pass(1000)
  expect(field().value.trim()).toBe('Keep me')
  expect(screen.getByRole('alert').textContent).toContain('Could not save that')
  enter()
  await pass(0)
  expect(create.mock.calls.map(([note]) => note.title)).toEqual(['Keep me', 'Keep me'])
  expect(screen.queryByRole('alert')).toBeNull()
})

it.each([
  ['written', 'Second'],
  ['refused', 'First Second'],
])('the next thought stays when the one before it is %s, also through a restart', async (outcome, left) => {
  let answer = () => {}
  const answered = new Promise<string>((written, refused) => {
    answer = () => (outcome === 'written' ? written('n1') : refused(new Error('disk full')))
  })
  create.mockReturnValueOnce(answered)
  type('First')
  enter()
  expect(field().value).toBe('')
  type('Second')
  await act(async () => answer())
  await pass(1000)
  expect([field().value, closeCapture.mock.calls.length]).toEqual([left, 0])
  cleanup()
  render(<CaptureWindow />)
  expect(field().value).toBe(left)
})

it('stays open for who types on while it says that it has saved', async () => {
  type('First')
  enter()
  await pass(200)
  expect(screen.getByRole('status').textContent).toContain('Saved to Inbox')
  type('S')
  await pass(1000)
  expect(closeCapture).not.toHaveBeenCalled()
  expect([field().value, screen.queryByRole('status')]).toEqual(['S', null])
})

it('closes without a note when there is nothing to keep', () => {
  type('   ')
  enter()
  expect(closeCapture).toHaveBeenCalledTimes(1)
  expect(create).not.toHaveBeenCalled()
})
