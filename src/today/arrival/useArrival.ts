import { useEffect, useEffectEvent, useLayoutEffect, useState } from 'react'
import { keepTime } from '@/dates/keepTime.ts'
import { livedDay } from '@/dates/livedDay.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import { readStored, writeStored } from '@/platform/pageStorage.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { topLayer } from '@/ui/dialogs/dialogLayers.ts'
import { isTourOpen, setArrivalOpen, useTourOpen } from '@/ui/dialogs/overlayFlags.ts'
import { isSomebodyBusy } from '@/ui/dialogs/useOverlay.ts'
import { shouldWelcomeBack } from '../arrivalRules.ts'
import { isDayClosed } from '@/wellness/evening/dayClosing.ts'
import { onboardingStore } from '../onboardingStore.ts'
import { decideArrival, type ArrivalCard } from './arrivalCheck.ts'

export type ArrivalView = ArrivalCard & {
  /** Tells one opening from the next. */
  readonly id: number
  /** Shows everything and saves nothing. */
  readonly preview: boolean
}

/** Of this PC: a day that began at the other desk begins here as well. */
const keys = {
  lastDay: 'arrival_last_day',
  lastActive: 'arrival_last_active',
  lastSeen: 'arrival_last_seen',
} as const

export const isArrivalDecided = () => readStored(keys.lastDay) === livedDay()
const isVisible = () => document.visibilityState === 'visible'
const noteSeen = () => void writeStored(keys.lastSeen, String(Date.now()))

/** Notices when the user comes to the window, and what that moment asks for. */
export function useArrival() {
  const { settings } = useSettings()
  const { tasks, completions, loading } = useTasks()
  const focusHistory = useTimer((timer) => timer.focusHistory)
  const timerActive = useTimer(({ isActive, mode }) => isActive || mode === 'running')
  const tourOpen = useTourOpen()
  const [view, setView] = useState<ArrivalView | null>(null)
  const [isWelcomedBack, setWelcomedBack] = useState(false)

  /** Answers whether the screen is up afterwards. */
  const check = (preview: boolean): boolean => {
    if (loading) return false
    if (view && !preview) return true
    const now = new Date()
    const today = livedDay(now)
    const { day, card } = decideArrival({
      now,
      preview,
      settings,
      onboarding: onboardingStore.cached(),
      visible: isVisible(),
      timerActive,
      occupied: isTourOpen() || topLayer() !== undefined || isSomebodyBusy(),
      lastShownDay: readStored(keys.lastDay),
      lastActiveDay: readStored(keys.lastActive),
      closedToday: isDayClosed(today),
      tasks,
      completions,
      focusHistory,
    })
    if (!preview && day !== 'untouched') writeStored(keys.lastActive, today)
    if (!preview && day === 'decided') writeStored(keys.lastDay, today)
    if (card) setView({ ...card, preview, id: now.getTime() })
    return card !== null
  }

  /** Whoever is seen after hours is welcomed, by whatever sign the window notices them first. */
  const see = useEffectEvent((arrivalOpen: boolean) => {
    if (loading) return
    const lastSeenMs = Number(readStored(keys.lastSeen)) || null
    const lastShownDay = readStored(keys.lastDay)
    if (shouldWelcomeBack({ now: new Date(), lastSeenMs, lastShownDay, arrivalOpen, timerActive }))
      setWelcomedBack(true)
    noteSeen()
  })
  const arrive = useEffectEvent(() => see(check(false)))
  const stay = useEffectEvent(() => isVisible() && see(view !== null))
  const showPreview = useEffectEvent(() => {
    setWelcomedBack(false)
    check(true)
  })

  useEffect(() => {
    if (!loading) void onboardingStore.load().then(() => arrive())
  }, [loading])

  useEffect(() => {
    const onVisibility = () => (isVisible() ? arrive() : noteSeen())
    const onFocus = () => arrive()
    const onPreview = () => showPreview()
    document.addEventListener('visibilitychange', onVisibility)
    window.addEventListener('focus', onFocus)
    window.addEventListener('pellmora:arrival-preview', onPreview)
    const stopOnboarding = onboardingStore.subscribe(() => arrive())
    const stopClock = keepTime(() => stay())
    return () => {
      document.removeEventListener('visibilitychange', onVisibility)
      window.removeEventListener('focus', onFocus)
      window.removeEventListener('pellmora:arrival-preview', onPreview)
      stopOnboarding()
      stopClock()
    }
  }, [])

  // The tour points at what stands under this screen.
  if (tourOpen && view) setView(null)

  const isOpen = view !== null
  useLayoutEffect(() => {
    setArrivalOpen(isOpen)
    return () => setArrivalOpen(false)
  }, [isOpen])

  return {
    view,
    close: () => setView(null),
    isWelcomedBack: isWelcomedBack && !isOpen,
    dismissWelcome: () => setWelcomedBack(false),
  }
}
