import { calendarClockOptions } from '@/dates/dates.ts'

const typed = /^(\d{1,2})(?::?(\d{2}))?\s*(am|pm|a|p)?$/

/**
 * "9:30 pm", "930" or "5" as minutes after midnight, or null. On the 12-hour clock a bare 1 to 6 means the afternoon:
 * hardly anything is planned for five in the morning.
 */
export function parseTypedTime(
  text: string,
  twelveHour: boolean = calendarClockOptions.hour12,
): number | null {
  const match = typed.exec(text.trim().toLowerCase().replaceAll('.', ''))
  if (!match) return null
  const [, hourText, minuteText, half] = match
  let hour = Number(hourText)
  const minutes = Number(minuteText ?? 0)
  if (minutes > 59) return null
  if (half) {
    if (hour < 1 || hour > 12) return null
    hour = (hour % 12) + (half.startsWith('p') ? 12 : 0)
  } else if (twelveHour && minuteText === undefined && hour >= 1 && hour <= 6) {
    hour += 12
  }
  return hour > 23 ? null : hour * 60 + minutes
}
