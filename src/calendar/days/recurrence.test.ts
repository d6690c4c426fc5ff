/*
 * Checks expandOccurrences in two ways. A table of hand-written events and windows pins the edge
 * cases, and random series are compared with expandSlowly, which looks at one day after another
 * from the series' start and so needs no reckoning of where to begin. Both sides are reduced to
 * short texts, so a failure shows days and times instead of whole rows.
 */
import { addDays, differenceInCalendarDays, getDaysInMonth, startOfDay } from 'date-fns'
import { expect, test } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { describeInZones } from '../../../tests/timeZones.ts'
import { repeatOptions } from '@/dates/planOptions.ts'
import type { CalendarEvent } from '../calendarService.ts'
import { expandOccurrences } from './recurrence.ts'
import { testEvent } from './testEvent.ts'

/**
 * The bounds carry no offset and are read as local midnight. Hours and minutes are not padded, so
 * an hour from nine reads "9:0 60".
 */
const shown = (events: CalendarEvent[], from: string, to: string) =>
  expandOccurrences(events, new Date(`${from}T00:00`), new Date(`${to}T00:00`)).map(({ start, end }) => {
    const minutes = (end.getTime() - start.getTime()) / 60_000
    return `${dayKey(start)} ${start.getHours()}:${start.getMinutes()} ${minutes}`
  })

// Two rows lean on numbers. From January 1950 to the month before the window are 911 monthly
// steps, beyond the 800 that the walk allows, so nothing is found. In the series of the 31st, the
// skip on 2026-03-28 also takes out 31 March, while the one on 2026-04-21 leaves 30 April alone.
test.each<[string, Partial<CalendarEvent> & { start_at: string }, string, string, string[]]>([
  [
    'without an end: an hour',
    { start_at: '2026-03-05T09:00' },
    '2026-03-05',
    '2026-03-06',
    ['2026-03-05 9:0 60'],
  ],
  [
    'an end before the start: 15 minutes',
    { start_at: '2026-03-05T09:00', end_at: '2026-03-05T08:00' },
    '2026-03-05',
    '2026-03-06',
    ['2026-03-05 9:0 15'],
  ],
  [
    'into the window from the day before',
    { start_at: '2026-03-04T23:30' },
    '2026-03-05',
    '2026-03-06',
    ['2026-03-04 23:30 60'],
  ],
  ['ends where the window begins', { start_at: '2026-03-04T23:00' }, '2026-03-05', '2026-03-06', []],
  ['no date', { start_at: 'soon', repeat: 'daily' }, '2026-03-05', '2026-03-06', []],
  [
    'a repetition nobody knows',
    { start_at: '2026-03-04T09:00', repeat: 'hourly' },
    '2026-03-05',
    '2026-03-06',
    [],
  ],
  [
    'monthly from the 31st: on the last day of a shorter month',
    { start_at: '2026-01-31T09:00', repeat: 'monthly' },
    '2026-01-01',
    '2026-06-01',
    ['2026-01-31 9:0 60', '2026-02-28 9:0 60', '2026-03-31 9:0 60', '2026-04-30 9:0 60', '2026-05-31 9:0 60'],
  ],
  [
    'yearly from 29 February: back on it in leap years',
    { start_at: '2024-02-29T09:00', repeat: 'yearly' },
    '2027-01-01',
    '2029-01-01',
    ['2027-02-28 9:0 60', '2028-02-29 9:0 60'],
  ],
  [
    'monthly from the 31st, with days skipped and an end set when it stood on the 28th',
    {
      start_at: '2026-01-31T09:00',
      repeat: 'monthly',
      exdates: '2026-03-28,2026-04-21',
      repeat_until: '2026-06-27',
    },
    '2026-02-01',
    '2026-08-01',
    ['2026-02-28 9:0 60', '2026-04-30 9:0 60', '2026-05-31 9:0 60'],
  ],
  [
    'monthly past the walk',
    { start_at: '1950-01-05T09:00', repeat: 'monthly' },
    '2026-01-01',
    '2026-03-01',
    [],
  ],
  [
    'weekdays',
    { start_at: '2020-03-05T09:00', repeat: 'weekdays' },
    '2026-03-06',
    '2026-03-10',
    ['2026-03-06 9:0 60', '2026-03-09 9:0 60'],
  ],
  [
    'a skipped day and a last day',
    { start_at: '2026-03-01T09:00', repeat: 'daily', exdates: '2026-03-02,', repeat_until: '2026-03-03' },
    '2026-03-01',
    '2026-03-10',
    ['2026-03-01 9:0 60', '2026-03-03 9:0 60'],
  ],
  [
    'a long daily event from before the window',
    { start_at: '2026-01-01T09:00', end_at: '2026-01-03T10:00', repeat: 'daily' },
    '2026-03-05',
    '2026-03-06',
    ['2026-03-03 9:0 2940', '2026-03-04 9:0 2940', '2026-03-05 9:0 2940'],
  ],
])('%s', (_name, fields, from, to, expected) => {
  expect(shown([testEvent(fields)], from, to)).toEqual(expected)
})

/** Numbers that look random and are the same in every run. */
function randomFrom(seed: number) {
  let state = seed
  return (below: number) => {
    // `Math.imul` keeps 32 bits of the product and `>>> 0` makes the sum unsigned, so the state
    // stays below 2 ** 32. The quotient is therefore under 1, and `random(5)` gives 0 to 4.
    state = (Math.imul(state, 1_664_525) + 1_013_904_223) >>> 0
    return Math.floor((state / 2 ** 32) * below)
  }
}

/** Looks at every day since the series began. */
function expandSlowly(event: CalendarEvent, from: Date, to: Date): string[] {
  const first = new Date(event.start_at)
  // Needs an event with an `end_at`: null would be read as 1970.
  const length = new Date(event.end_at!).getTime() - first.getTime()
  const falls = (day: Date) => {
    const days = differenceInCalendarDays(day, first)
    if (event.repeat === 'daily') return true
    if (event.repeat === 'weekdays') return day.getDay() !== 0 && day.getDay() !== 6
    if (event.repeat === 'weekly') return days % 7 === 0
    if (!event.repeat) return days === 0
    // For a start on the 31st this is the 30th in April and the 31st again in May. The other
    // repetitions have returned above.
    const isItsDay = day.getDate() === Math.min(first.getDate(), getDaysInMonth(day))
    return isItsDay && (event.repeat === 'monthly' || day.getMonth() === first.getMonth())
  }
  const found: string[] = []
  for (let day = startOfDay(first); day < to; day = addDays(day, 1)) {
    const start = new Date(day)
    start.setHours(first.getHours(), first.getMinutes())
    const key = dayKey(day)
    // For 31 March this is 28 March, so a skip on the 28th, 29th or 30th counts too. Up to the
    // 28th the range is empty and the key itself must match.
    const formerly = event.repeat === 'monthly' || event.repeat === 'yearly' ? `${key.slice(0, 8)}28` : key
    const isSkipped = event.exdates
      ?.split(',')
      .some((skip) => skip === key || (skip >= formerly && skip < key))
    const open = !event.repeat || (!isSkipped && !(event.repeat_until && key > event.repeat_until))
    // An occurrence that ends exactly at `from` is outside, as is one that starts exactly at `to`.
    if (falls(day) && open && start < to && start.getTime() + length > from.getTime()) {
      found.push(`${event.id}@${key} ${start.toISOString()}`)
    }
  }
  return found
}

describeInZones(['UTC', 'America/New_York', 'Europe/Berlin', 'Pacific/Auckland'], () => {
  test('400 random series agree with a walk over every day', () => {
    const random = randomFrom(7)
    let occurrences = 0
    for (let round = 0; round < 400; round++) {
      const first = new Date(2025, random(14), 1 + random(31), random(24), random(4) * 15)
      const from = new Date(2025, 6 + random(14), 1 + random(28))
      const to = addDays(from, 1 + random(42))
      // About one event in five may last up to 400 quarter hours, which is 100 hours, so that some
      // reach into the window from days before it.
      const event = testEvent({
        start_at: first.toISOString(),
        end_at: new Date(
          first.getTime() + (1 + random(random(5) === 0 ? 400 : 12)) * 15 * 60_000,
        ).toISOString(),
        repeat: repeatOptions[random(repeatOptions.length)]!.id || null,
        exdates: [1, 2, 3].map(() => dayKey(addDays(from, random(40)))).join(','),
        repeat_until: random(3) === 0 ? dayKey(addDays(from, random(40))) : null,
      })
      const expected = expandSlowly(event, from, to)
      occurrences += expected.length
      expect(
        expandOccurrences([event], from, to).map((entry) => `${entry.occKey} ${entry.start.toISOString()}`),
      ).toEqual(expected)
    }
    // Two empty lists agree as well, so this total shows that the comparisons had occurrences to
    // compare.
    expect(occurrences).toBeGreaterThan(1000)
  })
})
