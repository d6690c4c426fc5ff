import { addDays, startOfDay } from 'date-fns'
import {
  anyDay,
  dayNumber,
  describesNext,
  isAskedAbout,
  month,
  monthWords,
  part,
  partOf,
  phrase,
  weekday,
  weekdayWords,
  type Around,
  type PartOfDay,
} from './words.ts'
import type { WorkingText } from './workingText.ts'

export type DayFound = {
  /** Local midnight. */
  readonly date: Date
  /** "friday evening", "tonight" */
  readonly part: PartOfDay | null
  readonly isToday?: boolean
}

const ordinal = String.raw`(\d{1,2})(?:st|nd|rd|th)?`
/** Other numbers of four digits are amounts: "Pay rent march 5 1200". */
const year = String.raw`(?:,? (20\d{2}))?`
/** The weekday of a date says nothing new: "friday, 6 march". */
const itsWeekday = String.raw`(?:(?:${weekday}),? (?:the )?)?`

const patterns = {
  afterTomorrow: phrase(`(?:the )?day after tomorrow${part}`),
  tomorrow: phrase(`(?:tomorrow|tmrw|tmr)${part}`),
  tonight: phrase('tonight|this evening'),
  today: phrase(`today${part}|this (morning|afternoon)`),
  inDays: phrase(String.raw`in (\d+) (day|week)(?:s?['’]? time|s?)`),
  // In "Meet Jan 5 march" Jan is a name.
  monthDay: phrase(`${itsWeekday}(${month}) ${ordinal}(?! (?:${month}))${year}${part}`),
  dayMonth: phrase(`${itsWeekday}${ordinal} (?:of )?(${month})${year}${part}`),
  // "friday the 13th" is one certain friday.
  weekday: phrase(
    String.raw`(?:(next|this) ?)?(${weekday})${part}(?!,? (?:the )?(?:\d{1,2}(?:st|nd|rd|th)|(?:${month}) \d|\d{1,2} (?:${month})))`,
  ),
}
const deadline = '(?:(?:by|before|until|till) )?(?:the )?end of|by|before|until|till|due|starting|this|next'
const onDay = `${deadline}|(?:on|at)(?: the)?`
const onDate = `${onDay}|the`

const together = String.raw`(?: ?[-–/&] ?| (?:and|or|to|until|till|through) )`
const otherBefore = new RegExp(
  // Days that something is about, or that lie behind.
  String.raw`(?:^|[^\p{L}])(?:about|after|since|from|to|(?<!end )of|like|than|last|` +
    // One friday of several, and days with names of their own.
    String.raw`other|second|first|third|fourth|black|good|cyber|easter|palm|whit|ash) $|` +
    // One of several days: "friday or saturday", "june 3 to june 10".
    String.raw`(?:${anyDay})(?:${together}|, ?)$|\d (?:and|or|&) $`,
  'iu',
)
const otherAfter = new RegExp(
  // "Take friday off"
  String.raw`^ off\b|^(?:${together}(?:${anyDay}|\d{1,2}(?! \p{L}))|, ?(?:${weekday}))(?![\p{L}\p{N}])|^(?: ?[-–] ?| to )\d`,
  'iu',
)

/** The sentence speaks of the day; it does not say when this is done. */
export const isSpokenOf = (around: Around): boolean =>
  otherBefore.test(around.before) || otherAfter.test(around.after) || describesNext(around)

const sunCream = '(?:sun|sat) (?:bath|bed|block|cream|dress|exam|glasses|hat|lotion|nav|prep|screen|tan|test)'
const startsAsSunCream = new RegExp(`^${sunCream}`, 'i')
const hasWords = (text: string) => /[\p{L}\p{N}]/u.test(text)

/** "sun", "sat" and "wed" are words of their own too: they are a day at an edge of the text, or after "next" or "on". */
function isDayWord(word: string, which: string | undefined, { before, after }: Around): boolean {
  if (!/^(?:sun|sat|wed)$/i.test(word)) return true
  if (startsAsSunCream.test(word + after) || (word === 'SAT' && /\p{Ll}/u.test(before))) return false
  return Boolean(which) || /(?:^|\s)on $/i.test(before) || !hasWords(before) || !hasWords(after)
}

/** "Saturday Night Fever": written like this, the evening has a name. */
const isTitle = (partOfDay: string | undefined, { after }: Around): boolean =>
  /^\p{Lu}/u.test(partOfDay ?? '') && /^ \p{Lu}/u.test(after)

function comingWeekday(today: Date, wanted: number, todayCounts: boolean): Date {
  const ahead = (wanted - today.getDay() + 7) % 7
  return addDays(today, ahead === 0 && !todayCounts ? 7 : ahead)
}

/** Stored times compare as text, which holds for years of four digits. */
const lastYear = 9999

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

export function takeDay(text: WorkingText, today: Date): DayFound | null {
  const take = (
    expression: RegExp,
    leads: string,
    read: (match: RegExpExecArray, around: Around) => DayFound | null,
  ): DayFound | null =>
    text.take(expression, {
      leads,
      stays: isAskedAbout,
      read: (match, around) => (isSpokenOf(around) ? null : read(match, around)),
    })
  const on = (date: Date, word?: string): DayFound => ({
    date,
    part: partOf(word),
  })

  return (
    take(patterns.afterTomorrow, deadline, ([, word]) => on(addDays(today, 2), word)) ??
    take(patterns.tomorrow, deadline, ([, word]) => on(addDays(today, 1), word)) ??
    take(patterns.tonight, deadline, () => ({ date: today, part: 'evening', isToday: true })) ??
    take(patterns.today, deadline, ([, word, ofThis]) => ({ ...on(today, word ?? ofThis), isToday: true })) ??
    take(patterns.inDays, deadline, ([, count, unit]) => {
      const date = addDays(today, Number(count) * (unit?.toLowerCase() === 'week' ? 7 : 1))
      return date.getFullYear() <= lastYear ? on(date) : null
    }) ??
    take(patterns.weekday, onDay, ([, which, name = '', word], around) =>
      isDayWord(name, which, around) && !isTitle(word, around)
        ? on(
            comingWeekday(today, weekdayWords[name.toLowerCase()] ?? 0, which?.toLowerCase() === 'this'),
            word,
          )
        : null,
    ) ??
    take(patterns.monthDay, onDate, ([, name = '', day = '', yearText, word]) =>
      on(monthDate(today, name, day, yearText), word),
    ) ??
    take(patterns.dayMonth, onDate, ([, day = '', name = '', yearText, word], { after }) =>
      // "Only 5 may come"
      name.toLowerCase() === 'may' && /^ (?:be|come|have|join|need|not|want)\b/i.test(after)
        ? null
        : on(monthDate(today, name, day, yearText), word),
    )
  )
}

const soonOrLate = `(?:next|this|last|coming) (?:week|weekend|month|year)|the weekend`
const namedDay = `(?:christmas|new year['’]?s?) (?:eve|day)|halloween|thanksgiving|valentine['’]?s day`
const unread = phrase(
  String.raw`(?!${sunCream})(?:${anyDay})|${soonOrLate}|${namedDay}|in (?:a|an|one|two|three|four|a few) (?:days?|weeks?|months?)|` +
    String.raw`on the ${dayNumber}|\d{4}-\d{2}-\d{2}|(?!1/[234]\b|[23]/[34]\b|24/7\b)\d{1,2}/\d{1,2}|\d{1,2}\.\d{1,2}\.`,
)

/** The text still speaks of a day that could not be read. A time in it is not today's. */
export const hasUnreadDay = (text: WorkingText): boolean => text.has(unread)
