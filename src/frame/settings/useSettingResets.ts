import { changeWithUndo } from '@/store/takeBack.ts'
import { defaultAccentId } from '@/settings/accents.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { defaultSettings, type AppSettings } from '@/settings/settings.ts'
import type { SettingsGroup } from '@/settings/rows/settingsGroups.ts'
import { useTheme } from '@/settings/theme.tsx'

/** The user's own music is no preference: a reset of everything leaves it alone. */
const resettableKeys = (Object.keys(defaultSettings) as (keyof AppSettings)[]).filter(
  (key) => key !== 'playlist' && key !== 'currentTrack',
)

/** Puts settings back to their defaults, with an Undo that restores them as they were at that moment. */
export function useSettingResets() {
  const { settings, resetSettings } = useSettings()
  const { theme, setTheme, accent, setAccent, customAccent } = useTheme()

  const reset = (message: string, keys: readonly (keyof AppSettings)[], withTheme: boolean) =>
    void changeWithUndo({
      message,
      change() {
        resetSettings(keys)
        if (!withTheme) return
        setTheme('dark')
        setAccent(defaultAccentId)
      },
      restore() {
        resetSettings(keys, settings)
        if (!withTheme) return
        setTheme(theme)
        // The colour goes in through "custom"; the accent itself may be a preset.
        setAccent(accent, customAccent)
      },
    })

  return {
    resetGroup: ({ label, resetKeys, resetTheme }: SettingsGroup) =>
      reset(`${label} settings are back to their defaults.`, resetKeys, resetTheme === true),
    resetAll: () =>
      reset('All settings are back to their defaults. Your data was not touched.', resettableKeys, true),
  }
}
