import { addDays, format, getDaysInMonth, startOfYear, subMonths, subYears } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import type { DaySignal, DaySignals } from '../dayActivityService.ts'
import type { DiaryEntryView } from '../diaryEntry.ts'

type Entries = readonly DiaryEntryView[]
type Dated = Pick<DiaryEntryView, 'entry_date'>

export const dayKeyOf = dayKey

const meanOf = (values: readonly number[]): number | null =>
  values.length === 0 ? null : values.reduce((sum, value) => sum + value, 0) / values.length

/** The mean mood of each day that has one. */
export function moodByDay(
  entries: readonly Pick<DiaryEntryView, 'entry_date' | 'mood_score'>[],
): ReadonlyMap<string, number> {
  const scores = new Map<string, number[]>()
  for (const { entry_date, mood_score } of entries)
    if (mood_score) scores.set(entry_date, [...(scores.get(entry_date) ?? []), mood_score])
  return new Map([...scores].map(([day, values]) => [day, meanOf(values)!]))
}

export type YearCell =
  { readonly key: null } | { readonly key: string; readonly mood: number | null; readonly written: boolean }
export type YearRow = { readonly month: string; readonly days: readonly YearCell[] }

export function yearInPixels(entries: Entries, year = new Date().getFullYear()): readonly YearRow[] {
  const moods = moodByDay(entries)
  const written = new Set(entries.map(({ entry_date }) => entry_date))
  return Array.from({ length: 12 }, (_, month) => {
    const count = getDaysInMonth(new Date(year, month))
    return {
      month: format(new Date(year, month), 'MMM'),
      days: Array.from({ length: 31 }, (_, index): YearCell => {
        if (index >= count) return { key: null }
        const key = dayKey(new Date(year, month, index + 1))
        return { key, mood: moods.get(key) ?? null, written: written.has(key) }
      }),
    }
  })
}

export type MoodPoint = { readonly key: string; readonly mood: number | null }

/** Oldest first, ending today. */
export function moodLastDays(entries: Entries, count = 30, now = new Date()): readonly MoodPoint[] {
  const moods = moodByDay(entries)
  return Array.from({ length: count }, (_, index) => {
    const key = dayKey(addDays(now, index - count + 1))
    return { key, mood: moods.get(key) ?? null }
  })
}

export function weekCompare(
  entries: Entries,
  now = new Date(),
): { readonly now: number | null; readonly before: number | null } {
  const meanIn = (from: number, to: number) => {
    const [first, last] = [dayKey(addDays(now, from)), dayKey(addDays(now, to))]
    return meanOf(
      [...moodByDay(entries)].filter(([key]) => key >= first && key <= last).map(([, mood]) => mood),
    )
  }
  return { now: meanIn(-6, 0), before: meanIn(-13, -7) }
}

export type BetterDayFactor = { readonly label: string; readonly diff: number; readonly days: number }

const activityFactors: Readonly<Record<string, (signal: DaySignal) => boolean>> = {
  '2h+ of focus': ({ focus }) => focus >= 120,
  'finishing 3+ tasks': ({ tasks }) => tasks >= 3,
  'checking in your habits': ({ habits }) => habits >= 1,
}
const quietDay: DaySignal = { focus: 0, tasks: 0, habits: 0 }
const leastDifference = 0.4

/** What the better days have in common: up to three tags or activities, the strongest first. */
export function betterDays(
  entries: Entries,
  signals: DaySignals = {},
  minimum = 4,
): readonly BetterDayFactor[] {
  const moods = [...moodByDay(entries)]
  if (moods.length < 2 * minimum) return []
  const factors = new Map<string, (day: string) => boolean>()
  for (const tag of new Set(entries.flatMap(({ tags }) => tags))) {
    const days = new Set(entries.filter(({ tags }) => tags.includes(tag)).map(({ entry_date }) => entry_date))
    factors.set(tag, (day) => days.has(day))
  }
  for (const [label, holds] of Object.entries(activityFactors))
    factors.set(label, (day) => holds(signals[day] ?? quietDay))

  return [...factors]
    .flatMap(([label, holds]) => {
      const on = moods.filter(([day]) => holds(day)).map(([, mood]) => mood)
      const off = moods.filter(([day]) => !holds(day)).map(([, mood]) => mood)
      if (on.length < minimum || off.length < minimum) return []
      return [{ label, diff: meanOf(on)! - meanOf(off)!, days: on.length }]
    })
    .filter(({ diff }) => diff >= leastDifference)
    .sort((a, b) => b.diff - a.diff)
    .slice(0, 3)
}

export function daysWrittenThisMonth(entries: readonly Dated[], now = new Date()): number {
  const month = dayKey(now).slice(0, 7)
  return new Set(entries.map(({ entry_date }) => entry_date).filter((day) => day.startsWith(month))).size
}

export type Memory = DiaryEntryView & { readonly when: 'A year ago' | 'A month ago' }

export function onThisDay(entries: Entries, now = new Date()): readonly Memory[] {
  const of = (day: string, when: Memory['when']) =>
    entries.filter((entry) => entry.entry_date === day && !entry.locked).map((entry) => ({ ...entry, when }))
  return [...of(dayKey(subYears(now, 1)), 'A year ago'), ...of(dayKey(subMonths(now, 1)), 'A month ago')]
}

/** Activity is compared over the year that the view shows. */
export const signalsSince = (now = new Date()): string => dayKey(startOfYear(now))

const distress = new RegExp(
  `\\b(?:${[
    'kill(?:ing)? myself',
    'suicid(?:e|al)',
    'end(?:ing)? (?:it all|my life)',
    'want(?:ed)? to die(?! (?:of|for|laughing)\\b)',
    'wish i (?:was|were) dead',
    'better off dead',
    'self[- ]?harm',
    'hurt(?:ing)? myself',
    'cut(?:ting)? myself',
    'no reason to live',
    "can'?t go on (?:like this|anymore)",
    'give up on (?:life|everything)',
  ].join('|')})\\b`,
  'i',
)

export const soundsDistressed = (text: string | null | undefined): boolean => distress.test(text ?? '')
