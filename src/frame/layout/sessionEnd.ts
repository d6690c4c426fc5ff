import { newsMs } from '@/timer/timerMachine.ts'
import type { LastSession, SessionType, TimerMode } from '@/timer/timerStore.tsx'

/** Where the summary of a finished session stands; "inline" is the timer page's own. */
export type SessionEndFold = 'open' | 'inline' | 'folded' | 'hidden'

/** A session that ended long before this start is no news any more. */
export function foldAtStart(mode: TimerMode, lastSession: LastSession | null, now: Date): SessionEndFold {
  if (mode !== 'completed') return 'open'
  const endedAt = Date.parse(lastSession?.endedAt ?? '')
  return now.getTime() - endedAt < newsMs ? 'open' : 'hidden'
}

type SessionEndNews = {
  readonly isFocus: boolean
  readonly title: string
  readonly message: string
}

export function sessionEndNews(
  lastSession: Pick<LastSession, 'type' | 'minutes'> | null,
  sessionType: SessionType,
  duration: number,
): SessionEndNews {
  const isFocus = (lastSession?.type ?? sessionType) === 'focus'
  if (!isFocus) return { isFocus, title: "Break's over", message: 'Ready when you are' }
  const minutes = Number(lastSession?.minutes) || duration
  return {
    isFocus,
    title: `${minutes} ${minutes === 1 ? 'minute' : 'minutes'} of focus done`,
    message: 'Time for a short break?',
  }
}
