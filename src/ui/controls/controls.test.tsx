// @vitest-environment happy-dom
import { act, cleanup, fireEvent, render, renderHook, screen } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import { NumberInput } from './NumberInput.tsx'
import { useInFlight } from '../dialogs/useInFlight.ts'
import { useNow } from '../page/useNow.ts'

afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

it('reports numbers within the bounds while leaving half-typed text alone', () => {
  const onChange = vi.fn()
  render(<NumberInput aria-label="Minutes" value={30} min={5} max={180} onChange={onChange} />)
  const field = screen.getByLabelText<HTMLInputElement>('Minutes')
  // With a minimum of 5, '2' is reported as 5 and '25' as itself. Emptying the field reports
  // nothing, hence two calls for three changes.
  for (const value of ['2', '25', '']) fireEvent.change(field, { target: { value } })
  expect(onChange.mock.calls).toEqual([[5], [25]])
  expect(field.value).toBe('')
  // The mock stores nothing, so `value` is still 30, and leaving the empty field brings it back.
  fireEvent.blur(field)
  expect(field.value).toBe('30')
})

it('runs work once per key until it has ended, also when it fails', async () => {
  const { result } = renderHook(() => useInFlight())
  let fail!: (error: Error) => void
  const work = vi.fn(() => new Promise<void>((_, reject) => (fail = reject)))
  let first!: Promise<unknown>
  // Both calls come from one render, so the second cannot be turned away by state that waits for
  // the next one.
  act(() => {
    first = result.current.run(work, 'a')
    void result.current.run(work, 'a')
  })
  expect(work).toHaveBeenCalledOnce()
  expect([result.current.isBusy('a'), result.current.isBusy('b')]).toEqual([true, false])
  await act(async () => {
    fail(new Error('locked'))
    await expect(first).rejects.toThrow('locked')
  })
  expect(result.current.isBusy()).toBe(false)
})

it('turns to the new day at midnight, not up to a minute later', () => {
  vi.useFakeTimers({ now: new Date(2026, 4, 3, 23, 59, 50) })
  const { result } = renderHook(() => useNow())
  // From 23:59:50 on 3 May this reaches a tenth of a second past midnight; a tick each minute from
  // the start would still show the 3rd.
  act(() => void vi.advanceTimersByTime(10_100))
  expect(result.current.getDate()).toBe(4)
})
