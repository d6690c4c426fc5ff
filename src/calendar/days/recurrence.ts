import { addMonths, differenceInCalendarMonths } from 'date-fns'
import { dayMs, minuteMs } from '@/dates/milliseconds.ts'
import { dayKey, parseDateValue } from '@/dates/dates.ts'
import { onceForEach } from '@/store/onceForEach.ts'
import { exdateList, type CalendarEvent } from '../calendarService.ts'
import { repeatOptions, slotMinutes, type Repeat } from '@/dates/planOptions.ts'

/** One showing of an event; a single event has exactly one. */
export type CalendarOccurrence = CalendarEvent & {
  readonly start: Date
  readonly end: Date
  readonly allDay: boolean
  /** The event id, "@" and the day key of this occurrence. */
  readonly occKey: string
  readonly recurring: boolean
}

const defaultEventMinutes = 60
/** Bounds the walk along one series, the steps before the window and skipped weekend days included. */
const maxSteps = 800

const repeats: ReadonlySet<string> = new Set(
  repeatOptions.map((option) => option.id).filter((id) => id !== ''),
)
const isRepeat = (value: string | null): value is Repeat => value !== null && repeats.has(value)

const timingOf = onceForEach((event: CalendarEvent) => {
  const first = parseDateValue(event.start_at)
  const end = parseDateValue(event.end_at)
  if (!first) return null
  const minutes = end
    ? Math.max(slotMinutes, Math.trunc((end.getTime() - first.getTime()) / minuteMs))
    : defaultEventMinutes
  return { first, minutes }
})

const calendarDaysBetween = (from: Date, to: Date): number =>
  Math.round(
    (Date.UTC(to.getFullYear(), to.getMonth(), to.getDate()) -
      Date.UTC(from.getFullYear(), from.getMonth(), from.getDate())) /
      dayMs,
  )

/** The clock time of `first` on another day. A time that a clock change skips moves on that one day only. */
const sameTimeOn = (first: Date, year: number, month: number, day: number): Date =>
  new Date(
    year,
    month,
    day,
    first.getHours(),
    first.getMinutes(),
    first.getSeconds(),
    first.getMilliseconds(),
  )

function* startsByDays(first: Date, repeat: Repeat, from: Date, minutes: number): Generator<Date> {
  const stride = repeat === 'weekly' ? 7 : 1
  // Far enough back that an occurrence which lasts into the window is met.
  const lead = Math.max(1, Math.ceil(minutes / (1440 * stride)))
  const ahead = Math.max(0, Math.floor(calendarDaysBetween(first, from) / stride) - lead)
  for (let step = 0; step < maxSteps; step++) {
    const days = (ahead + step) * stride
    const start =
      days === 0 ? first : sameTimeOn(first, first.getFullYear(), first.getMonth(), first.getDate() + days)
    const weekend = start.getDay() % 6 === 0
    if (!(repeat === 'weekdays' && weekend)) yield start
  }
}

/** Each is reckoned from the first, so that the 31st comes back after a month that ends before it. */
function* startsByMonths(first: Date, repeat: Repeat, from: Date, minutes: number): Generator<Date> {
  const stride = repeat === 'yearly' ? 12 : 1
  const earliest = new Date(from.getTime() - minutes * minuteMs - dayMs)
  const ahead = Math.max(0, Math.ceil(differenceInCalendarMonths(earliest, first) / stride))
  for (let step = ahead; step < maxSteps; step++) yield addMonths(first, step * stride)
}

/** The occurrences that overlap the time from `from` up to, but not at, `to`, earliest start first. */
export function expandOccurrences(
  events: readonly CalendarEvent[],
  from: Date,
  to: Date,
): CalendarOccurrence[] {
  const found: CalendarOccurrence[] = []
  const fromMs = from.getTime()
  const toMs = to.getTime()

  for (const event of events) {
    const timing = timingOf(event)
    if (!timing || timing.first.getTime() >= toMs) continue
    const { first, minutes } = timing
    const lengthMs = minutes * minuteMs
    const repeat = isRepeat(event.repeat) ? event.repeat : null
    if (!repeat && first.getTime() + lengthMs <= fromMs) continue

    // Skipped days and a last day say nothing of a single event.
    const skipped = repeat ? exdateList(event.exdates) : []
    const lastDay = repeat && event.repeat_until
    const byMonths = repeat === 'monthly' || repeat === 'yearly'
    const starts = !repeat
      ? [first]
      : byMonths
        ? startsByMonths(first, repeat, from, minutes)
        : startsByDays(first, repeat, from, minutes)

    for (const start of starts) {
      const startMs = start.getTime()
      if (startMs >= toMs) break
      if (!(startMs + lengthMs > fromMs)) continue
      const day = dayKey(start)
      if (lastDay && day > lastDay) break
      // A series of the 31st used to stay on the 28th after February. What was skipped there stays skipped.
      const formerDay = byMonths && day.slice(8) > '28' ? `${day.slice(0, 8)}28` : day
      if (skipped.some((key) => key >= formerDay && key <= day)) continue
      // The row comes last: adding properties to a spread copy of it takes V8 about thirty times as long.
      found.push({
        start,
        end: new Date(startMs + lengthMs),
        allDay: Boolean(event.all_day),
        occKey: `${event.id}@${day}`,
        recurring: Boolean(event.repeat),
        ...event,
      })
    }
  }
  return found.sort((a, b) => a.start.getTime() - b.start.getTime())
}
