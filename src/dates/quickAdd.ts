import { addDays, differenceInCalendarDays, format, isWeekend, startOfDay } from 'date-fns'
import { atMinutes, calendarClockOptions, dayMinutes, formatTimeRange } from './dates.ts'
import { repeatOptions, slotMinutes, type Repeat } from './planOptions.ts'
import { comingWeekday, phrases, QuickLine, type Words } from './quickAddPhrases.ts'

export type QuickAddResult = {
  readonly title: string
  /** Local midnight of the day. */
  readonly date: Date | null
  readonly start: Date | null
  /** Minutes. */
  readonly duration: number | null
  /** A day without a time. */
  readonly allDay: boolean
  readonly repeat: Repeat | null
  /** The text named a day or a repetition. */
  readonly hasDate: boolean
  readonly hasTime: boolean
}

const repetitions: Readonly<Record<string, Repeat>> = {
  day: 'daily',
  weekday: 'weekdays',
  week: 'weekly',
  month: 'monthly',
  year: 'yearly',
}
/** The hour that a part of the day means by itself. */
const partHours: Readonly<Record<string, number>> = { morning: 9, afternoon: 14, evening: 20, night: 20 }
/** Up to this one, an hour without am or pm is in the afternoon. */
const lastOpenHour: Readonly<Record<string, number>> = { morning: 0, dinner: 10 }

const isLate = (when: string) => when === 'evening' || when === 'night'

/** Minutes after the midnight of its day. An evening goes on past the next one, which may be its 12am or 12pm. */
function minutesOf(hour: string, minute: string | undefined, half: string | undefined, when: string): number {
  const isShown = minute && !calendarClockOptions.hour12 && !when
  let hours = Number(hour)
  if (half) {
    hours %= 12
    if (!/p/i.test(half)) hours += isLate(when) ? 24 : 0
    else hours += isLate(when) && hours === 0 ? 24 : 12
  } else if (isLate(when)) hours = ((hours + 8) % 12) + 16
  else if (/^[1-9]/.test(hour) && !isShown && hours <= (lastOpenHour[when] ?? 7)) hours += 12
  return hours * 60 + Number(minute ?? 0)
}

function readTime(
  { name, hour = '12', minute, half = name && (/noon/i.test(name) ? 'p' : 'a'), ...end }: Words,
  when: string,
) {
  const isOn24 = Number(hour) > 12
  const startHalf = half ?? (isOn24 ? 'p' : undefined)
  const startIn = (part: string) => minutesOf(hour, minute, startHalf, part)
  const endHour = end.end_hour
  if (!endHour) return { start: startIn(when), length: null }
  const isEndOn24 = isOn24 || Number(endHour) > 12
  const endHalf = end.end_half ?? (isEndOn24 ? (Number(endHour) < 12 ? 'a' : 'p') : undefined)
  const endIn = (part: string) => minutesOf(endHour, end.end_minute, endHalf, part)
  const halfDay = dayMinutes / 2
  const isOn12 = calendarClockOptions.hour12 && /^[1-7]$/.test(hour) && Number(endHour) <= 12
  // "11-1pm", "7:30-8:30": the end is sure, and it begins at the last such time before.
  if (!half && !isLate(when) && (end.end_half || (isOn12 && !when))) {
    const last = dayMinutes + endIn('')
    const length = (last - startIn('morning')) % halfDay || halfDay
    return { start: (last - length) % dayMinutes, length: Math.max(slotMinutes, length) }
  }
  // "8pm-2am", "9:00-5:30": the start is sure, and it ends at the next such time.
  let start = startIn(when || 'morning')
  let last = endIn(when || 'morning')
  // "sunday evening 3-6pm", "dinner 9:00-17:00": the part of the day doesn't put it behind a sure end.
  while (!startHalf && endHalf && start >= last) start -= halfDay
  while (last <= start) last += endHalf ? dayMinutes : halfDay
  return { start, length: Math.max(slotMinutes, last - start) }
}

const minutesLong = ({ count, unit = '' }: Words): number =>
  Math.round(Number(count) * (/^h/i.test(unit) ? 60 : 1))

/** Reads a title with a day, a time, a length and a repetition out of one line. Any text has an answer. */
export function parseQuickAdd(
  input: string,
  now: Date = new Date(),
  /** Without them the words of a repetition stay in the title. */
  { repeats = true }: { readonly repeats?: boolean } = {},
): QuickAddResult {
  const line = new QuickLine(input)
  const today = startOfDay(now)

  const repetition = line.take(phrases.repetition, !repeats)
  const unit = repetition?.unit?.toLowerCase() ?? 'day'
  const weekday = unit in repetitions ? null : comingWeekday({ name: unit, which: 'this' }, today)
  const length = line.take(phrases.length)
  const clock = line.takeTime()
  const day = weekday ? null : line.takeDay(today)
  // The time or weekday beside such a date is not the next one: the line is a title and nothing else.
  if ((!day || day.words.name) && line.has(phrases.unread))
    return { ...parseQuickAdd(''), title: new QuickLine(input).title }

  const part = (clock?.part ?? day?.words.part ?? repetition?.part)?.toLowerCase()
  const time = clock && readTime(clock, part ?? (/^(?:dinner|supper)\b/i.test(line.title) ? 'dinner' : ''))
  const minutes = time?.start ?? (part ? partHours[part]! * 60 : null)

  const isRepeated = repeats && repetition !== null
  const isPast = (on: Date) => !isRepeated && minutes !== null && atMinutes(on, minutes) <= now
  let date = day?.date ?? weekday ?? (time || isRepeated ? today : null)
  // Unless the day was named, it is the next one that fits.
  while (date && !day && (isPast(date) || (unit === 'weekday' && isWeekend(date))))
    date = addDays(date, weekday ? 7 : 1)
  // "tonight", typed at nine, is no time that has passed.
  const start = date && minutes !== null && (time || !isPast(date)) ? atMinutes(date, minutes) : null

  return {
    title: line.title,
    date: start ? startOfDay(start) : date,
    start,
    duration: (length && minutesLong(length)) || (time?.length ?? null),
    allDay: date !== null && start === null,
    repeat: isRepeated ? (repetitions[unit] ?? 'weekly') : null,
    hasDate: day !== null || weekday !== null || isRepeated,
    hasTime: start !== null,
  }
}

function dayText(date: Date, now: Date): string {
  const days = differenceInCalendarDays(date, now)
  if (days === 0) return 'Today'
  if (days === 1) return 'Tomorrow'
  return format(date, days >= 2 && days <= 6 ? 'EEEE' : 'EEE, MMM d')
}

/** The line that tells the user what was understood: "Friday · 3pm – 3:45pm". */
export function describeQuickAdd(result: QuickAddResult, now: Date = new Date()): string {
  const { date, start, duration, repeat } = result
  if (!date) return 'No date: goes to "To plan"'
  const time = start
    ? formatTimeRange(start, new Date(start.getTime() + (duration ?? 60) * 60_000))
    : 'all day'
  const repetition = repeatOptions.find((option) => option.id === repeat)
  return [
    dayText(date, now),
    time,
    ...(repetition ? [`repeats ${repetition.label.toLowerCase()}`] : []),
  ].join(' · ')
}
