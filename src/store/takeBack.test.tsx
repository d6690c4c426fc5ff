// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { changeWithUndo, createTakeBacks } from './takeBack.ts'

vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn() }))
vi.mock('@/ui/page/onPaint.ts', () => ({ onPaint: (work: () => void) => (work(), () => undefined) }))

beforeEach(() => void render(<ToastProvider />))
afterEach(cleanup)

const texts = () => screen.queryAllByRole('status').map((toast) => toast.firstChild?.textContent)

it('restores once, however often Undo is pressed', async () => {
  const restore = vi.fn(() => Promise.resolve())
  await act(() =>
    changeWithUndo({ change: () => undefined, restore, message: 'Gone', restoredMessage: 'Back' }),
  )
  const undo = screen.getByRole('button', { name: 'Undo' })
  await act(async () => {
    undo.click()
    undo.click()
  })
  expect(restore).toHaveBeenCalledOnce()
  expect(texts()).toEqual(['Back'])
})

it('says so when the way back fails, and tries again', async () => {
  const restore = vi.fn(() => Promise.resolve()).mockRejectedValueOnce(new Error('locked'))
  await act(() =>
    changeWithUndo({ change: () => undefined, restore, message: 'Gone', restoredMessage: 'Back' }),
  )
  await act(async () => screen.getByRole('button', { name: 'Undo' }).click())
  expect(screen.getByRole('alert').textContent).toContain('Could not undo that. Nothing was changed.')
  expect(texts()).toEqual([])
  await act(async () => screen.getByRole('button', { name: 'Try again' }).click())
  expect(texts()).toEqual(['Back'])
})

it('passes a failed removal on and offers nothing', async () => {
  const remove = () => Promise.reject(new Error('locked'))
  await expect(changeWithUndo({ change: remove, restore: vi.fn(), message: 'Gone' })).rejects.toThrow(
    'locked',
  )
  expect(texts()).toEqual([])
})

it('is one entry for the toast and for Ctrl+Z, the last change first', async () => {
  const takeBacks = createTakeBacks()
  let value = 0
  const set = (next: number) => {
    const before = value
    return changeWithUndo({
      change: () => (value = next),
      restore: () => (value = before),
      message: `Now ${next}`,
      takeBacks,
    })
  }
  for (const next of [1, 2, 3]) await act(() => set(next))
  await act(async () => screen.getAllByRole('button', { name: 'Undo' })[2]!.click())
  expect(value).toBe(2)
  await act(() => takeBacks.takeBackLast())
  expect([value, texts()]).toEqual([1, ['Now 1']])
  await act(() => takeBacks.takeBackLast())
  expect([value, await takeBacks.takeBackLast()]).toEqual([0, false])
})

it('a change that fails leaves nothing to take back, even when it was asked for meanwhile', async () => {
  const takeBacks = createTakeBacks()
  const restore = vi.fn()
  const fail = () => changeWithUndo({ change: () => Promise.reject(new Error()), restore, takeBacks })
  const failing = fail()
  const asked = takeBacks.takeBackLast()
  await expect(failing).rejects.toThrow()
  await expect(fail()).rejects.toThrow()
  expect([await asked, await takeBacks.takeBackLast()]).toEqual([false, false])
  expect(restore).not.toHaveBeenCalled()
})
