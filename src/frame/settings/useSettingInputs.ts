import { useCallback, useEffect, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import type { LaunchAtLogin } from '@bridge/appBridge.ts'
import { useAccount } from '@/account/accountStore.tsx'
import { useTimer } from '@/timer/timerStore.tsx'
import { useGrove } from '@/friends/groveStore.tsx'
import { getLaunchAtLogin, setLaunchAtLogin } from '@/platform/index.ts'
import { useUnchanged } from '@/ui/page/useUnchanged.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { Notify } from '@/settings/rows/settingEntry.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useTheme } from '@/settings/theme.tsx'
import type { AllInputs } from './settingEntries.tsx'

const silent: Notify = () => {}

function useLaunchAtLogin(notify: Notify) {
  const [launch, setLaunch] = useState<LaunchAtLogin>({ supported: false, enabled: false })
  useEffect(() => {
    void getLaunchAtLogin().then(setLaunch, () => {})
  }, [])
  const onLaunch = useCallback(
    (on: boolean) =>
      void setLaunchAtLogin(on).then(setLaunch, (error: unknown) => {
        console.error('Start at sign-in could not be changed:', error)
        notify('That could not be changed.', 'error')
      }),
    [notify],
  )
  return { launch, onLaunch }
}

/** Everything the rows show and change. The same object until one of its members changes. */
export function useSettingInputs(): AllInputs {
  const { settings, updateSettings, addTrack, removeTrack } = useSettings()
  const { theme, setTheme, accent, setAccent, customAccent } = useTheme()
  const timer = useTimer(({ sessionType, setDuration: setMinutes }) => ({ sessionType, setMinutes }))
  const setDuration = useCallback<AllInputs['setDuration']>(
    (minutes, type) => type === timer.sessionType && timer.setMinutes(minutes),
    [timer],
  )
  const { status: account, available: accountsAvailable } = useAccount()
  const grove = useGrove()
  const navigate = useNavigate()
  const notify = useToast()?.showToast ?? silent
  const { launch, onLaunch } = useLaunchAtLogin(notify)
  return useUnchanged({
    settings,
    updateSettings,
    addTrack,
    removeTrack,
    theme,
    setTheme,
    accent,
    setAccent,
    customAccent,
    setDuration,
    account,
    accountsAvailable,
    grove,
    navigate,
    notify,
    launch,
    onLaunch,
  })
}
