import { formatDuration, formatMinutes } from '@/dates/dates.ts'

export { formatMinutes as minutesLabel }

export function greetingFor(now: Date = new Date()): string {
  const hour = now.getHours()
  if (hour < 4) return 'Still up'
  if (hour < 12) return 'Good morning'
  return hour < 18 ? 'Good afternoon' : 'Good evening'
}

/** "now", "in 5 min", "in 1h 15m" of whole minutes. */
export function startsInLabel(minutes: number): string {
  if (minutes <= 1) return 'now'
  return minutes < 60 ? `in ${minutes} min` : `in ${formatDuration(minutes)}`
}
