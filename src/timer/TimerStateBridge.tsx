import { useEffect, useEffectEvent } from 'react'
import { onMiniCommand, publishTimerState } from '@/platform'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { runMiniCommand, timerSnapshot } from './timerSnapshot.ts'
import { sessionStart } from './timerStorage.ts'
import { useTimer } from './timerStore.tsx'

/** Keeps the mini timer window in step with the timer, and the timer with its buttons. Draws nothing. */
export function TimerStateBridge() {
  const timer = useTimer()
  const { settings } = useSettings()
  const { timeLeft, mode, duration, sessionType, linkedTask, lastSession, parked } = timer
  const { focusLines } = settings

  useEffect(() => {
    publishTimerState(
      timerSnapshot(
        { timeLeft, mode, duration, sessionType, linkedTask, lastSession, parked },
        { focusLines, sessionStart: sessionStart.get() },
      ),
    )
  }, [timeLeft, mode, duration, sessionType, linkedTask, lastSession, parked, focusLines])

  const obey = useEffectEvent((command: Parameters<typeof runMiniCommand>[0]) =>
    runMiniCommand(command, timer, settings.timer),
  )
  useEffect(() => onMiniCommand((command) => obey(command)), [])
  return null
}
