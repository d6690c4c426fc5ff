import type { TimerMode } from './timerTypes.ts'

export type HourglassDialProps = {
  readonly mode?: TimerMode
  readonly durationMinutes?: number
  /** Share of the session left, 0 to 1. */
  readonly remaining?: number
  /** Without it the dial takes no input. */
  readonly onChangeMinutes?: (minutes: number) => void
  readonly label?: string
}

export function HourglassDial(_props: HourglassDialProps) {
  return null
}
