import { truncateText } from '@/dates/dates.ts'
import { fnv1a } from '@/random/seeded.ts'
import { focusLineTexts, focusLineTextsShort, taskPlace, type FocusMoment } from './focusLineTexts.ts'
import type { SessionType, TimerMode } from '@/timer/timerTypes.ts'

export type { FocusMoment } from './focusLineTexts.ts'

export const focusLineBucketSeconds = 300
export const parkedLineMs = 45_000
const edgeSeconds = 180
const deepAfterSeconds = 1500
const deepSessionSeconds = 2100

export type FocusLineState = {
  readonly mode: TimerMode
  readonly sessionType: SessionType
  /** Minutes. */
  readonly duration: number
  /** Seconds. */
  readonly timeLeft: number
  /** Milliseconds since the epoch; 0 for never. */
  readonly lastParkedAt?: number
  readonly now?: number
}

const totalSeconds = ({ duration }: FocusLineState) => Math.max(1, Number(duration) || 1) * 60
const elapsedSeconds = (state: FocusLineState) =>
  Math.max(0, totalSeconds(state) - Math.max(0, Number(state.timeLeft) || 0))

/** What the session is going through. A completed one needs no line. */
export function focusMoment(state: FocusLineState): FocusMoment | null {
  const { mode, sessionType, lastParkedAt = 0, now = Date.now() } = state
  if (mode === 'completed') return null
  if (mode === 'paused') return 'paused'
  if (sessionType !== 'focus') return 'break'
  if (mode === 'setup') return 'setup'
  const sinceParked = now - lastParkedAt
  if (lastParkedAt && sinceParked >= 0 && sinceParked < parkedLineMs) return 'parked'
  const total = totalSeconds(state)
  const elapsed = elapsedSeconds(state)
  if (elapsed < edgeSeconds) return 'start'
  if (total - elapsed <= edgeSeconds) return 'end'
  return elapsed >= deepAfterSeconds && total >= deepSessionSeconds ? 'deep' : 'middle'
}

export const truncateTitle: (text: string, max: number) => string = truncateText

export type LineChoice = {
  readonly moment: FocusMoment | null
  /** The same seed always gives the same lines. */
  readonly seed?: string
  /** Seconds since the session began. */
  readonly elapsed?: number
  readonly taskTitle?: string
  readonly short?: boolean
}

export function pickFocusLine({
  moment,
  seed = '',
  elapsed = 0,
  taskTitle = '',
  short = false,
}: LineChoice): string {
  if (!moment) return ''
  const texts = short ? focusLineTextsShort : focusLineTexts
  const lines = texts[moment] ?? texts.middle
  const pool = taskTitle ? lines : lines.filter((line) => !line.includes(taskPlace))
  if (pool.length === 0) return ''

  const indexIn = (bucket: number) => fnv1a(`${seed}|${moment}|${bucket}`) % pool.length
  const bucket = Math.floor(Math.max(0, elapsed) / focusLineBucketSeconds)
  const index = indexIn(bucket)
  const repeats = bucket > 0 && index === indexIn(bucket - 1)
  const line = pool[repeats ? (index + 1) % pool.length : index]!
  // A function, because "$" has a meaning in replacement texts and titles are the user's.
  return line.replace(taskPlace, () => truncateTitle(taskTitle.trim(), short ? 20 : 32))
}

export function focusLineFor(
  state: FocusLineState,
  options: Pick<LineChoice, 'seed' | 'taskTitle' | 'short'> = {},
): string {
  const isUnderWay = state.mode === 'running' || state.mode === 'paused'
  return pickFocusLine({
    ...options,
    moment: focusMoment(state),
    elapsed: isUnderWay ? elapsedSeconds(state) : 0,
  })
}
