import { useEffect, useRef, useState } from 'react'
import { useTimer } from '@/focus/timerStore.tsx'

const everyMinutes = 5
const shownFor = 5000

export const focusCheers: readonly ((minutes: number) => string)[] = [
  (minutes) => `${minutes} minutes of focus! Keep it up!`,
  (minutes) => `You're doing great! ${minutes} minutes in!`,
  (minutes) => `Stay focused! ${minutes} minutes passed.`,
  (minutes) => `Excellent work! ${minutes} minutes focused.`,
]

/** The minute to cheer for, if this is one and it has not had its cheer. */
export function cheerMinute(elapsedSeconds: number, lastCheer: number): number | null {
  const minute = Math.floor(elapsedSeconds / 60)
  return minute > lastCheer && minute % everyMinutes === 0 ? minute : null
}

/** A short word of praise every five minutes of focus; empty in between. */
export function useFocusCheers(): {
  readonly showAppreciation: boolean
  readonly appreciationMessage: string
} {
  const { mode, sessionType, duration, timeLeft } = useTimer()
  const [message, setMessage] = useState('')
  const [shown, setShown] = useState(false)
  const lastCheer = useRef(0)
  const hideTimer = useRef<ReturnType<typeof setTimeout>>(undefined)

  useEffect(() => () => clearTimeout(hideTimer.current), [])
  useEffect(() => {
    if (mode !== 'running' || sessionType !== 'focus') return
    const elapsed = (duration || 25) * 60 - timeLeft
    if (elapsed < 10) lastCheer.current = 0
    const minute = cheerMinute(elapsed, lastCheer.current)
    if (minute === null) return
    lastCheer.current = minute
    setMessage(focusCheers[Math.floor(Math.random() * focusCheers.length)]!(minute))
    setShown(true)
    hideTimer.current = setTimeout(() => setShown(false), shownFor)
  }, [mode, sessionType, duration, timeLeft])

  return { showAppreciation: shown, appreciationMessage: message }
}
