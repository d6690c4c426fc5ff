// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react'
import { StrictMode, type ReactNode } from 'react'
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import type { SettingsPayload } from '@bridge/status.ts'
import { trackFiles } from '@/platform/trackFiles.ts'
import { SettingsProvider, useSettings, type SettingsValue } from './SettingsProvider.tsx'

const push = vi.fn(async (_data: Record<string, unknown>, _at: string, _before?: SettingsPayload) => true)
/**
 * Holds the listener that the provider registered last; calling it plays the part of the main
 * process with news from the cloud.
 */
let cloud: (payload: SettingsPayload) => void
let applied: (tables: readonly string[]) => void
let page: { readonly current: SettingsValue }

async function open() {
  // StrictMode runs effects twice on mounting, so following the cloud is also started, stopped and
  // started again in these tests.
  const wrapper = ({ children }: { readonly children: ReactNode }) => (
    <StrictMode>
      <SettingsProvider>{children}</SettingsProvider>
    </StrictMode>
  )
  page = renderHook(useSettings, { wrapper }).result
  // Lets the promises begun on mounting, such as getSettings, settle before a test looks.
  await act(async () => {})
}
const stored = () => JSON.parse(localStorage.getItem('app-settings') ?? '{}') as Record<string, unknown>

beforeEach(() => {
  localStorage.clear()
  push.mockClear()
  const sync = {
    pushSettings: push,
    getSettings: async () => null,
    onSettings: (listener: typeof cloud) => ((cloud = listener), () => {}),
    onApplied: (listener: typeof applied) => ((applied = listener), () => {}),
  }
  Object.assign(window, { AppBridge: { sync } })
  vi.spyOn(trackFiles, 'ids').mockResolvedValue([])
  vi.spyOn(trackFiles, 'put').mockResolvedValue()
})
afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
})

test('a start writes and pushes nothing; an edit is stored, stamped and pushed once', async () => {
  await open()
  // The newest form of the settings is written at once, but with no stamp, because the user has
  // not changed anything.
  expect([stored().soundVolume, localStorage.getItem('app-settings-at'), push.mock.calls.length]).toEqual([
    0.5,
    null,
    0,
  ])
  act(() => page.current.updateSettings({ soundVolume: 1 }))
  expect(stored().soundVolume).toBe(1)
  expect(push).toHaveBeenCalledExactlyOnceWith(
    expect.objectContaining({ soundVolume: 1 }),
    localStorage.getItem('app-settings-at'),
    { data: expect.objectContaining({ soundVolume: 0.5 }), updatedAt: '' },
  )
  expect(document.documentElement.spellcheck).toBe(false)
  act(() => page.current.updateSettings({ writing: { spellcheck: true } }))
  expect(document.documentElement.spellcheck).toBe(true)
  // The fold of the sidebar is this PC's own affair.
  act(() => page.current.updateSettings(({ sidebar }) => ({ sidebar: { ...sidebar, pinned: true } })))
  // Two pushes, for the volume and the spellcheck; the data for the cloud is the same before and
  // after pinning, so a third is not made.
  expect([page.current.settings.sidebar.pinned, push.mock.calls.length]).toEqual([true, 2])
})

test('every change is announced on the window once it is stored, whoever made it', async () => {
  const heard: unknown[] = []
  // Reading storage inside the listener shows that the new value was there before the event.
  const listener = () => heard.push(stored().soundVolume)
  window.addEventListener('pellmora:settings', listener)
  onTestFinished(() => window.removeEventListener('pellmora:settings', listener))
  await open()
  act(() => page.current.updateSettings({ soundVolume: 1 }))
  act(() => cloud({ data: { soundVolume: 0.2 }, updatedAt: '2099-01-01T00:00:00.000Z' }))
  // The effect can announce one value more than once; the set keeps the first of each, in order.
  expect([...new Set(heard)]).toEqual([0.5, 1, 0.2])
})

test('settings of the cloud are taken when newer and not pushed back, but an edit in the same moment is', async () => {
  await open()
  act(() => cloud({ data: { focusLines: false }, updatedAt: '2099-01-01T00:00:00.000Z' }))
  // The same stamp a second time is not newer, so this payload is dropped and focusLines stays
  // false.
  act(() => cloud({ data: { focusLines: true }, updatedAt: '2099-01-01T00:00:00.000Z' }))
  expect([page.current.settings.focusLines, push.mock.calls.length]).toEqual([false, 0])
  // Both fall in one act, before the screen is drawn again: the edit has to build on the stored
  // settings and not on those last drawn.
  act(() => {
    cloud({ data: { musicVolume: 0.1 }, updatedAt: '2099-01-02T00:00:00.000Z' })
    page.current.updateSettings({ soundVolume: 1 })
  })
  expect(page.current.settings).toMatchObject({ musicVolume: 0.1, soundVolume: 1 })
  // The clock of this PC is behind the cloud's: the edit must still count as the later one.
  expect(push).toHaveBeenCalledExactlyOnceWith(
    expect.anything(),
    '2099-01-02T00:00:00.001Z',
    expect.anything(),
  )
})

test('sections of an older version in the cloud arrive complete', async () => {
  await open()
  // A section with gaps, a mode that is not known and a number in place of a section: what is
  // missing or cannot be used falls back to the default.
  const data = { calendar: { workStart: '08:00' }, sidebar: { mode: 'floating' }, timer: 7 }
  act(() => cloud({ data, updatedAt: '2099-01-01T00:00:00.000Z' }))
  expect(page.current.settings).toMatchObject({
    calendar: { workStart: '08:00', layers: { events: true } },
    sidebar: { mode: 'rail' },
    timer: { focus: 25 },
  })
})

test('settings that a backup has brought are handed over at the start, with their stamp', async () => {
  // Put there before the provider opens, as a start would find it. No earlier payload goes with
  // this push, hence the undefined below.
  localStorage.setItem('app-settings-at', '2024-05-01T00:00:00.000Z')
  await open()
  expect(push).toHaveBeenCalledWith(expect.anything(), '2024-05-01T00:00:00.000Z', undefined)
})

test('settings leave with the data of their user and never reach the next account; those of the PC stay', async () => {
  await open()
  const sidebar = { ...page.current.settings.sidebar, mode: 'expanded', pinned: true } as const
  act(() => page.current.updateSettings({ soundVolume: 1, sidebar, aiEndpoint: 'http://desk' }))
  push.mockClear()
  act(() => applied(['tasks']))
  expect(page.current.settings.soundVolume).toBe(1)
  // The star means that all of the user's data has left; a named table such as tasks leaves the
  // settings alone.
  act(() => applied(['*']))
  expect(page.current.settings).toMatchObject({
    soundVolume: 0.5,
    sidebar: { mode: 'rail', pinned: true },
    aiEndpoint: 'http://desk',
  })
  await open()
  expect(push).not.toHaveBeenCalled()
  // An old stamp is enough here, because clearing has emptied the PC's own; a stamp left over from
  // the edit would have refused it.
  act(() => cloud({ data: { soundVolume: 0.2 }, updatedAt: '2020-01-01T00:00:00.000Z' }))
  expect(page.current.settings.soundVolume).toBe(0.2)
})

test('the bytes of a song never reach page storage; a song that cannot be kept is not added', async () => {
  await open()
  const song = {
    id: 'mine',
    name: 'Mine',
    type: 'file',
    src: `data:audio/mpeg;base64,${btoa('x'.repeat(999))}`,
  } as const
  expect(await act(() => page.current.addTrack(song))).toBe(true)
  act(() => page.current.updateSettings({ currentTrack: { id: 'mine', name: 'Mine', type: 'file' } }))
  // Storage gets a marker built from the id, while the settings in memory carry an address that
  // plays.
  expect(stored().playlist).toEqual([{ ...song, src: 'kept-track:mine' }])
  expect(page.current.settings.playlist[0]?.src).toMatch(/^blob:/)

  // Fails once: addTrack answers false instead of throwing, and the first song stays alone in the
  // playlist.
  vi.mocked(trackFiles.put).mockRejectedValueOnce(new Error('full'))
  vi.spyOn(console, 'error').mockImplementation(() => {})
  expect(await act(() => page.current.addTrack({ ...song, id: 'second' }))).toBe(false)
  expect(page.current.settings.playlist).toHaveLength(1)

  // The removed song was the chosen one, so the built-in track takes its place.
  act(() => page.current.removeTrack('mine'))
  expect(page.current.settings).toMatchObject({ playlist: [], currentTrack: { id: 'builtin:rain' } })
})

test('a reset gives the defaults of the named keys only', async () => {
  await open()
  act(() => page.current.updateSettings({ soundVolume: 1, general: { timeFormat: '24', weekStartsOn: 0 } }))
  act(() => page.current.resetSettings(['general']))
  expect(page.current.settings).toMatchObject({
    soundVolume: 1,
    general: { timeFormat: '12', weekStartsOn: 1 },
  })
})
