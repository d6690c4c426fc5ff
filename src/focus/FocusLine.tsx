import type { SessionType, TimerMode } from './timerTypes.ts'

export type FocusLineProps = {
  readonly mode: TimerMode
  readonly sessionType: SessionType
  readonly duration: number
  readonly timeLeft: number
  readonly lastParkedAt?: number
  readonly enabled?: boolean
  readonly taskTitle?: string
  readonly seed?: string
  readonly short?: boolean
  readonly card?: boolean
  readonly className?: string
}

export function FocusLine(_props: FocusLineProps) {
  return null
}
