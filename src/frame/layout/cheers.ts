import { useEffect, useState } from 'react'
import { useTimer, type TimerValue } from '@/timer/timerStore.tsx'

const everyMinutes = 5
const shownFor = 5000

export const focusCheers: readonly ((minutes: number) => string)[] = [
  (minutes) => `${minutes} minutes of focus! Keep it up!`,
  (minutes) => `You're doing great! ${minutes} minutes in!`,
  (minutes) => `Stay focused! ${minutes} minutes passed.`,
  (minutes) => `Excellent work! ${minutes} minutes focused.`,
]

/** The full five minutes of a running focus session, on the minute that brings them; else null. A pause changes nothing. */
export function minuteToCheer({
  mode,
  sessionType,
  duration,
  timeLeft,
}: Pick<TimerValue, 'mode' | 'sessionType' | 'duration' | 'timeLeft'>): number | null {
  if ((mode !== 'running' && mode !== 'paused') || sessionType !== 'focus') return null
  const minute = Math.floor(((duration || 25) * 60 - timeLeft) / 60)
  return minute > 0 && minute % everyMinutes === 0 ? minute : null
}

/** A short word of praise every five minutes of focus; empty in between. */
export function useFocusCheers(): {
  readonly showAppreciation: boolean
  readonly appreciationMessage: string
} {
  const minute = useTimer(minuteToCheer)
  const [message, setMessage] = useState('')
  const [shown, setShown] = useState(false)

  useEffect(() => {
    if (minute === null) return
    const show = setTimeout(() => {
      setMessage(focusCheers[Math.floor(Math.random() * focusCheers.length)]!(minute))
      setShown(true)
    })
    const hide = setTimeout(() => setShown(false), shownFor)
    return () => {
      clearTimeout(show)
      clearTimeout(hide)
      setShown(false)
    }
  }, [minute])

  return { showAppreciation: shown, appreciationMessage: message }
}
