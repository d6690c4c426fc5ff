import {
  addDays,
  addMonths,
  addWeeks,
  eachDayOfInterval,
  endOfMonth,
  format,
  startOfDay,
  startOfMonth,
} from 'date-fns'
import { minutesOfDay, atMinutes, startOfCalendarWeek, weekDays } from '@/dates/dates.ts'
import type { CalendarLayer } from '@/settings/defaultSettings.ts'

export const calendarViews = [
  { id: 'day', label: 'Day', key: 'd' },
  { id: 'week', label: 'Week', key: 'w' },
  { id: 'month', label: 'Month', key: 'm' },
  { id: 'agenda', label: 'Agenda', key: 'a' },
] as const
export type CalendarView = (typeof calendarViews)[number]['id']

export const calendarLayers: readonly { readonly id: CalendarLayer; readonly label: string }[] = [
  { id: 'events', label: 'Events' },
  { id: 'tasks', label: 'Tasks' },
  { id: 'goals', label: 'Goals' },
  { id: 'habits', label: 'Habits' },
  { id: 'focus', label: 'Focus sessions' },
  { id: 'holidays', label: 'Holidays' },
]

const agendaDays = 14

/** Local midnights, in order. */
export function daysOfView(view: CalendarView, anchor: Date): Date[] {
  switch (view) {
    case 'day':
      return [startOfDay(anchor)]
    case 'week':
      return weekDays(anchor).map((day) => startOfDay(day))
    case 'agenda':
      return Array.from({ length: agendaDays }, (_, index) => addDays(startOfDay(anchor), index))
    case 'month':
      return eachDayOfInterval({
        start: startOfCalendarWeek(startOfMonth(anchor)),
        end: addDays(startOfCalendarWeek(endOfMonth(anchor)), 6),
      })
  }
}

export function stepAnchor(view: CalendarView, anchor: Date, steps: number): Date {
  switch (view) {
    case 'day':
      return addDays(anchor, steps)
    case 'week':
      return addWeeks(anchor, steps)
    case 'month':
      return addMonths(anchor, steps)
    case 'agenda':
      return addDays(anchor, steps * agendaDays)
  }
}

export function rangeTitle(view: CalendarView, anchor: Date, days: readonly Date[]): string {
  const first = days[0] ?? anchor
  const last = days.at(-1) ?? anchor
  switch (view) {
    case 'day':
      return format(anchor, 'EEEE, MMMM d')
    case 'week':
      return format(first, 'yyyyMM') === format(last, 'yyyyMM')
        ? `${format(first, 'MMMM d')} – ${format(last, 'd, yyyy')}`
        : `${format(first, 'MMM d')} – ${format(last, 'MMM d, yyyy')}`
    case 'month':
      return format(anchor, 'MMMM yyyy')
    case 'agenda':
      return `${format(first, 'MMM d')} – ${format(last, 'MMM d')}`
  }
}

/** Where "New" starts: the next half hour, but not before nine. */
export const newItemStart = (anchor: Date, now: Date): Date =>
  atMinutes(startOfDay(anchor), Math.max(9 * 60, Math.ceil(minutesOfDay(now) / 30) * 30))
