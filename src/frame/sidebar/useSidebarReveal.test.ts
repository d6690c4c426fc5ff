// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react'
import type { PointerEvent } from 'react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { useSidebarReveal } from './useSidebarReveal.ts'

const mouse = { pointerType: 'mouse' } as PointerEvent
const wait = (ms: number) => act(() => void vi.advanceTimersByTime(ms))

beforeEach(() => vi.useFakeTimers())
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

test('the rail opens under a resting pointer only and closes a moment after it has left', () => {
  const { result } = renderHook(() => useSidebarReveal({ mode: 'rail', pinned: false, narrow: false }))
  const { sidebarHandlers } = result.current
  sidebarHandlers.onPointerEnter(mouse)
  wait(140)
  sidebarHandlers.onPointerLeave(mouse)
  wait(1000)
  expect(result.current.hovered).toBe(false)

  result.current.sidebarHandlers.onPointerEnter(mouse)
  wait(150)
  expect(result.current.hovered).toBe(true)
  result.current.sidebarHandlers.onPointerLeave(mouse)
  wait(249)
  expect(result.current.hovered).toBe(true)
  wait(1)
  expect(result.current.hovered).toBe(false)
})

test('the way from the edge into the fetched sidebar keeps it open', () => {
  const { result } = renderHook(() => useSidebarReveal({ mode: 'auto', pinned: false, narrow: false }))
  result.current.edgeHandlers.onPointerEnter()
  wait(150)
  expect(result.current.revealed).toBe(true)
  result.current.edgeHandlers.onPointerLeave()
  result.current.sidebarHandlers.onPointerEnter(mouse)
  wait(1000)
  expect(result.current.revealed).toBe(true)
})

test('a new mode begins closed', () => {
  const { result, rerender } = renderHook(useSidebarReveal, {
    initialProps: { mode: 'rail', pinned: false, narrow: false },
  })
  result.current.sidebarHandlers.onPointerEnter(mouse)
  wait(150)
  rerender({ mode: 'auto', pinned: false, narrow: false })
  expect(result.current.revealed).toBe(false)
})
