// @vitest-environment happy-dom
import { act, cleanup, render, screen } from '@testing-library/react'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import { syncOff, type SyncStatus } from '@bridge/status.ts'
import { AccountContext, useAccount } from '../accountStore.tsx'
import { SyncIndicator } from './SyncIndicator.tsx'
import { useFreshReturn } from './useFreshReturn.ts'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  cleanup()
  vi.useRealTimers()
  // Takes away the stub that a test may have put on the window, so the next one starts without it.
  delete window.AppBridge
})

const justNow = new Date().toISOString()

/**
 * Mounts useFreshReturn beside the indicator, under a context that overrides just the account
 * fields named here. A rerender with another state plays the next status.
 */
function Header({ sync }: { readonly sync: Partial<SyncStatus> }) {
  const syncStatus = { ...syncOff, lastSyncedAt: justNow, ...sync }
  const status = { signedIn: true, email: 'ada@example.test', userId: 'ada', resendSeconds: 60 }
  useFreshReturn(syncStatus)
  return (
    <AccountContext value={{ ...useAccount(), available: true, status, syncStatus }}>
      <SyncIndicator />
    </AccountContext>
  )
}

it('does not blink or speak for a cycle that ends at once', () => {
  const { rerender } = render(<Header sync={{ state: 'synced' }} />)
  const name = () => screen.getByRole('button').getAttribute('aria-label')
  const spoken = () => document.querySelector('[aria-live]')?.textContent
  rerender(<Header sync={{ state: 'syncing' }} />)
  act(() => void vi.advanceTimersByTime(1000))
  // One second is short of the 1500 ms that a cycle may run unseen, so the words from before it
  // stay. At two seconds the timer has fired.
  expect([name(), spoken()]).toEqual(['Cloud sync: Saved to cloud · just now', ''])
  act(() => void vi.advanceTimersByTime(1000))
  expect([name(), spoken()]).toEqual(['Cloud sync: Syncing…', 'Syncing…'])
  // The error becomes the remembered state, so the short cycle after it still shows the error.
  rerender(<Header sync={{ state: 'error' }} />)
  rerender(<Header sync={{ state: 'syncing' }} />)
  expect(name()).toContain("Can't reach the cloud")
})

// A decision is not a state that a short cycle hides behind, so no time has to pass here.
it('says at once that the first sync has begun', () => {
  const { rerender } = render(<Header sync={{ state: 'off', needsDecision: true }} />)
  rerender(<Header sync={{ state: 'syncing' }} />)
  screen.getByRole('button', { name: 'Cloud sync: Syncing…' })
})

it('asks for news at the first sign of somebody after some quiet, and then no more', () => {
  const now = vi.fn(async () => syncOff)
  window.AppBridge = { sync: { now } } as unknown as AppBridge
  const { rerender } = render(<Header sync={{ state: 'synced' }} />)
  // Thirty signs, one second apart, never leave a long enough gap. The last second and the 10 more
  // make 11 seconds of quiet, so the first of the three signs asks once and the other two find no
  // gap.
  for (const [times, sign] of ['mousemove', 'keydown', 'focus'].entries()) {
    for (let second = 0; second < 30; second += 1) {
      window.dispatchEvent(new Event('mousemove'))
      vi.advanceTimersByTime(1000)
    }
    expect(now).toHaveBeenCalledTimes(times)
    vi.advanceTimersByTime(10_000)
    for (let again = 0; again < 3; again += 1) window.dispatchEvent(new Event(sign))
    expect(now).toHaveBeenCalledTimes(times + 1)
  }
  // Offline is not among the states that ask, so even 30 quiet seconds bring no fourth call.
  rerender(<Header sync={{ state: 'offline' }} />)
  vi.advanceTimersByTime(30_000)
  window.dispatchEvent(new Event('focus'))
  expect(now).toHaveBeenCalledTimes(3)
})
