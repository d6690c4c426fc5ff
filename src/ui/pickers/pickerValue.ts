import { addDays, format, isSameDay, parseISO, startOfDay, startOfMonth } from 'date-fns'
import {
  atMinutes,
  dayKey,
  formatClockTime,
  formatTimeOfDay,
  minutesOfDay,
  startOfCalendarWeek,
  toDateTimeInputValue,
} from '@/dates/dates.ts'
import { duePreset } from '@/dates/duePresets.ts'

export type PickerMode = 'datetime' | 'date' | 'time'

/** 23:59 stands for a day without a time. */
export const endOfDayMinutes = 23 * 60 + 59
export const defaultMinutes = 17 * 60

export function readValue(value: string | null | undefined, mode: PickerMode): Date | null {
  if (!value) return null
  const date = parseISO(mode === 'time' ? `2000-01-01T${value}` : value)
  if (Number.isNaN(date.getTime())) return null
  return mode === 'date' ? startOfDay(date) : date
}

export function writeValue(date: Date, mode: PickerMode): string {
  const text = toDateTimeInputValue(date)
  if (mode === 'date') return dayKey(date)
  return mode === 'time' ? text.slice(-5) : text
}

/** "Fri, Mar 6 · 5:00 pm", "Fri, Mar 6, 2026" or "5pm". */
export function valueText(date: Date, mode: PickerMode): string {
  if (mode === 'time') return formatClockTime(date)
  if (mode === 'date') return format(date, 'EEE, MMM d, yyyy')
  return `${format(date, 'EEE, MMM d')} · ${dueTimeText(date)}`
}

function dueTimeText(date: Date): string {
  if (minutesOfDay(date) === endOfDayMinutes) return 'end of day'
  return formatTimeOfDay(date).toLowerCase()
}

type Shortcut = { readonly label: string; readonly date: Date }

/** Day keys; both ends may be picked. */
export type DayRange = { readonly earliest?: string | undefined; readonly latest?: string | undefined }

export function isInRange(day: Date, { earliest = '', latest }: DayRange): boolean {
  const key = dayKey(day)
  return key >= earliest && (latest === undefined || key <= latest)
}

export function pickerShortcuts(now: Date = new Date()): readonly Shortcut[] {
  const daysToSaturday = (6 - now.getDay() + 7) % 7
  return [
    { label: 'Today', date: duePreset('today', now) },
    { label: 'Tomorrow', date: duePreset('tomorrow', now) },
    { label: 'This weekend', date: atMinutes(addDays(now, daysToSaturday), 10 * 60) },
    { label: 'Next week', date: duePreset('next-week', now) },
  ]
}

export function isShortcutOn(shortcut: Shortcut, value: Date | null, mode: PickerMode): boolean {
  if (!value || !isSameDay(value, shortcut.date)) return false
  return mode === 'date' || minutesOfDay(value) === minutesOfDay(shortcut.date)
}

/** Six weeks, so that the grid keeps its height from month to month. */
export function daysOfMonthGrid(shown: Date): readonly Date[] {
  const first = startOfCalendarWeek(startOfMonth(shown))
  return Array.from({ length: 42 }, (_, index) => addDays(first, index))
}

/** Half hours around now, or around the time that is being changed. */
export function timeChoices(value: Date | null, mode: PickerMode, now: Date = new Date()): readonly number[] {
  const near = Math.round(minutesOfDay(mode === 'time' && value ? value : now) / 30)
  const [before, after] = mode === 'time' ? [2, 5] : [1, 4]
  return Array.from({ length: before + after + 1 }, (_, index) => (near - before + index) * 30).filter(
    (minutes) => minutes >= 0 && minutes < 24 * 60,
  )
}
