import type { SessionType } from '@/timer/timerStore.tsx'

export type FocusRingState = {
  /** Whole minutes, the running one included. */
  readonly minutesLeft: number
  /** 0 to 1. */
  readonly fraction: number
  readonly sessionType: SessionType
}

/** Changes once a minute, so that whatever draws it rests in between. */
export function focusRingState(
  secondsLeft: number,
  durationMinutes: number,
  sessionType: SessionType,
): FocusRingState {
  const minutesLeft = Math.max(0, Math.ceil(secondsLeft / 60))
  return {
    minutesLeft,
    fraction: Math.min(1, minutesLeft / Math.max(1, durationMinutes)),
    sessionType,
  }
}
