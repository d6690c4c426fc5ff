export const clamp = (value: number, lower: number, upper: number): number =>
  Math.min(upper, Math.max(lower, value))

export const remainingFraction = (secondsLeft: number, durationMinutes: number): number =>
  clamp(secondsLeft / Math.max(1, durationMinutes * 60), 0, 1)

export const wholeMinutesFocused = (secondsLeft: number, durationMinutes: number): number =>
  Math.max(0, Math.floor((durationMinutes * 60 - secondsLeft) / 60))

const pad = (value: number) => String(value).padStart(2, '0')

/** "25:00", "120:00": minutes are never turned into hours. */
export const formatTime = (seconds: number): string => `${pad(Math.floor(seconds / 60))}:${pad(seconds % 60)}`

/** "25:00", "1:01:40". */
export function formatClock(seconds: number): string {
  const whole = Math.max(0, Math.round(seconds))
  const hours = Math.floor(whole / 3600)
  const rest = `${pad(Math.floor((whole % 3600) / 60))}:${pad(whole % 60)}`
  return hours > 0 ? `${hours}:${rest}` : rest
}
