import { useEffect, useEffectEvent, useMemo, useRef, useState } from 'react'
import { useLocation } from 'react-router-dom'
import { useTimer, type TimerMode } from '@/timer/timerStore.tsx'
import { playCue } from '@/sound/cues.ts'
import { useArrivalOpen, useTourOpen } from '@/ui/dialogs/overlayFlags.ts'
import type { BellMessage } from '../notices/bellMessage.ts'
import { sendNotification } from '../notices/notificationService.ts'
import { foldAtStart, sessionEndNews } from './sessionEnd.ts'

const isInView = (): boolean => document.visibilityState === 'visible' && document.hasFocus()

type SessionEnd = {
  readonly showOverlay: boolean
  readonly onFold: () => void
  readonly sessionChip: { readonly label: string; readonly onOpen: () => void } | null
}

/** Announces the end of a session once and keeps track of where its summary stands. */
export function useSessionEnd(addMessage: (message: Omit<BellMessage, 'id'>) => void): SessionEnd {
  const { mode, lastSession, sessionType, duration } = useTimer(
    ({ mode, lastSession, sessionType, duration }) => ({ mode, lastSession, sessionType, duration }),
  )
  const { pathname } = useLocation()
  const isArrivalOpen = useArrivalOpen()
  const isTourOpen = useTourOpen()
  const [fold, setFold] = useState(() => foldAtStart(mode, lastSession, new Date()))
  const isTimerPage = pathname === '/focus'

  const announce = () => {
    const { isFocus, title, message } = sessionEndNews(lastSession, sessionType, duration)
    playCue(isFocus ? 'timerEnd' : 'breakEnd')
    if (!isInView()) sendNotification(title, message)
    addMessage({ title, message, type: 'system', subType: 'timer', timestamp: new Date() })
  }

  const onMode = useEffectEvent((next: TimerMode) => {
    setFold(next === 'completed' && isTimerPage ? 'inline' : 'open')
    if (next === 'completed' && !lastSession?.interrupted) announce()
  })
  const seenMode = useRef(mode)
  useEffect(() => {
    if (seenMode.current === mode) return
    seenMode.current = mode
    onMode(mode)
  }, [mode])

  // The timer page takes its summary along when the user leaves it.
  const [wasTimerPage, setWasTimerPage] = useState(isTimerPage)
  if (wasTimerPage !== isTimerPage) {
    setWasTimerPage(isTimerPage)
    if (!isTimerPage && fold === 'inline') setFold('folded')
  }

  const isDone = mode === 'completed' && lastSession !== null && !isTimerPage
  const label = (lastSession?.type ?? 'focus') === 'focus' ? 'Session done' : 'Break over'
  const hasChip = isDone && fold === 'folded'
  return {
    showOverlay: isDone && fold === 'open' && !isArrivalOpen && !isTourOpen,
    onFold: () => setFold('folded'),
    sessionChip: useMemo(() => (hasChip ? { label, onOpen: () => setFold('open') } : null), [hasChip, label]),
  }
}
