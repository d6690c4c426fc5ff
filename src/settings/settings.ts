import { isRecord } from '@/platform/index.ts'
import { sanitizeMusicSettings } from '@/sound/tracks.ts'
import { storedValue } from '@/store/storedValue.ts'
import { defaultSettings, type AppSettings, type SidebarSettings } from './defaultSettings.ts'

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
  const defaults = defaultSettings
  if (!isRecord(found)) return defaults
  const stored = withoutForeignShapes(without(found, ['notificationTone', 'eventNotificationMinutes']))

  const over = <T extends object>(base: T, section: unknown): T => ({
    ...base,
    ...(isRecord(section) ? section : {}),
  })
  const grove = over(defaults.grove, stored.grove)
  const calendar = over(defaults.calendar, stored.calendar)
  const notifications = isRecord(stored.notifications) ? stored.notifications : {}
  const wellness = isRecord(stored.wellness) ? stored.wellness : {}
  const arrival = migrateStartupFlags(stored.startup)
  const startup = isRecord(stored.startup) ? without(stored.startup, retiredStartupFlags) : {}

  const settings: AppSettings = {
    ...defaults,
    ...stored,
    shortcuts: isRecord(stored.shortcuts) ? without(stored.shortcuts, ['goToAlarms']) : defaults.shortcuts,
    dashboardWidgets: over(defaults.dashboardWidgets, stored.dashboardWidgets),
    momentum: over(defaults.momentum, stored.momentum),
    grove: { ...grove, visibility: over(defaults.grove.visibility, grove.visibility) },
    soundCategories: over(defaults.soundCategories, stored.soundCategories),
    notes: over(defaults.notes, stored.notes),
    writing: over(defaults.writing, stored.writing),
    general: over(defaults.general, stored.general),
    startup: { ...over(defaults.startup, startup), ...(arrival ? { arrival } : {}) },
    sidebar: normalizeSidebar(over(defaults.sidebar, stored.sidebar)),
    calendar: { ...calendar, layers: over(defaults.calendar.layers, calendar.layers) },
    notifications: { quiet: over(defaults.notifications.quiet, notifications.quiet) },
    wellness: {
      voice: wellness.voice === 'system' ? 'system' : 'natural',
      breaks: over(defaults.wellness.breaks, wellness.breaks),
      windDown: over(defaults.wellness.windDown, wellness.windDown),
    },
  }
  return { ...settings, ...sanitizeMusicSettings(settings) }
}

/** A number where a screen expects a record would break every start; such a value counts as missing. */
function withoutForeignShapes(stored: Section): Section {
  const shape = (value: unknown) => (Array.isArray(value) ? 'list' : value === null ? 'null' : typeof value)
  const defaults: Section = defaultSettings
  return Object.fromEntries(
    Object.entries(stored).filter(
      ([key, value]) => !Object.hasOwn(defaults, key) || shape(value) === shape(defaults[key]),
    ),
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
