// @vitest-environment happy-dom
import { cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { diaryStore } from '../store/diaryStore.ts'
import type { DiaryVault } from '../vaultRowService.ts'
import { useAutoLock } from './useAutoLock.ts'

const vault = { auto_lock_min: 1 } as DiaryVault
const lock = vi.spyOn(diaryStore, 'lockDiary')

beforeEach(() => {
  vi.useFakeTimers()
  lock.mockReset().mockResolvedValue()
})
afterEach(() => {
  cleanup()
  vi.useRealTimers()
})

test('a quiet minute locks; a moving mouse does not', () => {
  renderHook(() => useAutoLock(vault, true))
  vi.advanceTimersByTime(50_000)
  window.dispatchEvent(new Event('mousemove'))
  vi.advanceTimersByTime(55_000)
  expect(lock).not.toHaveBeenCalled()
  vi.advanceTimersByTime(15_000)
  expect(lock).toHaveBeenCalled()
})

test('a window out of sight locks at once; a screen that was left watches no more', () => {
  const { unmount } = renderHook(() => useAutoLock(vault, true))
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  expect(lock).toHaveBeenCalledOnce()
  unmount()
  vi.advanceTimersByTime(600_000)
  expect(lock).toHaveBeenCalledOnce()
})
