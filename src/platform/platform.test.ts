import { afterEach, describe, expect, test, vi } from 'vitest'
import { focusSessionLog } from '@/timer/focusSessionService.ts'
import * as platform from './index.ts'

const { isQuietHours, notifyUser, socialApi, syncApi } = platform

/** A page of the desktop shell, with only the members that a test needs. */
function page(bridge: object | undefined, stored: Record<string, string> = {}): void {
  const localStorage = { getItem: (key: string) => stored[key] ?? null }
  vi.stubGlobal('window', { AppBridge: bridge, localStorage, location: { search: '' } })
}
afterEach(() => vi.unstubAllGlobals())

describe('quiet hours', () => {
  test.each([
    ['22:00', '07:00', '21:59', false],
    ['22:00', '07:00', '22:00', true],
    ['22:00', '07:00', '06:59', true],
    ['22:00', '07:00', '07:00', false],
    ['09:00', '17:00', '08:59', false],
    ['09:00', '17:00', '16:59', true],
    ['09:00', '17:00', '17:00', false],
    ['08:00', '08:00', '08:00', false],
  ])('%s to %s at %s: %s', (from, to, at, quiet) => {
    expect(isQuietHours({ enabled: true, from, to }, new Date(`2024-05-01T${at}:30`))).toBe(quiet)
  })

  test('hold notices back, unless forced or unreadable', () => {
    const sendNotification = vi.fn(async () => true)
    const always = JSON.stringify({ notifications: { quiet: { enabled: true, from: '00:00', to: '23:59' } } })
    vi.useFakeTimers({ now: new Date('2024-05-01T12:00:00') })
    page({ sendNotification }, { 'app-settings': always })
    notifyUser({ title: 'held', body: '' })
    notifyUser({ title: 'forced', body: '', force: true })
    page({ sendNotification }, { 'app-settings': '{broken' })
    notifyUser({ title: 'unreadable', body: '' })
    vi.useRealTimers()
    expect(
      sendNotification.mock.calls.map(([notice]: unknown[]) => (notice as { title: string }).title),
    ).toEqual(['forced', 'unreadable'])
  })
})

test('a plain browser gets an answer from every wrapper', async () => {
  page(undefined)
  expect(await platform.runQuery('INSERT INTO tasks (id) VALUES (?)', ['a'])).toEqual([])
  expect(await platform.getMiniMode()).toBe(false)
  expect(await platform.getTimerState()).toBeNull()
  expect(await platform.setCaptureHotkey('Ctrl+A')).toBe(false)
  expect(await platform.getLaunchAtLogin()).toEqual({ supported: false, enabled: false })
  expect(await platform.authApi.status()).toEqual(platform.signedOutStatus)
  expect(await syncApi.now()).toEqual(platform.offlineSyncStatus)
  expect(await socialApi.inbox()).toMatchObject({ ok: false, error: { code: 'unavailable' } })
  const listeners = Object.entries(platform).filter(([name]) => /^on[A-Z]/.test(name))
  expect(listeners.length).toBeGreaterThan(12)
  for (const [, listen] of listeners) (listen as (listener: () => void) => () => void)(() => {})()
})

test('the clients answer instead of rejecting, and send one payload', async () => {
  const signOut = vi.fn(async () => ({ ok: true }))
  const respondInvite = vi.fn(async () => ({ ok: true }))
  page({ sync: { signOut, getSettings: async () => undefined }, social: { respondInvite } })
  await syncApi.signOut()
  await syncApi.signOut({ wipe: true, force: true })
  expect(signOut.mock.calls).toEqual([[{ wipe: false }], [{ wipe: true, force: true }]])
  expect(await syncApi.getSettings()).toBeNull()
  await socialApi.respondInvite('item', true, 'habit')
  expect(respondInvite).toHaveBeenCalledWith({ itemId: 'item', accept: true, habitId: 'habit' })

  signOut.mockRejectedValueOnce(new Error('no'))
  expect(await syncApi.signOut()).toEqual({
    ok: false,
    error: { code: 'unknown', message: 'Something went wrong.' },
  })
  page({ sync: {} })
  expect(await syncApi.signOut()).toMatchObject({ error: { message: 'Sync works in the desktop app.' } })
})

test('a session without times ended now, and its start keeps the fraction of a minute', async () => {
  const dbQuery = vi.fn(async () => ({ success: true }))
  page({ dbQuery })
  const session = await focusSessionLog.record({ minutes: 24.6 })
  expect(Date.parse(session.end_at!) - Date.parse(session.start_at)).toBe(24.6 * 60_000)
  expect(session).toMatchObject({ duration_minutes: 25, interrupted: 0, type: 'focus', task_id: null })
  expect(dbQuery).toHaveBeenCalledWith(
    expect.stringContaining('INSERT INTO pomodoro_sessions'),
    Object.values(session),
  )
  expect(await focusSessionLog.record({ minutes: -3 })).toMatchObject({ duration_minutes: 0 })
})
