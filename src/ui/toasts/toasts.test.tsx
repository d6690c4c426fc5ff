// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, screen } from '@testing-library/react'
import { useEffect } from 'react'
import { afterEach, beforeEach, describe, expect, it, vi } from 'vitest'
import { playCue } from '@/sound/cues.ts'
import { pushLayer, removeLayer } from '../dialogs/dialogLayers.ts'
import { ToastProvider, useToast, type ShowToast } from './toasts.tsx'

vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn() }))
vi.mock('@/ui/page/onPaint.ts', () => ({ onPaint: (work: () => void) => (work(), () => undefined) }))

let show: ShowToast
function Caller() {
  const toast = useToast()
  useEffect(() => {
    show = toast!.showToast
  }, [toast])
  return null
}

beforeEach(() => {
  vi.useFakeTimers()
  vi.mocked(playCue).mockClear()
  render(
    <ToastProvider>
      <Caller />
    </ToastProvider>,
  )
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

const pass = (ms: number) => act(() => vi.advanceTimersByTimeAsync(ms))
/** Every toast lies at the left edge here. */
const movePointer = (clientX: number) => fireEvent.pointerMove(document.body, { clientX, clientY: 0 })
const texts = () => screen.queryAllByRole('status').map((toast) => toast.firstChild?.textContent)

it('keeps the newest four of a burst, oldest first', () => {
  act(() => ['1', '2', '3', '4', '5'].forEach((text) => show(text)))
  expect(texts()).toEqual(['2', '3', '4', '5'])
})

it('tells only the last of several like deeds, and leaves room for what else there is', () => {
  const action = { label: 'Undo', onClick: () => undefined }
  act(() => void show('Deleted', 'info', { action }))
  act(() => ['Walk', 'Swim', 'Read'].forEach((text) => show(text, 'info', { action, isOneOfMany: true })))
  expect(texts()).toEqual(['Deleted', 'Read'])
})

it.each([
  ['the newest', 'info', 'second'],
  ['the last error', 'error', 'first'],
] as const)('keeps %s in sight where there is room for one', (_, type, shown) => {
  act(() => void show('first', type, { action: { label: 'Undo', onClick: () => undefined } }))
  act(() => void show('second'))
  expect(document.querySelector('[data-main]')?.firstChild?.textContent).toBe(shown)
})

it.each([
  [3500, {}],
  [6000, { action: { label: 'Go', onClick: () => undefined } }],
  [12_000, { duration: 12_000 }],
  [3500, { duration: 0 }],
])('lives %i ms', async (life, options) => {
  act(() => void show('Hello', 'info', options))
  await pass(life - 1)
  expect(texts()).toEqual(['Hello'])
  await pass(1)
  expect(texts()).toEqual([])
})

it.each([
  ['goes away', () => movePointer(900)],
  ['leaves the window', () => fireEvent.pointerOut(document.body, { relatedTarget: null })],
])('waits under the pointer, and lives only the rest of its time once that %s', async (_, leave) => {
  act(() => void show('Hello'))
  await pass(3000)
  movePointer(0)
  await pass(10_000)
  leave()
  await pass(499)
  expect(texts()).toEqual(['Hello'])
  await pass(1)
  expect(texts()).toEqual([])
})

it('does not wait for somebody who works on what lies under it', async () => {
  act(() => void show('Hello'))
  movePointer(0)
  fireEvent.pointerDown(document.body, { clientX: 0, clientY: 0 })
  movePointer(0)
  await pass(3500)
  expect(texts()).toEqual([])
})

it('brings nothing under an "Undo" that somebody may be reaching for', () => {
  const action = { label: 'Undo', onClick: () => undefined }
  act(() => void show('Done: Offer', 'success', { action }))
  act(() => void show('+8 coins'))
  expect(texts()).toEqual(['+8 coins', 'Done: Offer'])
})

it('sounds only for an error', () => {
  act(() => void show('Fine', 'success'))
  expect(playCue).not.toHaveBeenCalled()
  act(() => void show('Broken', 'error'))
  expect(screen.getByRole('alert').textContent).toContain('Broken')
  expect(playCue).toHaveBeenCalledExactlyOnceWith('error')
})

describe('Ctrl+Z outside of a text', () => {
  let undone: string[]
  beforeEach(() => void (undone = []))
  const tell = (name: string) =>
    act(() => void show(name, 'info', { action: { label: 'Undo', onClick: () => undone.push(name) } }))
  const undo = (target: Element, repeat = false) =>
    fireEvent.keyDown(target, { key: 'z', ctrlKey: true, repeat })

  it('presses the last Undo, and leaves a text its own', () => {
    tell('first')
    tell('second')
    act(() => void show('plain'))
    render(<textarea />)
    undo(screen.getByRole('textbox'))
    expect(undone).toEqual([])
    undo(document.body)
    undo(document.body)
    undo(document.body)
    expect([undone, texts()]).toEqual([['second', 'first'], ['plain']])
  })

  it('takes back one thing for as long as it is held', () => {
    tell('first')
    tell('second')
    undo(document.body)
    undo(document.body, true)
    expect(undone).toEqual(['second'])
  })

  it('reaches what was done in an open dialog, and nothing behind it', () => {
    tell('behind')
    const dialog = pushLayer()
    const isLeftToOthers = undo(document.body)
    expect([undone, isLeftToOthers]).toEqual([[], true])
    tell('inside')
    undo(document.body)
    undo(document.body)
    expect(undone).toEqual(['inside'])
    removeLayer(dialog)
    undo(document.body)
    expect(undone).toEqual(['inside', 'behind'])
  })
})
