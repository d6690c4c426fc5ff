import { useNavigate } from 'react-router-dom'
import { useTimer } from '@/timer/timerStore.tsx'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useShortcuts } from './useShortcuts.ts'

export function useAppShortcuts(): void {
  const navigate = useNavigate()
  const { isRunning, pauseTimer, stopTimer } = useTimer(({ mode, pauseTimer, stopTimer }) => ({
    isRunning: mode === 'running',
    pauseTimer,
    stopTimer,
  }))
  const { settings, updateSettings } = useSettings()
  const open = (route: string) => () => void navigate(route)
  useShortcuts({
    toggleMusic: () => updateSettings({ isMusicEnabled: !settings.isMusicEnabled }),
    startTimer: () => void navigate('/focus', { state: { autoStart: true, timestamp: Date.now() } }),
    pauseTimer: () => isRunning && pauseTimer(),
    // Without the summary, but as with the button the minutes so far are kept.
    stopTimer: () => stopTimer(),
    goToDashboard: open('/'),
    goToTasks: open('/tasks'),
    goToGoals: open('/goals'),
    goToHabits: open('/habits'),
    goToNotes: open('/notes'),
    goToCalendar: open('/calendar'),
    goToDiary: open('/diary'),
    goToWellness: open('/wellness'),
    goToProfile: open('/profile'),
    goToSettings: open('/settings'),
  })
}
