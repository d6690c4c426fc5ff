import { addDays, differenceInCalendarDays, format, startOfDay } from 'date-fns'
import { atMinutes, dayMinutes, formatTimeRange, minutesOfDay } from './dates.ts'
import { laterToday } from './duePresets.ts'
import { nightEnds } from './livedDay.ts'
import { repeatOptions, slotMinutes, type Repeat } from './planOptions.ts'
import { hasUnreadDay, isSpokenOf, takeDay } from './quickAdd/days.ts'
import { halfOfWords, startOf, takeTime, type TimeFound } from './quickAdd/times.ts'
import {
  part,
  partOf,
  phrase,
  repeatWords,
  standsAlone,
  weekday,
  weekdayWords,
  type PartOfDay,
} from './quickAdd/words.ts'
import { WorkingText } from './quickAdd/workingText.ts'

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

const length = phrase(String.raw`for (\d+(?:\.\d+)?) ?(h|hr|hrs|hour|hours|m|min|mins|minute|minutes)`)
const repetition = phrase(`every (day|weekday|week|month|year|${weekday})${part}`)

const halfDay = dayMinutes / 2
const longestMinutes = 366 * dayMinutes
const eveningStart = 20 * 60

function takeLength(text: WorkingText): number | null {
  return text.take(length, {
    leads: '',
    read([, count, unit = ''], { after }) {
      // "slides for a 30 minute talk"
      if (/^(?:hr|hour|min|minute)$/i.test(unit) && !standsAlone(after)) return null
      const minutes = Math.round(Number(count) * (unit.toLowerCase().startsWith('h') ? 60 : 1))
      return minutes > 0 && minutes <= longestMinutes ? minutes : null
    },
  })
}

type RepetitionFound = {
  readonly repeat: Repeat
  /** The day can be the first one of the repetition. */
  readonly fits: (day: Date) => boolean
  readonly namesDay: boolean
  readonly part: PartOfDay | null
}

function takeRepetition(text: WorkingText, stays: boolean): RepetitionFound | null {
  return text.take(repetition, {
    leads: '',
    stays: () => stays,
    read([, word = '', partWord], around) {
      if (isSpokenOf(around) || /^ of\b/i.test(around.after)) return null
      const key = word.toLowerCase()
      const repeat = Object.hasOwn(repeatWords, key) ? repeatWords[key]! : 'weekly'
      const wanted = Object.hasOwn(weekdayWords, key) ? weekdayWords[key] : undefined
      return {
        repeat,
        fits: (day) =>
          repeat === 'weekdays' ? day.getDay() % 6 !== 0 : wanted === undefined || day.getDay() === wanted,
        namesDay: wanted !== undefined,
        part: partOf(partWord),
      }
    },
  })
}

type Daytime = { readonly part: PartOfDay | null; readonly isToday: boolean }

/** The start in minutes after the midnight of its day; past 1440 in the small hours of its night. */
function startInDay(time: TimeFound, { part, isToday }: Daytime, title: string, now: Date): number {
  const passed = isToday ? minutesOfDay(now) : -1
  if (part === 'evening') {
    const start = time.open ? time.start % halfDay : time.start
    const isThisNight = isToday && passed < nightEnds && start > passed
    if (start < nightEnds) return isThisNight ? start : start + dayMinutes
  }
  const half = part ? (part === 'morning' ? 'am' : 'pm') : halfOfWords(title)
  const start = startOf(time, half)
  if (start > passed) return start
  // "today at 9" in the afternoon is in the evening, and the midnight of today is the one to come.
  if (start === 0) return dayMinutes
  return time.open && !half && start < halfDay && start + halfDay > passed ? start + halfDay : start
}

/**
 * Reads a title with a day, a time, a length and a repetition out of one line. Any text has an answer. A title of a task
 * can't be corrected afterwards, so whatever may mean something else stays in it.
 */
export function parseQuickAdd(
  input: string,
  now: Date = new Date(),
  /** Without them the words of a repetition stay in the title. */
  { repeats = true }: { readonly repeats?: boolean } = {},
): QuickAddResult {
  const text = new WorkingText(input)
  const today = startOfDay(now)

  const repetition = takeRepetition(text, !repeats)
  const length = takeLength(text)
  const textWithTime = text.rest
  let time = takeTime(text)
  const day = repetition?.namesDay ? null : takeDay(text, today)
  if (!day && !repetition && time && hasUnreadDay(text)) {
    text.rest = textWithTime
    time = null
  }

  const daytime: Daytime = {
    part: day?.part ?? repetition?.part ?? null,
    isToday: day?.isToday ?? false,
  }
  let minutes = time && startInDay(time, daytime, text.rest, now)
  if (!time && daytime.part === 'evening') {
    const passed = daytime.isToday && minutesOfDay(now) >= eveningStart
    minutes = passed ? minutesOfDay(laterToday(now)) : eveningStart
  }

  let date = day?.date ?? null
  if (!date && (minutes !== null || (repetition && (repeats || repetition.namesDay)))) {
    const passed = minutes !== null && minutes <= minutesOfDay(now) && !(repeats && repetition)
    date = passed ? addDays(today, 1) : today
    while (repetition && !repetition.fits(date)) date = addDays(date, 1)
  }
  const start = date && minutes !== null ? atMinutes(date, minutes) : null

  return {
    title: text.rest,
    date: start ? startOfDay(start) : date,
    start,
    duration: length ?? (time?.length == null ? null : Math.max(slotMinutes, time.length)),
    allDay: date !== null && start === null,
    repeat: repeats && repetition ? repetition.repeat : null,
    hasDate: day !== null || (repetition !== null && (repeats || repetition.namesDay)),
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
