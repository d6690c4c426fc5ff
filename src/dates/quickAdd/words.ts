import type { Repeat } from '../planOptions.ts'

// Longer words stand first, so that "tuesday" is not read as "tue" and a rest.
export const weekdayWords: Readonly<Record<string, number>> = {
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
export const monthWords: Readonly<Record<string, number>> = {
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
export const repeatWords: Readonly<Record<string, Repeat>> = {
  day: 'daily',
  weekday: 'weekdays',
  week: 'weekly',
  month: 'monthly',
  year: 'yearly',
}

/** What stands just before and after a phrase. */
export type Around = { readonly before: string; readonly after: string }

// Sources of patterns. The text holds single blanks only, so they name a plain blank.

export const weekday = Object.keys(weekdayWords).join('|')
export const month = Object.keys(monthWords).join('|')
export const dayNumber = String.raw`\d{1,2}(?:st|nd|rd|th)?`

export type PartOfDay = 'morning' | 'afternoon' | 'evening'
const parts: Readonly<Record<string, PartOfDay>> = {
  morning: 'morning',
  afternoon: 'afternoon',
  evening: 'evening',
  night: 'evening',
}
/** Behind a day it goes with it: "tomorrow morning". */
export const part = `(?:,? (?:in the )?(${Object.keys(parts).join('|')}))?`
export const partOf = (word = ''): PartOfDay | null => parts[word.toLowerCase()] ?? null

/** Whatever can say on which day something is. */
export const anyDay = `today|tonight|tomorrow|tmrw|tmr|${weekday}|(?:${month}) ${dayNumber}|${dayNumber} (?:of )?(?:${month})`

/**
 * The source as a phrase of its own: "sun-dried", "today's" and "example.com/friday" hold no day. What stands in
 * double quotes is found first, and is nobody's day either (`WorkingText` passes over it).
 */
export const phrase = (source: string): RegExp =>
  new RegExp(
    String.raw`"[^"]*"|“[^“”]*”|(?<![\p{L}\p{N}_'’.:/@#$€£=&+–-])(?:${source})(?![\p{L}\p{N}_/@=&+%°–-]|['’.:][\p{L}\p{N}])`,
    'giu',
  )

const goesOn = `about|after|and|as|at|because|before|but|by|for|from|if|in|near|on|or|please|re|sharp|so|the|then|till|to|until|via|when|while|with|every|this|next|noon`
const goingOn = new RegExp(
  String.raw`^(?: ?$| ?[^\p{L}\p{N} ]| (?:${goesOn}|${anyDay})(?![\p{L}\p{N}'’-]))`,
  'iu',
)

/** Nothing follows that the phrase before could describe: "at 3 with Ada", but not "at 3 flats". */
export const standsAlone = (after: string): boolean => goingOn.test(after)

const describing = /(?:^|[^\p{L}])(?:the|a|an|my|our|your|his|her|their|its|\p{L}+['’]s) $/iu

/** "Ask Ada if she is free on friday": the question needs its day, which may be the day of the asking all the same. */
export const isAskedAbout = ({ before }: Around): boolean =>
  /(?:^|[^\p{L}])(?:if|whether|who|what|which|where|why|how) /iu.test(before)

/** "the Monday meeting", "my 3pm call": the phrase says which one is meant. */
export const describesNext = ({ before, after }: Around): boolean =>
  describing.test(before) && !standsAlone(after)
