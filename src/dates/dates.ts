import { startOfDay, startOfWeek } from 'date-fns'

/** Years of history are dated with this, tens of thousands of rows at a time. */
const pad = (value: number) => (value < 10 ? `0${value}` : `${value}`)

// Preferences of the whole page

/** Week start of the calendar and the pickers. Task rules count from Monday whatever this says. */
export const calendarWeekOptions: { weekStartsOn: 0 | 1 } = { weekStartsOn: 1 }
export const calendarClockOptions: { hour12: boolean } = { hour12: true }

export function applyCalendarPrefs(general?: {
  readonly weekStartsOn?: unknown
  readonly timeFormat?: unknown
}): void {
  calendarWeekOptions.weekStartsOn = general?.weekStartsOn === 0 ? 0 : 1
  calendarClockOptions.hour12 = general?.timeFormat !== '24'
}

// Days and weeks

/** The local calendar day as `yyyy-MM-dd`. Day keys sort as text. */
export function dayKey(date: Date = new Date()): string {
  const year = String(date.getFullYear()).padStart(4, '0')
  return `${year}-${pad(date.getMonth() + 1)}-${pad(date.getDate())}`
}
export const dateKey: (date: Date) => string = dayKey

/** Local midnight of a day key. */
export function dayOfKey(key: string): Date | null {
  const match = /^(\d{4})-(\d{2})-(\d{2})$/.exec(key)
  if (!match) return null
  const day = new Date(Number(match[1]), Number(match[2]) - 1, Number(match[3]))
  return dayKey(day) === key ? day : null
}

/** A stored time, or null. A bare day is that day's local midnight, not midnight in Greenwich. */
export function parseDateValue(value: Date | string | null | undefined): Date | null {
  if (!value) return null
  if (typeof value === 'string') {
    if (value.length === 10) return dayOfKey(value)
    // Engines read far more texts as dates than the ones that are stored.
    if (value[4] !== '-') return null
  }
  const date = value instanceof Date ? value : new Date(value)
  return Number.isNaN(date.getTime()) ? null : date
}

export const startOfMondayWeek = (date: Date): Date => startOfWeek(date, { weekStartsOn: 1 })

/** Monday 00:00 of last week. */
export function startOfLastWeek(now: Date = new Date()): Date {
  const monday = startOfMondayWeek(now)
  return new Date(monday.getFullYear(), monday.getMonth(), monday.getDate() - 7)
}

/** Start of the week as the user counts weeks. */
export const startOfCalendarWeek = (date: Date): Date => startOfWeek(date, calendarWeekOptions)

export function weekDays(date: Date): Date[] {
  const first = startOfCalendarWeek(date)
  return Array.from(
    { length: 7 },
    (_, index) => new Date(first.getFullYear(), first.getMonth(), first.getDate() + index),
  )
}

// Clock times

/** Minutes after midnight of a clock text such as "09:30"; a part that is no number counts as 0. */
export function hhmmToMinutes(text: string | null | undefined): number {
  const [hours, minutes] = (text ?? '').split(':').map((part) => Number.parseInt(part, 10) || 0)
  return (hours ?? 0) * 60 + (minutes ?? 0)
}

/** "09:30" of 570. */
export const minutesToHhmm = (minutes: number): string =>
  `${pad(Math.floor(minutes / 60))}:${pad(minutes % 60)}`

/** The day at a local clock time: 540 is nine o'clock also on the days when the clocks change. */
export function atMinutes(day: Date, minutes: number): Date {
  const date = startOfDay(day)
  date.setHours(0, minutes, 0, 0)
  return date
}

export const dayMinutes = 24 * 60
export const minutesOfDay = (date: Date): number => date.getHours() * 60 + date.getMinutes()

export const snapToSlot = (minutes: number, step = 15): number => Math.round(minutes / step) * step

const hourOn12 = (date: Date) => date.getHours() % 12 || 12
const clock24 = (date: Date) => `${pad(date.getHours())}:${pad(date.getMinutes())}`

/** "9am", "9:30pm", or "09:00" on the 24-hour clock. */
export function formatClockTime(date: Date): string {
  if (!calendarClockOptions.hour12) return clock24(date)
  const minutes = date.getMinutes() === 0 ? '' : `:${pad(date.getMinutes())}`
  return `${hourOn12(date)}${minutes}${date.getHours() < 12 ? 'am' : 'pm'}`
}

/** "9 AM", or "09:00" on the 24-hour clock. */
export function formatHourLabel(date: Date): string {
  return calendarClockOptions.hour12
    ? `${hourOn12(date)} ${date.getHours() < 12 ? 'AM' : 'PM'}`
    : clock24(date)
}

export const formatTimeRange = (start: Date, end: Date): string =>
  `${formatClockTime(start)} – ${formatClockTime(end)}`

/** "3:05 PM", or "15:05" on the 24-hour clock. */
export const formatTimeOfDay = (date: Date): string =>
  calendarClockOptions.hour12
    ? `${hourOn12(date)}:${pad(date.getMinutes())} ${date.getHours() < 12 ? 'AM' : 'PM'}`
    : clock24(date)

/** The value of a `datetime-local` field. */
export const toDateTimeInputValue = (date: Date): string => `${dayKey(date)}T${clock24(date)}`

// Durations and words

/** "45m", "2h", "1h 30m" of whole minutes. */
export function formatDuration(minutes: number): string {
  if (minutes < 60) return `${minutes}m`
  const rest = minutes % 60
  return `${Math.floor(minutes / 60)}h${rest === 0 ? '' : ` ${rest}m`}`
}

/** As `formatDuration`, for any number: rounded, and never below "0m". */
export const formatMinutes = (minutes: number | null | undefined): string =>
  formatDuration(Math.max(0, Math.round(Number(minutes) || 0)))

/** "1 task", "3 tasks". */
export const countLabel = (count: number, word: string, plural = `${word}s`): string =>
  `${count} ${count === 1 ? word : plural}`

/** Several lines as one: a field of one line drops what parts them, and runs their words together. */
export const oneLine = (text: string): string => text.replace(/\s+/g, ' ').trim()

/** At most `max` UTF-16 units, the last of them "…" when something was cut. */
export function truncateText(text: string | null | undefined, max = 42): string {
  const whole = text ?? ''
  return whole.length > max ? `${whole.slice(0, max - 1).trimEnd()}…` : whole
}

export const quotedTitle = (title: string | null | undefined): string => `“${truncateText(title)}”`
