import type { SettingsValue } from '../SettingsProvider.tsx'
import { defaultSettings, type AppSettings } from '../settings.ts'
import { SettingSwitch } from './controls.tsx'

type KeysOf<Kind> = { [K in keyof AppSettings]: AppSettings[K] extends Kind ? K : never }[keyof AppSettings]
type Flag = KeysOf<boolean>
type Section = Exclude<KeysOf<object>, KeysOf<readonly unknown[]>>
type WellnessPart = 'breaks' | 'windDown'

const pick = <T extends object, K extends keyof T>(from: T, keys: readonly K[]): Pick<T, K> =>
  structuredClone(Object.fromEntries(keys.map((key) => [key, from[key]]))) as Pick<T, K>

const differs = (value: unknown, usual: unknown): boolean =>
  typeof usual === 'object' ? JSON.stringify(value) !== JSON.stringify(usual) : value !== usual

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
  const wellnessPart = <P extends WellnessPart>(part: P): AppSettings['wellness'][P] => ({
    ...defaultSettings.wellness[part],
    ...settings.wellness?.[part],
  })

  // Writes build on the newest state: two quick changes from one draw must both count.
  const patch = <K extends Section>(key: K, change: Partial<AppSettings[K]>): void =>
    updateSettings(
      (current) => ({ [key]: { ...current[key], ...change } }) as unknown as Partial<AppSettings>,
    )
  const patchWellness = <P extends WellnessPart>(
    part: P,
    change: Partial<AppSettings['wellness'][P]>,
  ): void =>
    updateSettings(({ wellness }) => ({
      wellness: { ...wellness, [part]: { ...wellness[part], ...change } },
    }))

  return {
    section,
    wellnessPart,
    patch,
    patchWellness,
    // Whether a row differs from its default, and the way back.
    ofKeys: (...keys: readonly (keyof AppSettings)[]) => ({
      changed: keys.some((key) => differs(settings[key], defaultSettings[key])),
      reset: () => updateSettings(pick(defaultSettings, keys)),
    }),
    ofFields: <K extends Section>(key: K, ...fields: readonly (keyof AppSettings[K])[]) => ({
      changed: fields.some((field) => differs(section(key)[field], defaultSettings[key][field])),
      reset: () => patch(key, pick(defaultSettings[key], fields)),
    }),
    ofWellness: <P extends WellnessPart>(part: P, field: keyof AppSettings['wellness'][P]) => ({
      changed: differs(wellnessPart(part)[field], defaultSettings.wellness[part][field]),
      reset: () => patchWellness(part, pick(defaultSettings.wellness[part], [field])),
    }),
    toggle: (key: Flag, label: string, disabled = false) => (
      <SettingSwitch
        label={label}
        checked={settings[key]}
        disabled={disabled}
        onChange={(on) => updateSettings({ [key]: on })}
      />
    ),
  }
}

export type EntryBlocks = ReturnType<typeof entryBlocks>
