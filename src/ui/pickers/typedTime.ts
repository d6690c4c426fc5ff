import { calendarClockOptions } from '@/dates/dates.ts'

const typed = /^(\d{1,2})(?::?(\d{2}))?\s*(am|pm|a|p)?$/
const halfDay = 720

/** Of "9:30" in the morning and in the evening, the one that lies nearer to the other time, also across midnight. */
function nearerHalf(minutes: number, other: number): number {
  const distance = (time: number) => Math.min(Math.abs(time - other), 2 * halfDay - Math.abs(time - other))
  const sameHalf = (minutes % halfDay) + (other >= halfDay ? halfDay : 0)
  const otherHalf = (sameHalf + halfDay) % (2 * halfDay)
  return distance(otherHalf) < distance(sameHalf) ? otherHalf : sameHalf
}

/**
 * "9:30 pm", "930" or "5" as minutes after midnight, or null. On the 12-hour clock 1 to 6 mean the afternoon, with
 * minutes as without: hardly anything is planned for five in the morning. `near` is a time that is being corrected, as
 * a bedtime, and says more than that.
 */
export function parseTypedTime(
  text: string,
  twelveHour: boolean = calendarClockOptions.hour12,
  near?: number,
): number | null {
  const match = typed.exec(text.trim().toLowerCase().replaceAll('.', ''))
  if (!match) return null
  const [, hourText = '', minuteText, half] = match
  const hour = Number(hourText)
  const minutes = Number(minuteText ?? 0)
  if (minutes > 59 || hour > 23) return null
  const time = hour * 60 + minutes
  if (half) {
    if (hour < 1 || hour > 12) return null
    return (time % halfDay) + (half.startsWith('p') ? halfDay : 0)
  }
  // "06:15" and "18:15" are of the 24-hour clock.
  if (!twelveHour || hour < 1 || hour > 12 || hourText.startsWith('0')) return time
  if (near !== undefined) return nearerHalf(time, near)
  return hour <= 6 ? time + halfDay : time
}
