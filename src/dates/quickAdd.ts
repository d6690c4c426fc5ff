import { addDays, differenceInCalendarDays, format, startOfDay } from 'date-fns'
import { atMinutes, formatTimeRange, minutesOfDay } from './dates.ts'
import { repeatOptions, slotMinutes, type Repeat } from './planOptions.ts'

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

// Longer words stand first, so that "tuesday" is not read as "tue" and a rest.
const weekdayWords: Readonly<Record<string, number>> = {
  sunday: 0,
  sun: 0,
  monday: 1,
  mon: 1,
  tuesday: 2,
  tues: 2,
  tue: 2,
  wednesday: 3,
  wed: 3,
  thursday: 4,
  thurs: 4,
  thur: 4,
  thu: 4,
  friday: 5,
  fri: 5,
  saturday: 6,
  sat: 6,
}
const monthWords: Readonly<Record<string, number>> = {
  january: 0,
  february: 1,
  march: 2,
  april: 3,
  may: 4,
  june: 5,
  july: 6,
  august: 7,
  september: 8,
  october: 9,
  november: 10,
  december: 11,
  sept: 8,
  jan: 0,
  feb: 1,
  mar: 2,
  apr: 3,
  jun: 5,
  jul: 6,
  aug: 7,
  sep: 8,
  oct: 9,
  nov: 10,
  dec: 11,
}
const repeatWords: Readonly<Record<string, Repeat>> = {
  day: 'daily',
  weekday: 'weekdays',
  week: 'weekly',
  month: 'monthly',
  year: 'yearly',
}

const weekday = Object.keys(weekdayWords).join('|')
const month = Object.keys(monthWords).join('|')
const clock = String.raw`(\d{1,2})(?::(\d{2}))?`
const hour24 = String.raw`([01]?\d|2[0-3])`
const clock24 = String.raw`${hour24}:([0-5]\d)`
const ordinal = String.raw`(\d{1,2})(?:st|nd|rd|th)?`
const year = String.raw`(?:(?:, ?| )(\d{4})\b)?`
const pattern = (source: string) => new RegExp(String.raw`\b${source}`, 'gi')

// The working text holds single blanks only, so the patterns name a plain blank.
const patterns = {
  repetition: pattern(String.raw`every (day|weekday|week|month|year|${weekday})\b`),
  length: pattern(String.raw`for (\d+(?:\.\d+)?) ?(h|hr|hrs|hour|hours|m|min|mins|minute|minutes)\b`),
  range: pattern(String.raw`(?:from )?${clock} ?(am|pm)? ?(?:-|–|to) ?${clock} ?(am|pm)\b`),
  // In "10-11:30" the second half tells that the first one is an hour too.
  range24: pattern(String.raw`(?<!:)${hour24}(?::([0-5]\d))? ?[-–] ?${clock24}\b`),
  time: pattern(String.raw`(?:at )?${clock} ?(am|pm)\b`),
  time24: pattern(String.raw`(?:at )?${clock24}\b`),
  noon: pattern(String.raw`(?:at )?noon\b`),
  midnight: pattern(String.raw`(?:at )?midnight\b`),
  bareHour: pattern(String.raw`at (\d{1,2})\b(?![:.]\d)`),
  afterTomorrow: pattern(String.raw`day after tomorrow\b`),
  tomorrow: pattern(String.raw`(?:tomorrow|tmrw|tmr)\b`),
  tonight: pattern(String.raw`tonight\b`),
  today: pattern(String.raw`today\b`),
  inDays: pattern(String.raw`in (\d+) (day|week)s?\b`),
  weekday: pattern(String.raw`(?:(next|this) ?)?(${weekday})\b`),
  monthDay: pattern(String.raw`(${month}) ${ordinal}\b${year}`),
  dayMonth: pattern(String.raw`${ordinal} (${month})\b${year}`),
}

const leadingConnector = /^ ?(?:on|at|from|by|for) /i
const trailingConnector = / (?:on|at|from|by|for|this|next) ?$/i

const dayMinutes = 1440
const longestMinutes = 366 * dayMinutes
/** Stored times compare as text, which holds for years of four digits. */
const lastYear = 9999

/** Minutes after midnight, or null for an hour or minute that no clock shows. */
function clockToMinutes(hourText = '', minuteText = '0', half = ''): number | null {
  let hour = Number(hourText)
  const minute = Number(minuteText)
  if (hour > 23 || minute > 59) return null
  if (half.toLowerCase() === 'pm' && hour < 12) hour += 12
  if (half.toLowerCase() === 'am' && hour === 12) hour = 0
  return hour * 60 + minute
}

type TimeFound = { readonly start: number; readonly end: number | null }

function rangeOf([, hour, minute, half, endHour, endMinute, endHalf]: RegExpExecArray): TimeFound | null {
  const end = clockToMinutes(endHour, endMinute, endHalf)
  let start = clockToMinutes(hour, minute, half ?? endHalf)
  if (start === null || end === null) return null
  // "11-1pm" starts in the morning.
  if (!half && end <= start) start = (start + dayMinutes / 2) % dayMinutes
  return { start, end }
}

const timeAt = (minutes: number | null): TimeFound | null =>
  minutes === null ? null : { start: minutes, end: null }

function bareHour(text = ''): number | null {
  const hour = Number(text)
  return clockToMinutes(text, '0', hour >= 1 && hour <= 7 ? 'pm' : '')
}

/** One line of English text with its recognised parts taken out, one after the other. */
class WorkingText {
  rest: string
  private readonly whole: string

  constructor(text: string) {
    this.whole = text.trim().replace(/\s+/g, ' ')
    this.rest = ` ${this.whole} `
  }

  /** Cuts out the first match for which `read` has a value, and answers that value. */
  take<T>(expression: RegExp, read: (match: RegExpExecArray) => T | null): T | null {
    for (const match of this.rest.matchAll(expression)) {
      const value = read(match)
      if (value === null) continue
      this.rest = `${this.rest.slice(0, match.index)} ${this.rest.slice(match.index + match[0].length)}`
      return value
    }
    return null
  }

  title(anythingFound: boolean): string {
    if (!anythingFound) return this.whole
    return this.rest.replace(/ +/g, ' ').replace(leadingConnector, '').replace(trailingConnector, '').trim()
  }
}

function takeTime(text: WorkingText): TimeFound | null {
  return (
    text.take(patterns.range, rangeOf) ??
    text.take(patterns.range24, ([, hour, minute, endHour, endMinute]) => ({
      start: clockToMinutes(hour, minute) ?? 0,
      end: clockToMinutes(endHour, endMinute),
    })) ??
    text.take(patterns.time, ([, hour, minute, half]) => timeAt(clockToMinutes(hour, minute, half))) ??
    text.take(patterns.time24, ([, hour, minute]) => timeAt(clockToMinutes(hour, minute))) ??
    text.take(patterns.noon, () => timeAt(dayMinutes / 2)) ??
    text.take(patterns.midnight, () => timeAt(0)) ??
    text.take(patterns.bareHour, ([, hour]) => timeAt(bareHour(hour)))
  )
}

function comingWeekday(today: Date, wanted: number, todayCounts: boolean): Date {
  const ahead = (wanted - today.getDay() + 7) % 7
  return addDays(today, ahead === 0 && !todayCounts ? 7 : ahead)
}

/** Null when the number leads past the last day that can be stored. */
function daysAhead(today: Date, days: number): Date | null {
  const date = addDays(today, days)
  return date.getFullYear() <= lastYear ? date : null
}

function monthDate(today: Date, monthWord: string, day: string, yearText?: string): Date {
  const monthNumber = monthWords[monthWord.toLowerCase()] ?? 0
  const dateIn = (yearNumber: number) => {
    const date = new Date(today)
    date.setFullYear(yearNumber, monthNumber, Number(day))
    return startOfDay(date)
  }
  if (yearText) return dateIn(Number(yearText))
  const thisYear = dateIn(today.getFullYear())
  return thisYear < today ? dateIn(today.getFullYear() + 1) : thisYear
}

function takeDay(text: WorkingText, today: Date): Date | null {
  return (
    text.take(patterns.today, () => today) ??
    text.take(patterns.inDays, ([, count, unit]) =>
      daysAhead(today, Number(count) * (unit?.toLowerCase() === 'week' ? 7 : 1)),
    ) ??
    text.take(patterns.weekday, ([, which, word = '']) =>
      comingWeekday(today, weekdayWords[word.toLowerCase()] ?? 0, which?.toLowerCase() === 'this'),
    ) ??
    text.take(patterns.monthDay, ([, word = '', day = '', yearText]) =>
      monthDate(today, word, day, yearText),
    ) ??
    text.take(patterns.dayMonth, ([, day = '', word = '', yearText]) => monthDate(today, word, day, yearText))
  )
}

/** Reads a title with a day, a time, a length and a repetition out of one line. Any text has an answer. */
export function parseQuickAdd(input: string, now: Date = new Date()): QuickAddResult {
  const text = new WorkingText(input)
  const today = startOfDay(now)

  let date: Date | null = null
  const repeat = text.take(patterns.repetition, ([, word = '']): Repeat => {
    const key = word.toLowerCase()
    if (Object.hasOwn(repeatWords, key)) return repeatWords[key]!
    date = comingWeekday(today, weekdayWords[key] ?? 0, true)
    return 'weekly'
  })
  let duration = text.take(patterns.length, ([, count, unit = '']) => {
    const minutes = Math.round(Number(count) * (unit.toLowerCase().startsWith('h') ? 60 : 1))
    return minutes > 0 && minutes <= longestMinutes ? minutes : null
  })
  let time = takeTime(text)

  date ??=
    text.take(patterns.afterTomorrow, () => addDays(today, 2)) ??
    text.take(patterns.tomorrow, () => addDays(today, 1)) ??
    text.take(patterns.tonight, () => {
      time ??= { start: 20 * 60, end: null }
      return today
    }) ??
    takeDay(text, today)

  const dayNamed = date !== null
  if (!date && (time || repeat)) {
    const passed = time !== null && !repeat && time.start <= minutesOfDay(now)
    date = passed ? addDays(today, 1) : today
  }
  if (time && time.end !== null) {
    const minutes = time.end - time.start
    duration ??= Math.max(slotMinutes, minutes < 0 ? minutes + dayMinutes : minutes)
  }

  return {
    title: text.title(date !== null || duration !== null),
    date,
    start: date && time ? atMinutes(date, time.start) : null,
    duration,
    allDay: date !== null && time === null,
    repeat,
    hasDate: dayNamed || repeat !== null,
    hasTime: time !== null,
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
