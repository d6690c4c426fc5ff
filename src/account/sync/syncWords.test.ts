/*
 * Pins the wording of syncWords.ts against a fixed clock: the steps of timeAgo from minutes up to
 * a date, and the kind, short text and retry flag for each state.
 */
import { expect, it } from 'vitest'
import { syncOff } from '@bridge/status.ts'
import { describeSyncStatus, timeAgo } from './syncWords.ts'

const now = Date.parse('2026-03-11T12:00:00Z')
/**
 * Negative minutes give a time ahead of now, and -5 still has to read 'just now'.
 */
const minutesAgo = (minutes: number) => new Date(now - minutes * 60_000).toISOString()

it.each([
  [-5, 'just now'],
  [0.5, 'just now'],
  [59, '59 min ago'],
  [90, '1 hour ago'],
  [23 * 60, '23 hours ago'],
  [36 * 60, 'yesterday'],
  [3 * 1440, '3 days ago'],
  [10 * 1440, 'Mar 1'],
])('calls a time %d minutes back "%s"', (minutes, text) => {
  expect(timeAgo(minutesAgo(minutes), now)).toBe(text)
})

/**
 * The message must stay out of what people read: the expected texts depend on the code alone.
 */
const error = (code: string) => ({ state: 'error', error: { code, message: 'row 5 of secrets' } }) as const

it.each([
  [{ state: 'synced', lastSyncedAt: minutesAgo(90) }, 'synced', 'Saved to cloud · 1 hour ago'],
  [{ state: 'synced', needsDecision: true }, 'decision', 'Choose how to sync this PC'],
  [{ state: 'syncing', pending: 1 }, 'syncing', 'Syncing 1 change…'],
  [{ state: 'syncing' }, 'syncing', 'Syncing…'],
  [{ state: 'offline', pending: 3 }, 'offline', 'Offline · 3 changes saved on this PC'],
  [error('paused'), 'error', "The cloud is resting. Your data is safe here; it will sync when it's back."],
  [error('auth'), 'error', 'Your sign-in needs a refresh. Your data is safe on this PC.'],
  [error('offline'), 'error', "Can't reach the cloud. Your data is safe on this PC."],
  [{}, 'idle', ''],
] as const)('says of %o that it is %s', (change, kind, short) => {
  // A row changes only the fields it names over syncOff, so {} stays off and gives 'idle'.
  const info = describeSyncStatus({ ...syncOff, ...change }, now)
  expect([info.kind, info.short, info.retry]).toEqual([kind, short, kind === 'error'])
})
