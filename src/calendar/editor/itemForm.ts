import { addDays, addMinutes, differenceInCalendarDays, differenceInMinutes, format } from 'date-fns'
import { atMinutes, dayKey, dayOfKey, hhmmToMinutes, parseDateValue } from '@/dates/dates.ts'
import type { CalendarOccurrence } from '../days/recurrence.ts'

export type EditorKind = 'event' | 'task' | 'rest'

/** What the editor hands over to be written. */
export type ItemValues = {
  readonly kind: EditorKind
  readonly title: string
  readonly start: Date
  readonly end: Date
  readonly allDay: boolean
  /** Whole minutes from start to end. */
  readonly minutes: number
  readonly place: string
  readonly color: string
  /** Empty for none. */
  readonly repeat: string
  readonly notes: string
}

export type NewItemInitial = {
  readonly start: Date
  readonly end?: Date | undefined
  readonly kind: EditorKind
  readonly title?: string
  readonly allDay?: boolean
  readonly repeat?: string
  readonly event?: undefined
}
export type EditEventInitial = {
  readonly event: CalendarOccurrence
  /** The start of the occurrence that was clicked. */
  readonly occurrence: Date
}
export type EditorInitial = NewItemInitial | EditEventInitial

type Times = {
  readonly allDay: boolean
  /** "HH:mm" */
  readonly startTime: string
  readonly endTime: string
}

/** The fields as they stand in the dialog. */
export type ItemForm = Times &
  Pick<ItemValues, 'kind' | 'title' | 'place' | 'color' | 'repeat' | 'notes'> & {
    /** Day key of the start. */
    readonly date: string
    /** Of an event that repeats, also while it is about to stop: the day keys of its first and its clicked day. */
    readonly series: { readonly first: string; readonly clicked: string } | null
    /** The times with which the dialog opened, and how many midnights lie between them. */
    readonly opened: Times & { readonly midnights: number }
  }

const lastMinute = 23 * 60 + 59

type Source = Omit<ItemValues, 'minutes'>

function sourceOf(initial: EditorInitial): Source {
  const { event } = initial
  if (!event) {
    const { kind, start, end = addMinutes(start, 60), title = '', allDay = false, repeat = '' } = initial
    return { kind, title, start, end, allDay, repeat, place: '', color: 'violet', notes: '' }
  }
  // The stored row, not the clicked day: a series is edited at its first occurrence.
  const start = parseDateValue(event.start_at) ?? event.start
  return {
    kind: 'event',
    title: event.title,
    start,
    end: parseDateValue(event.end_at) ?? addMinutes(start, 60),
    allDay: Boolean(event.all_day),
    place: event.place ?? '',
    color: event.color || 'violet',
    repeat: event.repeat ?? '',
    notes: event.notes ?? '',
  }
}

function seriesOf(initial: EditorInitial): ItemForm['series'] {
  const first = initial.event?.repeat ? parseDateValue(initial.event.start_at) : null
  return initial.event && first ? { first: dayKey(first), clicked: dayKey(initial.occurrence) } : null
}

export function openedForm(initial: EditorInitial): ItemForm {
  const { start, end, ...fields } = sourceOf(initial)
  const times = { allDay: fields.allDay, startTime: format(start, 'HH:mm'), endTime: format(end, 'HH:mm') }
  // The midnight that ends a whole day is no further day.
  const lastDay = fields.allDay ? addMinutes(end, -1) : end
  const midnights = Math.max(0, differenceInCalendarDays(lastDay, start))
  return {
    ...fields,
    ...times,
    date: dayKey(start),
    series: seriesOf(initial),
    opened: { ...times, midnights },
  }
}

/** A series keeps its first day. What no longer repeats stays where it was clicked. */
export const withRepeat = (form: ItemForm, repeat: string): ItemForm => ({
  ...form,
  repeat,
  date: form.series ? form.series[repeat ? 'first' : 'clicked'] : form.date,
})

/** A task always has its hours; what was chosen under another kind comes back with that kind. */
export const isAllDay = ({ kind, allDay }: Pick<ItemForm, 'kind' | 'allDay'>): boolean =>
  kind !== 'task' && allDay

/** Opened over midnight, an end before the start goes on meaning the next day. */
const mayPassMidnight = ({ opened }: ItemForm): boolean => opened.midnights > 0 && !opened.allDay

function lengthOf({ startTime, endTime }: Times): number {
  const minutes = hhmmToMinutes(endTime) - hhmmToMinutes(startTime)
  return Math.max(15, minutes > 0 ? minutes : 30)
}

const clockText = (minutes: number): string => {
  const two = (value: number) => String(value).padStart(2, '0')
  return `${two(Math.floor(minutes / 60))}:${two(minutes % 60)}`
}

/** The end moves along when the new start would overtake it. */
export function withStartTime(form: ItemForm, startTime: string): ItemForm {
  if (!startTime) return form
  if (startTime < form.endTime || mayPassMidnight(form)) return { ...form, startTime }
  const end = hhmmToMinutes(startTime) + lengthOf(form)
  return { ...form, startTime, endTime: clockText(Math.min(end, lastMinute)) }
}

export function withEndTime(form: ItemForm, endTime: string): ItemForm {
  if (!endTime) return form
  if (endTime > form.startTime || mayPassMidnight(form)) return { ...form, endTime }
  const end = hhmmToMinutes(form.startTime) + lengthOf(form)
  return { ...form, endTime: clockText(Math.min(end, lastMinute)) }
}

function midnightsBetween(form: ItemForm): number {
  const { startTime, endTime, opened } = form
  const allDay = isAllDay(form)
  const untouched =
    allDay === opened.allDay && (allDay || (startTime === opened.startTime && endTime === opened.endTime))
  if (untouched) return opened.midnights
  return !allDay && mayPassMidnight(form) && endTime <= startTime ? 1 : 0
}

/** Null without a date. */
export function rangeOf(form: ItemForm): { readonly start: Date; readonly end: Date } | null {
  const day = dayOfKey(form.date)
  if (!day) return null
  const allDay = isAllDay(form)
  const start = atMinutes(day, allDay ? 0 : hhmmToMinutes(form.startTime))
  const lastDay = addDays(day, midnightsBetween(form))
  const end = atMinutes(lastDay, allDay ? lastMinute : hhmmToMinutes(form.endTime))
  return { start, end: end > start ? end : addMinutes(start, 30) }
}

/** Null while the fields cannot be saved. */
export function valuesOf(form: ItemForm): ItemValues | null {
  const { kind, color, repeat } = form
  const range = rangeOf(form)
  const title = form.title.trim() || (kind === 'rest' ? 'Rest' : '')
  if (!range || !title) return null
  return {
    kind,
    title,
    ...range,
    allDay: isAllDay(form),
    minutes: differenceInMinutes(range.end, range.start),
    place: form.place.trim(),
    color,
    repeat,
    notes: form.notes.trim(),
  }
}
