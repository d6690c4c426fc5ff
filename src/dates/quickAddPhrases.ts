import { addDays, startOfDay } from 'date-fns'
import { oneLine } from './dates.ts'

// Longer words stand first, so that "tuesday" is not read as "tue" and a rest. Three letters tell which one it is.
const weekday =
  'sunday|sun|monday|mon|tuesday|tues|tue|wednesday|wed|thursday|thurs|thur|thu|friday|fri|saturday|sat'
const month =
  'january|february|march|april|may|june|july|august|september|october|november|december|sept|jan|feb|mar|apr|jun|jul|aug|sep|oct|nov|dec'
const anyDay = `(?:next |this )?(?:${weekday})`
const placeIn = (names: string, word = ''): number => names.indexOf(word.slice(0, 3).toLowerCase()) / 3
const partOfDay = 'morning|afternoon|evening|night'

/** It stands between blanks or marks of a sentence: "Monday's", "sun-dried" and an address hold none. */
const phrase = (source: string, next = source) => ({
  found: new RegExp(String.raw`(?<=[\s(])(?:${source})(?=[.,;:!?)]*\s)`, 'giu'),
  /** "friday or saturday", "8am, 8pm", "friday off" */
  goesOn: new RegExp(String.raw`^,?(?: [–/+-])? (?:to|or|and|&|off?|${next})(?![\p{L}\p{N}])`, 'iu'),
})
type Phrase = ReturnType<typeof phrase>
/** The named groups of a phrase. */
export type Words = Readonly<Record<string, string | undefined>>

/** "tomorrow morning"; "tomorrow morning's mail" names no day. */
const part = `(?: ?(?<part>${partOfDay})|(?! ?(?:${partOfDay})['’]))`
const inPart = `(?: (?:in the|at) (?<part>${partOfDay}))?`
const hour = String.raw`(?<hour>2[0-3]|[01]?\d)`
const minute = String.raw`[:.](?<minute>[0-5]\d)`
/** By itself "6.30" may be a price or a chapter. */
const clock = String.raw`(?!\d+\.)${hour}${minute}`
const half = String.raw` ?(?<half>[ap])\.?m\.?`
const until = '(?: ?[-–] ?| to )'
const end = (source: string) => source.replaceAll('(?<', '(?<end_')
const at = '(?:at |by |from |@ ?)?'
const ordinal = '(?:st|nd|rd|th)'
const dayNumber = String.raw`(?<day>\d{1,2})${ordinal}?`
/** Other numbers of four digits are amounts: "Pay rent march 5 1200". */
const year = String.raw`(?:,? (?<year>20\d\d))?`
/** The weekday of a date says nothing new: "friday, 6 march". */
const onDate = `(?:(?:on|by|from) (?:the )?)?(?:(?:${weekday})[.,]* (?:the )?)?`
/** "monday 16th" of some month */
const monthDay = String.raw`(?:${weekday}) (?:the )?\d+${ordinal}`
/** "sun", "sat" and "wed" are words of their own too, but not at an edge of the line or beside what was read or another day. */
const isDay = String.raw`(?<!last )(?!${monthDay})(?:(?<=(?:[\t\n]|\b(?:on|this|next)) ?)|(?!(?:sun|sat|wed) (?!\t|${partOfDay}|(?:and|or|&) (?:${weekday})\b)))`

export const phrases = {
  repetition: phrase(
    `every (?:(?<unit>day|weekday|week|month|year|${weekday})|(?=(?:${partOfDay})\\b))${part}`,
    `every|${anyDay}`,
  ),
  length: phrase(String.raw`for (?<count>\d{1,3}(?:\.\d+)?) ?(?<unit>h(?:(?:ou)?rs?)?|m(?:in(?:ute)?s?)?)`),
  /** Dates whose order differs from country to country, "the 16th" of some or every month, "mondays", "mon/wed". */
  unread: phrase(
    String.raw`[0-3]?\d/[0-3]?\d(?:/\d+)?(?! of )|[0-3]?\d\.[01]?\d\.(?:\d+)?|\d{4}-\d\d?-\d\d?|${monthDay}|(?:the|on|by) \d+${ordinal}(?! \p{L})|(?:${weekday})(?:(?<=day)s|[^\p{L}\s](?:${weekday})\S*)|(?:\d+${ordinal}|${weekday})\t? of (?:the|each|\tevery) month`,
  ),
}
const bareHour = phrase(`(?:at |@ ?)${hour}(?:${minute}| o['’]clock)?${inPart}`)
const times = [
  phrase(`(?:from )?${hour}(?:${minute})?(?:${half})?${until}${end(`${hour}(?:${minute})?${half}`)}`),
  phrase(`(?:from )?${clock}${until}${end(clock)}`),
  phrase(`${at}${hour}(?:${minute})?${half}`),
  phrase(at + clock + inPart),
  phrase(`${at}(?<name>noon|midnight)`),
  bareHour,
]
const days: readonly (readonly [Phrase, (words: Words, today: Date) => Date])[] = [
  [phrase(`(?:(?:by|from) )?(?:the )?day after tomorrow${part}`), (_, today) => addDays(today, 2)],
  [phrase(`(?:(?:by|from) )?(?:tomorrow|tmrw|tmr)${part}`), (_, today) => addDays(today, 1)],
  [phrase(`(?:(?:by|from) )?(?:to(?=night)|today|this(?= (?:${partOfDay})\\b))${part}`), (_, today) => today],
  [phrase(String.raw`in (?<count>\d{1,4}) (?<unit>day|week)s?`), dayAhead],
  [phrase(`${onDate}(?<month>${month})[.]? ${dayNumber}${year}${part}`), dayOfMonth],
  [phrase(`${onDate}${dayNumber} (?:of )?(?<month>${month})${year}${part}`), dayOfMonth],
  [
    phrase(`(?:(?:on|by|from) )?(?:(?<which>next|this) )?${isDay}(?<name>${weekday})${part}`, anyDay),
    comingWeekday,
  ],
]

function dayAhead({ count, unit }: Words, today: Date): Date {
  return addDays(today, Number(count) * (/week/i.test(unit ?? '') ? 7 : 1))
}

function dayOfMonth({ month, day, year }: Words, today: Date): Date {
  const monthNumber = placeIn('janfebmaraprmayjunjulaugsepoctnovdec', month)
  const dayIn = (yearNumber: number) =>
    startOfDay(new Date(today).setFullYear(yearNumber, monthNumber, Number(day)))
  const found = dayIn(Number(year ?? today.getFullYear()))
  return year || found >= today ? found : dayIn(today.getFullYear() + 1)
}

export function comingWeekday({ which, name }: Words, today: Date): Date {
  const ahead = (placeIn('sunmontuewedthufrisat', name) - today.getDay() + 7) % 7
  return addDays(today, ahead === 0 && !/this/i.test(which ?? '') ? 7 : ahead)
}

/** The sentence needs the day or time behind these words: "until monday", "move it to friday". */
const needs =
  /[\s(](?:before|until|till|after|since|about|to|or|and|&|of|other|every (?:second|\d+[a-z]+)) (?:the )?$/i
/** "the Monday slides", "Ada's 3pm call" */
const owner = /[\s(](?:the|an?|my|our|your|his|her|their|its|\S+['’]s) $/i
/** "at 3 flats", "at 12 Main St" */
const isCounting = (after: string) =>
  /^ (?:\p{Lu}|\p{L}{3,}(?<!s)s(?!\p{L}))/u.test(after) && !days.some(([day]) => day.goesOn.test(after))
/** Far enough to see the neighbours of a phrase. */
const reach = 40

/** One line of text. Tabs stand on both sides of what was read. */
export class QuickLine {
  private text: string

  constructor(text: string) {
    this.text = `\n${oneLine(text)}\n`
  }

  has = ({ found }: Phrase): boolean => this.text.search(found) >= 0

  /** Reads the first such phrase, and takes it out unless its neighbours need it. */
  take(wanted: Phrase, stays = false): Words | null {
    for (const match of this.text.matchAll(wanted.found)) {
      const end = match.index + match[0].length
      const before = this.text.slice(Math.max(0, match.index - reach), match.index)
      const after = this.text.slice(end, end + reach)
      if (wanted === bareHour && isCounting(after)) continue
      const isNeeded =
        needs.test(before) || wanted.goesOn.test(after) || (owner.test(before) && /^\s+\p{L}/u.test(after))
      const rest = stays || isNeeded ? match[0] : ''
      this.text = `${this.text.slice(0, match.index)}\t${rest}\t${this.text.slice(end)}`
      return match.groups ?? {}
    }
    return null
  }

  takeTime = (): Words | null => times.reduce<Words | null>((found, time) => found ?? this.take(time), null)

  takeDay(today: Date): { readonly date: Date; readonly words: Words } | null {
    for (const [wanted, read] of days) {
      const words = this.take(wanted)
      if (words) return { date: read(words, today), words }
    }
    return null
  }

  /** What is left. Brackets and marks that hold or part nothing any more have gone with what was taken out. */
  get title(): string {
    return oneLine(
      this.text
        .replace(/\([\s,]*\t\s*\)/g, '\t\t')
        .replace(/^\n\t\t[\s,;:–-]*/, '')
        .replace(/(?: for)?[\s,;:–-]{0,9}\t\s*$/, '')
        .replace(/[\s,;:–-]{0,9}\t\s*(?=[.,;:!?)]+(?:\s|$))/g, ''),
    )
  }
}
