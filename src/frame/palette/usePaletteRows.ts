import { useEffect, useMemo, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { useAccount } from '@/account/accountStore.tsx'
import { useGrove } from '@/friends/groveStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useTheme } from '@/settings/theme.tsx'
import { startTour } from '@/today/pageEvents.ts'
import { useUnchanged } from '@/ui/page/useUnchanged.ts'
import { useNavGroups } from '../useNavGroups.ts'
import { doItems, goItems, type PaletteItem } from './paletteItems.ts'

type SettingItems = typeof import('./settingItems.ts').settingItems
const noSettings: SettingItems = () => []

/** Null until the settings page's rows are at hand; without them the palette still goes and does. */
function useSettingItems(): SettingItems | null {
  const [build, setBuild] = useState<SettingItems | null>(null)
  useEffect(() => {
    let here = true
    const take = (found: SettingItems) => here && setBuild(() => found)
    import('./settingItems.ts').then(
      (module) => take(module.settingItems),
      () => take(noSettings),
    )
    return () => {
      here = false
    }
  }, [])
  return build
}

/** Everything that the palette can find at this moment. Built while it is open and never kept. */
export function usePaletteRows() {
  const navigate = useNavigate()
  const { settings, updateSettings } = useSettings()
  const { theme, setTheme, accent, setAccent, customAccent } = useTheme()
  const navGroups = useNavGroups()
  const grove = useGrove()
  const buildSettings = useSettingItems()
  const [timestamp] = useState(() => Date.now())

  const groveOn = grove.available && grove.enabled
  const { shortcuts } = settings

  const go = useMemo(
    () => goItems({ screens: navGroups.flatMap(({ items }) => items), groveOn, shortcuts }),
    [navGroups, groveOn, shortcuts],
  )

  const { available, status, syncStatus, openAccount, signOut, syncNow, goToSyncSettings } = useAccount()
  const account = useUnchanged({
    available,
    signedIn: status.signedIn,
    syncOn: syncStatus.state !== 'off',
    openAccount,
    signOut,
    syncNow,
    goToSyncSettings,
  })
  const actions = useMemo(
    () => doItems({ groveOn, shortcuts, startTour, timestamp, account }),
    [groveOn, shortcuts, timestamp, account],
  )

  const inputs = useUnchanged({
    settings,
    updateSettings,
    theme,
    setTheme,
    accent,
    setAccent,
    customAccent,
    grove,
    navigate,
  })
  const settingRows = useMemo<readonly PaletteItem[]>(
    () => buildSettings?.(inputs) ?? [],
    [buildSettings, inputs],
  )

  return { go, actions, settings: settingRows, complete: buildSettings !== null }
}
