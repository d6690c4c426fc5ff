// @vitest-environment happy-dom
import { act, cleanup, fireEvent, renderHook } from '@testing-library/react'
import { MemoryRouter } from 'react-router-dom'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { useShownRange } from './useShownRange.ts'

beforeEach(() => void vi.useFakeTimers({ now: new Date(2026, 2, 5, 22) }))
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

function openCalendar() {
  const { result } = renderHook(() => useShownRange(1), {
    wrapper: MemoryRouter,
  })
  return { range: () => result.current, day: () => dayKey(result.current.anchor) }
}
const pass = (hours: number) =>
  act(() => {
    vi.advanceTimersByTime(hours * 3_600_000)
  })

test('a calendar left open on today goes along with the date, and a chosen day stays', () => {
  const { range, day } = openCalendar()
  pass(48)
  expect(day()).toBe('2026-03-07')
  act(() => range().setAnchor(new Date(2026, 2, 12)))
  pass(48)
  expect(day()).toBe('2026-03-12')
  act(() => range().setAnchor(new Date()))
  pass(24)
  expect(day()).toBe('2026-03-10')
})

test('the days do not change under a drag', () => {
  const { day } = openCalendar()
  fireEvent.pointerDown(document.body)
  pass(3)
  expect(day()).toBe('2026-03-05')
  fireEvent.pointerUp(document.body)
  pass(1)
  expect(day()).toBe('2026-03-06')
})
