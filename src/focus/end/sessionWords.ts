import { formatMinutes, countLabel } from '@/dates/dates.ts'
import { clamp } from '@/timer/timerMath.ts'

const whole = (value: number) => Math.max(0, Math.round(Number(value) || 0))

const minutesWord = (minutes: number) => `${whole(minutes)} ${whole(minutes) === 1 ? 'minute' : 'minutes'}`

/** "25 minutes of focus", "7 minutes is still focus". */
export const sessionTitle = (minutes: number, { interrupted = false } = {}): string =>
  `${minutesWord(minutes)} ${interrupted ? 'is still focus' : 'of focus'}`

/** "1st", "12th", "23rd". */
export function ordinal(value: number): string {
  const number = whole(value)
  const isTeen = number % 100 >= 11 && number % 100 <= 13
  const ending = isTeen ? 'th' : (['th', 'st', 'nd', 'rd'][number % 10] ?? 'th')
  return `${number}${ending}`
}

export const todaySessionLine = (sessions: number, minutes: number): string =>
  sessions > 0
    ? `${ordinal(sessions)} session today, ${formatMinutes(minutes)} so far`
    : `${formatMinutes(minutes)} focused today`

export const goalPercent = (minutes: number, goalHours: number): number =>
  goalHours > 0 ? clamp(Math.round((minutes / (goalHours * 60)) * 100), 0, 100) : 0

export const longSessionMinutes = 45
export const eyeRestMinutes = 2

export type BreakSuggestion = {
  readonly kind: 'eyeRest' | 'break'
  readonly minutes: number
  readonly label: string
}

export function suggestBreak(focusedMinutes: number, shortBreak?: number): BreakSuggestion {
  if (focusedMinutes >= longSessionMinutes) {
    return { kind: 'eyeRest', minutes: eyeRestMinutes, label: `Rest your eyes (${eyeRestMinutes} min)` }
  }
  const minutes = Math.max(1, Math.round(shortBreak ?? 5))
  return { kind: 'break', minutes, label: `Take a ${minutes}-min break` }
}

/** What a session earned, in words; null when there is nothing to say. */
export function rewardLine(
  reward: { readonly coins: number; readonly xp: number; readonly note: string | null } | null,
): string | null {
  if (!reward) return null
  const xp = reward.xp > 0 ? `+${reward.xp} XP` : null
  if (reward.coins > 0) return [`+${countLabel(reward.coins, 'coin')}`, xp].filter(Boolean).join(', ')
  if (/daily limit/i.test(reward.note ?? '')) return 'Daily coin limit reached, XP still counts'
  return xp
}
