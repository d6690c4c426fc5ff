// @vitest-environment happy-dom
import { beforeAll, beforeEach, expect, test, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import { createVault } from '../vaultCrypto.ts'
import { watchLock } from './watchLock.ts'

const lockDiary = vi.fn(async () => {})
const told: { hidden?: () => void; account?: (status: { readonly signedIn: boolean }) => void } = {}

beforeAll(async () => {
  await createVault('2468')
  vi.useFakeTimers()
  window.AppBridge = {
    onAppHidden: (listener: () => void) => void (told.hidden = listener),
    auth: { onChanged: (listener: typeof told.account) => void (told.account = listener) },
  } as unknown as AppBridge
  watchLock({ quietMinutes: () => 1, lockDiary })
})
beforeEach(() => {
  window.dispatchEvent(new Event('mousemove'))
  lockDiary.mockClear()
})

test('a quiet minute locks; a moving mouse does not', () => {
  vi.advanceTimersByTime(50_000)
  window.dispatchEvent(new Event('mousemove'))
  vi.advanceTimersByTime(55_000)
  expect(lockDiary).not.toHaveBeenCalled()
  vi.advanceTimersByTime(15_000)
  expect(lockDiary).toHaveBeenCalled()
})

test('the mouse that wakes a PC comes too late for the hours that it slept', () => {
  // No timer runs meanwhile.
  vi.setSystemTime(Date.now() + 36_000_000)
  window.dispatchEvent(new Event('mousemove'))
  expect(lockDiary).toHaveBeenCalledOnce()
})

test('a window out of sight and a sign-out lock at once; a sign-in does not', () => {
  told.account!({ signedIn: true })
  expect(lockDiary).not.toHaveBeenCalled()
  told.account!({ signedIn: false })
  told.hidden!()
  vi.spyOn(document, 'hidden', 'get').mockReturnValue(true)
  document.dispatchEvent(new Event('visibilitychange'))
  expect(lockDiary).toHaveBeenCalledTimes(3)
})
