import { describe, expect, test } from 'vitest'
import { syncedStore } from '@/store/syncedState.ts'
import { defaultProfile, soundProfile } from './profile.tsx'
import { settingsGroups } from './rows/settingsGroups.ts'
import {
  defaultSettings,
  mergeCloudSettings,
  migrateStartupFlags,
  settingsForCloud,
  settingsValue,
  soundSettings,
} from './settings.ts'

const load = (stored: object) => soundSettings(JSON.parse(JSON.stringify(stored)))

test.each([
  ['nothing', null],
  ['no JSON', '{'],
  ['a list', '[]'],
  [
    'values of the wrong shape',
    '{"timer":7,"shortcuts":null,"playlist":{},"calendar":"x","currentTrack":[]}',
  ],
])('%s stored gives the defaults', (_, text) => {
  if (text) syncedStore.setRaw('app-settings', text)
  expect(settingsValue.get()).toEqual(defaultSettings)
})

test.each([
  [{ startup: { whoAmI: false, briefing: false, focusRules: false } }, 'startup', { arrival: 'off' }],
  [{ startup: { whoAmI: true, breath: false } }, 'startup', { arrival: 'daily', breath: false }],
  [{ startup: { arrival: 'weekdays', whoAmI: false } }, 'startup', { arrival: 'weekdays' }],
  [{ sidebar: { mode: 'floating', showCounts: 'yes', showExtensions: 0 } }, 'sidebar', {}],
  [
    { wellness: { voice: 'robot', old: 1, breaks: { everyMin: 30 } } },
    'wellness',
    { breaks: { enabled: true, everyMin: 30 } },
  ],
  [
    { notifications: { quiet: { enabled: true }, sound: 1 } },
    'notifications',
    { quiet: { enabled: true, from: '22:00', to: '07:00' } },
  ],
  [
    { calendar: { layers: { goals: false } } },
    'calendar',
    { layers: { ...defaultSettings.calendar.layers, goals: false } },
  ],
] as const)('older stored sections are brought up to date: %j', (stored, section, expected) => {
  expect(load(stored)[section]).toEqual({ ...defaultSettings[section], ...expected })
})

test.each([[7], ['x'], [true], [null], [[7]], [{ a: 7 }]])(
  '%j in the place of any member takes its default',
  (wrong) => {
    const kind = (value: unknown) => (Array.isArray(value) ? 'list' : value === null ? 'null' : typeof value)
    const spoiled = (usual: unknown): unknown => {
      if (kind(usual) !== 'object') return kind(usual) === kind(wrong) ? usual : wrong
      return Object.fromEntries(Object.entries(usual as object).map(([name, part]) => [name, spoiled(part)]))
    }
    expect(
      soundSettings({ ...(spoiled(defaultSettings) as object), shortcuts: { goToTasks: wrong } }),
    ).toEqual({
      ...defaultSettings,
      shortcuts: { goToTasks: defaultSettings.shortcuts.goToTasks },
    })
    const profile = { ...(spoiled(defaultProfile) as object), photo: 7, values: [7, 'Care'], bio: 'Stays' }
    expect(soundProfile(profile)).toEqual({ ...defaultProfile, values: ['Care'], bio: 'Stays' })
  },
)

test('stored shortcuts replace the default ones, without the retired one', () => {
  const { goToWellness: _, ...others } = defaultSettings.shortcuts
  expect(load({ shortcuts: { ...others, goToAlarms: others.goToTasks } }).shortcuts).toEqual(others)
})

test('retired keys and lost tracks go; unknown keys of a newer version stay', () => {
  const settings = load({
    notificationTone: 'x',
    future: 1,
    playlist: [
      { id: 'old', src: './music/piano.mp3' },
      { id: 'mine', name: 'Mine', src: 'kept-track:mine' },
    ],
    currentTrack: { id: 'gone', name: 'Gone', type: 'file' },
  })
  expect(settings).toMatchObject({ future: 1, currentTrack: { id: 'builtin:rain' } })
  expect(settings.playlist.map(({ id }) => id)).toEqual(['mine'])
  expect(settings).not.toHaveProperty('notificationTone')
})

test('every setting belongs to a section that resets it', () => {
  const covered: readonly string[] = settingsGroups.flatMap(({ resetKeys }) => resetKeys)
  // The user's music is no preference. The spell check goes with "Reset all settings" alone.
  expect(Object.keys(defaultSettings).filter((key) => !covered.includes(key))).toEqual([
    'currentTrack',
    'playlist',
    'writing',
  ])
})

describe('between PCs', () => {
  test('nothing that belongs to one PC leaves it', () => {
    const before = structuredClone(defaultSettings)
    const cloud = settingsForCloud(defaultSettings)
    for (const key of ['shortcuts', 'playlist', 'currentTrack', 'aiEndpoint'])
      expect(cloud).not.toHaveProperty(key)
    expect(cloud).toMatchObject({ notes: {}, sidebar: { mode: 'rail' } })
    expect(Object.keys(cloud.grove as object)).toEqual(['visibility'])
    expect(cloud.notes).toEqual({})
    expect(cloud.sidebar).not.toHaveProperty('pinned')
    expect(defaultSettings).toEqual(before)
  })

  test('the cloud wins by whole sections, and what is set for this PC stays', () => {
    const local = {
      timer: { focus: 25, shortBreak: 5 },
      aiEndpoint: 'here',
      newer: 1,
      grove: { enabled: false, nativeNotify: true, visibility: { shelf: true, since: true } },
    }
    const cloud = {
      timer: { focus: 50 },
      aiEndpoint: 'there',
      grove: { enabled: true, visibility: { shelf: false } },
    }
    expect(mergeCloudSettings(local, cloud)).toEqual({
      timer: { focus: 50 },
      aiEndpoint: 'here',
      newer: 1,
      grove: { enabled: false, nativeNotify: true, visibility: { shelf: false } },
    })
  })
})

test.each([
  [{ whoAmI: false, briefing: false, focusRules: false }, 'off'],
  [{ whoAmI: false }, 'daily'],
  [{ arrival: 'weekdays', whoAmI: false }, undefined],
  [{ breath: true }, undefined],
  [undefined, undefined],
])('start-up switches of older versions: %j means %s', (startup, arrival) => {
  expect(migrateStartupFlags(startup)).toBe(arrival)
})
