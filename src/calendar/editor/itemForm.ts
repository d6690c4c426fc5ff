import { addDays, addMinutes, differenceInCalendarDays, differenceInMinutes, format } from 'date-fns'
import { atMinutes, dayKey, dayMinutes, dayOfKey, hhmmToMinutes, parseDateValue } from '@/dates/dates.ts'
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
  /** The user has drawn it, and not only pressed where it starts. */
  readonly isEndChosen?: boolean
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

/** The fields as they stand in the dialog. */
export type ItemForm = Pick<
  ItemValues,
  'kind' | 'title' | 'allDay' | 'place' | 'color' | 'repeat' | 'notes'
> & {
  /** Day key of the start. */
  readonly date: string
  /** "HH:mm" */
  readonly startTime: string
  readonly endTime: string
  /** How many midnights lie between the two times. */
  readonly midnights: number
  /** How many days follow the first one while it lasts all day. */
  readonly furtherDays: number
  /** Until then the end moves along with the start. */
  readonly isEndChosen: boolean
  /** Of an event that repeats, also while it is about to stop: the day keys of its first and its clicked day. */
  readonly series: { readonly first: string; readonly clicked: string } | null
}

const lastMinute = dayMinutes - 1
/** What ends longer than this after its start, on the next day, is a slip. */
const longestNight = 12 * 60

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
  // The midnight that ends a whole day is no further day.
  const lastDay = fields.allDay ? addMinutes(end, -1) : end
  const days = Math.max(0, differenceInCalendarDays(lastDay, start))
  const times = fields.allDay
    ? // Nobody has chosen any yet.
      { startTime: '09:00', endTime: '10:00', midnights: 0, furtherDays: days }
    : { startTime: format(start, 'HH:mm'), endTime: format(end, 'HH:mm'), midnights: days, furtherDays: 0 }
  return {
    ...fields,
    ...times,
    date: dayKey(start),
    isEndChosen: !initial.event && initial.isEndChosen === true,
    series: seriesOf(initial),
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

/** Minutes after the midnight before the start. */
const endOf = ({ endTime, midnights }: ItemForm): number => hhmmToMinutes(endTime) + midnights * dayMinutes

function endingAt(form: ItemForm, end: number): ItemForm {
  const two = (value: number) => String(value).padStart(2, '0')
  const minute = end % dayMinutes
  const endTime = `${two(Math.floor(minute / 60))}:${two(minute % 60)}`
  return { ...form, endTime, midnights: Math.floor(end / dayMinutes) }
}

const isLikely = (start: number, end: number): boolean =>
  end > start && (end <= dayMinutes || end - start <= longestNight)

/** An end that was chosen stays while it can; otherwise the length does. */
export function withStartTime(form: ItemForm, startTime: string): ItemForm {
  if (!startTime) return form
  const start = hhmmToMinutes(startTime)
  const end = endOf(form)
  if (form.isEndChosen && isLikely(start, end)) return { ...form, startTime }
  const length = end - hhmmToMinutes(form.startTime)
  return endingAt({ ...form, startTime }, start + (length > 0 ? length : 30))
}

/** An end before the start lies on the next day, unless it is a slip, which changes nothing. */
export function withEndTime(form: ItemForm, endTime: string): ItemForm {
  if (!endTime) return form
  const start = hhmmToMinutes(form.startTime)
  const sameDay = hhmmToMinutes(endTime)
  const end = sameDay > start ? sameDay : sameDay + dayMinutes
  // A night that is longer already may be corrected, too.
  const isLongNight = endOf(form) > Math.max(dayMinutes, start + longestNight)
  return isLikely(start, end) || isLongNight ? { ...endingAt(form, end), isEndChosen: true } : form
}

/** Null without a date. */
export function rangeOf(form: ItemForm): { readonly start: Date; readonly end: Date } | null {
  const day = dayOfKey(form.date)
  if (!day) return null
  const allDay = isAllDay(form)
  const start = atMinutes(day, allDay ? 0 : hhmmToMinutes(form.startTime))
  const lastDay = addDays(day, allDay ? form.furtherDays : form.midnights)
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
