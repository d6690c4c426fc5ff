// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { pushLayer, removeLayer } from '@/ui/dialogs/dialogLayers.ts'
import { useScreenVersion } from './useScreenVersion.ts'

let pulls = 0
vi.mock('@/account/useSyncRefresh.ts', () => ({ useSyncRefresh: () => pulls }))

beforeEach(() => {
  pulls = 0
  vi.useFakeTimers()
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

test('a pull rebuilds the screen only once nothing can be lost', () => {
  const { result, rerender } = renderHook(useScreenVersion)
  const wait = () => act(() => vi.advanceTimersByTime(1000))
  const layer = pushLayer()
  pulls = 1
  rerender()
  wait()
  expect(result.current).toBe(0)

  const field = document.body.appendChild(document.createElement('input'))
  field.focus()
  removeLayer(layer)
  wait()
  expect(result.current).toBe(0)

  field.blur()
  wait()
  expect(result.current).toBe(1)
})
