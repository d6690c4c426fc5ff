import { calendarClockOptions, dayMinutes } from '../dates.ts'
import { anyDay, describesNext, isAskedAbout, phrase, standsAlone, type Around } from './words.ts'
import type { WorkingText } from './workingText.ts'

export type Half = 'am' | 'pm'
export type TimeFound = {
  /** Minutes after midnight. */
  readonly start: number
  /** Minutes; null without an end. */
  readonly length: number | null
  /** "8:30" may be in the morning or in the evening; "08:30", "20:30" and "8:30pm" may not. */
  readonly open: boolean
}

const halfDay = dayMinutes / 2

const half = String.raw`(?: ?([ap]m|[ap]\.m\.?))`
const clock = String.raw`(\d{1,2})(?::(\d{2}))?`
const partOfDay = String.raw`(?: (in the morning|in the afternoon|in the evening|at night))?`

const patterns = {
  range: phrase(
    String.raw`(?:(?:from|between|at) )?${clock}${half}?( ?[-–] ?| to | till | until |(?<=\bbetween \S{1,9}(?: [ap]m)?) and )${clock}${half}?`,
  ),
  time: phrase(String.raw`(?:@ ?)?${clock}${half}`),
  timeWithMinutes: phrase(String.raw`(?:@ ?)?(\d{1,2}):(\d{2})${partOfDay}`),
  noon: phrase('noon'),
  midnight: phrase('midnight'),
  bareHour: phrase(String.raw`(?:at |@ ?)(\d{1,2})(?: o['’]?clock)?${partOfDay}`),
}
const leads = 'at|by|before|until|till|after|around|about|from|this|next'

/** "Move it to 3pm", "10km in 50:30", "at 3 or 4pm" and "Monday's 3pm call" say nothing of when this is done. */
const notBefore = new RegExp(
  String.raw`(?:^|[ (])(?:in|of|than|to|under|\d\S*(?: [ap]m)? (?:and|or)|\d[\d:]* ?[ap]m,|(?:${anyDay})['’]s) $`,
  'iu',
)
const notAfter = /^(?: (?:and|or|to) \d|, \d[\d:]* ?[ap]m)/i
const isOther = ({ before, after }: Around) => notBefore.test(before) || notAfter.test(after)

/** Minutes after midnight, or null for an hour or minute that no clock shows. */
function clockToMinutes(hourText = '', minuteText = '0', halfText = ''): number | null {
  const hour = Number(hourText)
  const minute = Number(minuteText)
  if (hour > 23 || minute > 59) return null
  if (!halfText || hour > 12) return hour * 60 + minute
  return (hour % 12) * 60 + minute + (/^p/i.test(halfText) ? halfDay : 0)
}

const isOpen = (hourText = ''): boolean => /^(?:[1-9]|1[0-2])$/.test(hourText)

function rangeOf([
  ,
  hour,
  minute,
  half1,
  dash,
  endHour,
  endMinute,
  half2,
]: RegExpExecArray): TimeFound | null {
  const end = clockToMinutes(endHour, endMinute, half2)
  let start = clockToMinutes(hour, minute, half1 ?? half2)
  if (start === null || end === null) return null
  // "3-4" and "14:00 to 3 people" are numbers.
  if (!half2 && !endMinute && (dash?.trim().length !== 1 || (!half1 && !minute))) return null
  // "11-1pm" starts in the morning.
  if (half2 && !half1 && end <= start) start = (start + halfDay) % dayMinutes
  const open = !half1 && !half2 && isOpen(hour) && isOpen(endHour)
  // "9am-5" ends in the afternoon, and "22:00-6:30" the next morning.
  const turn = open || (half1 && !half2 && isOpen(endHour)) ? halfDay : dayMinutes
  return { start, length: (end - start + dayMinutes) % turn, open }
}

const fixed = (start: number | null): TimeFound | null =>
  start === null ? null : { start, length: null, open: false }

function withPart(hour = '', minute = '0', part?: string): TimeFound | null {
  const start = clockToMinutes(hour, minute)
  if (start === null) return null
  if (!isOpen(hour)) return fixed(start)
  return part
    ? fixed(inHalf(start, /morning/i.test(part) ? 'am' : 'pm'))
    : { start, length: null, open: true }
}

export function takeTime(text: WorkingText): TimeFound | null {
  const take = (
    expression: RegExp,
    read: (match: RegExpExecArray) => TimeFound | null,
    onlyAlone = false,
  ): TimeFound | null =>
    text.take(expression, {
      read: (match, around) =>
        isOther(around) || (onlyAlone && around.before !== '' && !standsAlone(around.after))
          ? null
          : read(match),
      leads,
      stays: (around) => describesNext(around) || isAskedAbout(around),
    })
  return (
    take(patterns.range, rangeOf) ??
    take(patterns.time, ([, hour, minute, halfText]) => fixed(clockToMinutes(hour, minute, halfText))) ??
    take(patterns.timeWithMinutes, ([, hour, minute, part]) => withPart(hour, minute, part)) ??
    take(patterns.noon, () => fixed(halfDay), true) ??
    take(patterns.midnight, () => fixed(0), true) ??
    // "Look at 3 flats" and "lunch at 12 Main St" count and name.
    take(patterns.bareHour, ([, hour, part]) => withPart(hour, '0', part), true)
  )
}

const inHalf = (minutes: number, wanted: Half): number =>
  (minutes % halfDay) + (wanted === 'pm' ? halfDay : 0)

// "Buy breakfast" is done at any time.
const itself = String.raw`(?<!\b(?:book|buy|for|get|order|plan) )\b`
const morningWords = new RegExp(String.raw`${itself}(?:morning|breakfast|alarm|wake|get up)\b`, 'i')
const eveningWords = new RegExp(String.raw`${itself}(?:evening|night|dinner|supper)\b`, 'i')

/** What the words of a title say of its time: "Dinner at 8", "Meditate every morning at 6". */
export function halfOfWords(title: string): Half | null {
  const morning = morningWords.test(title)
  return morning === eveningWords.test(title) ? null : morning ? 'am' : 'pm'
}

/**
 * The start that is meant. Of the open hours 1 to 7 are in the afternoon, with minutes as without. On the 24-hour clock
 * "7:30" is what that clock shows in the morning.
 */
export function startOf({ start, length, open }: TimeFound, wanted: Half | null): number {
  if (!open) return start
  // Twelve in the morning is noon.
  if (wanted) return wanted === 'am' && start >= halfDay ? start : inHalf(start, wanted)
  if (!calendarClockOptions.hour12 && (start % 60 !== 0 || length !== null)) return start
  return start >= 60 && start < 8 * 60 ? start + halfDay : start
}
