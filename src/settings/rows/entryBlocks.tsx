import type { SettingsValue } from '../SettingsProvider.tsx'
import { defaultSettings, type AppSettings } from '../settings.ts'

type KeysOf<Kind> = { [K in keyof AppSettings]: AppSettings[K] extends Kind ? K : never }[keyof AppSettings]
type Section = Exclude<KeysOf<object>, KeysOf<readonly unknown[]>>
type WellnessPart = 'breaks' | 'windDown'

/** One value of the settings, with its way back. */
export type Place<T> = {
  readonly value: T
  readonly write: (next: T) => void
  readonly changed: boolean
  readonly reset: () => void
}

const pick = <T extends object, K extends keyof T>(from: T, keys: readonly K[]): Pick<T, K> =>
  structuredClone(Object.fromEntries(keys.map((key) => [key, from[key]]))) as Pick<T, K>

const differs = (value: unknown, usual: unknown): boolean =>
  typeof usual === 'object' ? JSON.stringify(value) !== JSON.stringify(usual) : value !== usual

const placeOf = <T,>(value: T, usual: T, write: (next: T) => void): Place<T> => ({
  value,
  write,
  changed: differs(value, usual),
  reset: () => write(usual),
})

/** What all rows share: how they read, write, compare and reset their part of the settings. */
export function entryBlocks({
  settings,
  updateSettings,
}: Pick<SettingsValue, 'settings' | 'updateSettings'>) {
  /** A section that came from another PC may lack members. */
  const section = <K extends Section>(key: K): AppSettings[K] => ({
    ...defaultSettings[key],
    ...settings[key],
  })

  // Writes build on the newest state: two quick changes from one draw must both count.
  const patch = <K extends Section>(key: K, change: Partial<AppSettings[K]>): void =>
    updateSettings(
      (current) => ({ [key]: { ...current[key], ...change } }) as unknown as Partial<AppSettings>,
    )

  return {
    section,
    patch,
    // Whether a row differs from its default, and the way back.
    ofKeys: (...keys: readonly (keyof AppSettings)[]) => ({
      changed: keys.some((key) => differs(settings[key], defaultSettings[key])),
      reset: () => updateSettings(pick(defaultSettings, keys)),
    }),
    ofFields: <K extends Section>(key: K, ...fields: readonly (keyof AppSettings[K])[]) => ({
      changed: fields.some((field) => differs(section(key)[field], defaultSettings[key][field])),
      reset: () => patch(key, pick(defaultSettings[key], fields)),
    }),
    setting: <K extends keyof AppSettings>(key: K): Place<AppSettings[K]> =>
      placeOf(settings[key], defaultSettings[key], (next) => updateSettings({ [key]: next })),
    field: <K extends Section, F extends keyof AppSettings[K]>(key: K, field: F): Place<AppSettings[K][F]> =>
      placeOf(section(key)[field], defaultSettings[key][field], (next) =>
        patch(key, { [field]: next } as unknown as Partial<AppSettings[K]>),
      ),
    wellnessField: <P extends WellnessPart, F extends keyof AppSettings['wellness'][P]>(
      part: P,
      field: F,
    ) => {
      const usual = defaultSettings.wellness[part]
      const now = { ...usual, ...settings.wellness?.[part] }
      return placeOf(now[field], usual[field], (next) =>
        updateSettings(({ wellness }) => ({
          wellness: { ...wellness, [part]: { ...wellness[part], [field]: next } },
        })),
      )
    },
  }
}

export type EntryBlocks = ReturnType<typeof entryBlocks>
