// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import { syncOff } from '@bridge/status.ts'
import type { GroveCard } from '@bridge/status.ts'
import { noGrove } from '@/friends/groveStore.tsx'
import { groveStatusDefault, signedOutStatus } from '@/platform/index.ts'
import { ConfirmProvider } from '@/ui/dialogs/confirm.tsx'
import { testAssistant } from '@/settings/assistant/assistantTest.ts'
import { DataCard } from '@/settings/data/DataCard.tsx'
import { settingsGroups } from '@/settings/rows/settingsGroups.ts'
import { findSettings } from './settingSearch.ts'
import { buildSettingEntries, type AllInputs } from './settingEntries.tsx'
import { defaultSettings, type AppSettings } from '@/settings/settings.ts'

afterEach(() => {
  cleanup()
  vi.unstubAllGlobals()
})

const card: GroveCard = {
  userId: 'me',
  displayName: 'Ada',
  avatar: null,
  about: null,
  approveFollowers: true,
  findable: false,
  leavesFrom: 'grove',
  code: null,
  codeText: '',
  createdAt: null,
}

function build(change: Partial<AllInputs> = {}) {
  let settings: AppSettings = change.settings ?? defaultSettings
  const inputs: AllInputs = {
    settings,
    updateSettings: (next) =>
      (settings = { ...settings, ...(typeof next === 'function' ? next(settings) : next) }),
    theme: 'dark',
    setTheme: () => {},
    accent: 'ember-forge',
    setAccent: () => {},
    customAccent: '#4988C4',
    addTrack: async () => true,
    removeTrack: () => {},
    notify: () => {},
    navigate: () => {},
    setDuration: () => {},
    launch: { supported: false, enabled: false },
    onLaunch: () => {},
    grove: noGrove,
    ...change,
  }
  const entries = buildSettingEntries(inputs)
  return { entries, entry: (id: string) => entries.find((one) => one.id === id)!, now: () => settings }
}

it('has rows in every group, each under a name of its own, and none is changed at first', () => {
  const { entries } = build()
  expect(entries.filter(({ changed, reset }) => changed || reset)).toEqual([])
  const all = build({
    account: { ...signedOutStatus, signedIn: true },
    grove: { ...noGrove, available: true },
  }).entries
  expect(all.length).toBeGreaterThan(entries.length)
  expect(new Set(all.map(({ id }) => id)).size).toBe(all.length)
  const groups = new Set(all.map(({ group }) => group))
  expect(settingsGroups.filter(({ id }) => !groups.has(id))).toEqual([])
})

it('shows defaults for what a section from another PC lacks, and writes only its own field', () => {
  const settings = {
    ...defaultSettings,
    calendar: {},
    wellness: { voice: 'natural' },
  } as unknown as AppSettings
  const { entry, entries, now } = build({ settings })
  expect(entries.filter(({ changed }) => changed)).toEqual([])
  render(entry('breaks-every').control)
  fireEvent.click(screen.getByRole('radio', { name: '20 min' }))
  expect(now().wellness).toEqual({ voice: 'natural', breaks: { everyMin: 20 } })
})

it.each([
  ['signed out', {}, 'Sign in and start your grove from Profile first.', true, false],
  ['without a card', { signedIn: true }, 'Start your grove from Profile first.', true, false],
  [
    'offline',
    { signedIn: true, me: card, status: { ...groveStatusDefault, state: 'offline' } },
    'Off: your code finds no one, even when it is right.',
    true,
    true,
  ],
  [
    'with a card',
    { signedIn: true, me: card, status: { ...groveStatusDefault, state: 'ready' } },
    'Off: your code finds no one, even when it is right.',
    false,
    true,
  ],
] as const)('Grove %s', (_state, change, desc, isDisabled, isChanged) => {
  const { entry } = build({ grove: { ...noGrove, available: true, ...change } })
  const row = entry('grove-findable')
  expect([row.desc, row.changed, row.reset]).toEqual([desc, isChanged, undefined])
  render(row.control)
  expect(screen.getByRole<HTMLInputElement>('switch').disabled).toBe(isDisabled)
})

it('finds a row by words that run on from its title into its description', () => {
  const { entries } = build()
  const found = (text: string) =>
    findSettings(entries, text).map(({ group, entries: rows }) => [group.label, rows.map(({ id }) => id)])
  expect(found('  Appearance DARK ')).toEqual([['General', ['theme']]])
  expect(found('backup')).toEqual([['Privacy & data', ['data']]])
  expect(found('zebra')).toEqual([])
})

it.each([
  [false, 'Your data stays on this computer'],
  [true, 'Your data lives on this computer'],
])('does not promise that data stays here while it syncs (signed in: %s)', (signedIn, heading) => {
  const { entry } = build({ account: { ...signedOutStatus, signedIn } })
  render(entry('data').control, { wrapper: ConfirmProvider })
  expect(screen.getByText(heading)).toBeTruthy()
})

it('says which tables a backup lacks instead of calling it saved', async () => {
  const notify = vi.fn()
  vi.stubGlobal('AppBridge', {
    getStorageInfo: async () => ({ bytes: 50 * 1024, dbPath: '', folder: '' }),
    backupData: async () => ({ saved: true, filePath: 'b.json', rows: 7, missing: ['notes'] }),
  } satisfies Partial<AppBridge>)
  render(<DataCard notify={notify} />, { wrapper: ConfirmProvider })
  await screen.findByText(/^50 KB used\. No account/)
  fireEvent.click(screen.getByRole('button', { name: 'Back up to a file' }))
  await waitFor(() => expect(notify).toHaveBeenCalledOnce())
  expect(notify.mock.calls[0]?.slice(0, 2)).toEqual([
    'This backup is incomplete. It could not read: notes. Saved (7 items): b.json',
    'error',
  ])
})

it.each([
  [{ email: 'ada@example.test' }, /You are signed in: your cloud copy and all your other devices go back/],
  [{ lastSyncedAt: '2026-03-01T08:00:00.000Z' }, /When you sign in again, your cloud copy/],
  [{}, /next to the database\.$/],
])('says how far a restore reaches (%o)', async (status, text) => {
  vi.stubGlobal('AppBridge', { sync: { status: async () => ({ ...syncOff, ...status }) } })
  render(<DataCard notify={vi.fn()} />, { wrapper: ConfirmProvider })
  fireEvent.click(screen.getByRole('button', { name: 'Restore from a file' }))
  expect((await screen.findByText(/^Restoring replaces/)).parentElement?.textContent).toMatch(text)
})

it.each([
  [async () => 200, true, /^Connected\./],
  [async () => 404, false, /error \(404\)/],
  [async () => null, false, /^Not reachable\./],
  [async () => Promise.reject(new Error('gone')), false, /^Not reachable\./],
])('says what the test of the assistant has found', async (askAssistant, reached, text) => {
  vi.stubGlobal('AppBridge', { askAssistant } satisfies Partial<AppBridge>)
  expect(await testAssistant('http://pc:1')).toEqual({ reached, text: expect.stringMatching(text) })
})
