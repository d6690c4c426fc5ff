import { isRecord } from '@/platform/index.ts'
import { sanitizeMusicSettings } from '@/sound/tracks.ts'
import { shapedLike } from '@/store/parsers.ts'
import { storedValue } from '@/store/storedValue.ts'
import { defaultSettings, type AppSettings, type KeyCombo, type SidebarSettings } from './defaultSettings.ts'

export * from './defaultSettings.ts'

type Section = Record<string, unknown>

const without = (section: Section, keys: readonly string[]): Section =>
  Object.fromEntries(Object.entries(section).filter(([key]) => !keys.includes(key)))

/** Screens use `useSettings`; this is for windows without its provider. */
export const settingsValue = storedValue<AppSettings>({
  key: 'app-settings',
  fallback: defaultSettings,
  parse: soundSettings,
})

/**
 * What this version or an older one, another PC or a backup file left; anything unusable gives the default in its
 * place.
 */
export function soundSettings(found: unknown): AppSettings {
  if (!isRecord(found)) return defaultSettings
  const stored = shapedLike(defaultSettings, without(found, ['notificationTone', 'eventNotificationMinutes']))
  const { voice, breaks, windDown } = stored.wellness
  const arrival = migrateStartupFlags(found.startup) ?? stored.startup.arrival
  return {
    ...stored,
    ...sanitizeMusicSettings(stored),
    shortcuts: soundShortcuts(found.shortcuts),
    startup: { ...(without(stored.startup, retiredStartupFlags) as AppSettings['startup']), arrival },
    sidebar: normalizeSidebar(stored.sidebar),
    notifications: { quiet: stored.notifications.quiet },
    wellness: { voice: voice === 'system' ? 'system' : 'natural', breaks, windDown },
  }
}

/** The stored ones replace the default ones: an action that they leave out has none. */
function soundShortcuts(stored: unknown): AppSettings['shortcuts'] {
  if (!isRecord(stored)) return defaultSettings.shortcuts
  const usual: Readonly<Record<string, KeyCombo | undefined>> = defaultSettings.shortcuts
  return Object.fromEntries(
    Object.entries(without(stored, ['goToAlarms'])).flatMap(([action, combo]) => {
      const sound = isRecord(combo) && typeof combo.key === 'string' ? combo : usual[action]
      return sound ? [[action, sound]] : []
    }),
  )
}

const retiredStartupFlags = ['whoAmI', 'briefing', 'focusRules'] as const

/** What the three start-up switches of older versions say about the arrival screen. */
export function migrateStartupFlags(startup: unknown): 'off' | 'daily' | undefined {
  if (!isRecord(startup) || startup.arrival) return undefined
  if (!retiredStartupFlags.some((flag) => flag in startup)) return undefined
  return retiredStartupFlags.every((flag) => startup[flag] === false) ? 'off' : 'daily'
}

export function normalizeSidebar(sidebar: Readonly<Record<keyof SidebarSettings, unknown>>): SidebarSettings {
  const { mode } = sidebar
  return {
    ...sidebar,
    mode: mode === 'expanded' || mode === 'auto' ? mode : 'rail',
    showCounts: sidebar.showCounts === true,
    pinned: sidebar.pinned === true,
    showExtensions: sidebar.showExtensions !== false,
  }
}

/** Set on each PC by itself: never sent to the cloud, never taken from it. */
export const deviceOnlySettingKeys = {
  top: ['shortcuts', 'playlist', 'currentTrack', 'aiEndpoint'],
  sections: { notes: ['captureHotkey'], sidebar: ['pinned'], grove: ['enabled', 'nativeNotify'] },
} as const satisfies { top: readonly string[]; sections: Readonly<Record<string, readonly string[]>> }

const deviceSections = new Map<string, readonly string[]>(Object.entries(deviceOnlySettingKeys.sections))

export function settingsForCloud(settings: object | null | undefined): Section {
  // The playlist leaves before the copy is made: it is by far the largest part.
  const copy = jsonCopy(without({ ...settings }, deviceOnlySettingKeys.top))
  for (const [section, keys] of deviceSections) {
    const value = copy[section]
    if (isRecord(value)) copy[section] = without(value, keys)
  }
  return copy
}

const jsonCopy = (value: Section): Section => JSON.parse(JSON.stringify(value)) as Section

/** The cloud's copy wins key by key, and whole sections at a time; what belongs to this PC stays. */
export function mergeCloudSettings<T extends object>(local: T, cloud: object): T {
  const ours = { ...local } as Section
  const merged = { ...local } as Section
  for (const [key, value] of Object.entries(settingsForCloud(cloud))) {
    const deviceKeys = deviceSections.get(key)
    const section = ours[key]
    merged[key] =
      deviceKeys && isRecord(value) && isRecord(section)
        ? {
            ...value,
            ...Object.fromEntries(Object.entries(section).filter(([name]) => deviceKeys.includes(name))),
          }
        : value
  }
  return merged as T
}
