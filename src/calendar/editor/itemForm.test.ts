/*
 * Tests which times the editor's form saves after a row of choices. Forms come from openedForm,
 * for an existing event by way of expandOccurrences as in the calendar, then go through the
 * functions that change start, end or repetition, and are read back with valuesOf. One table
 * checks whole dates, the other how start and end correct each other.
 */
import { expect, test } from 'vitest'
import { expandOccurrences } from '../days/recurrence.ts'
import { openedForm, valuesOf, withEndTime, withRepeat, withStartTime, type ItemForm } from './itemForm.ts'
import { testEvent } from '../days/testEvent.ts'

const at = (text: string) => new Date(text)

/**
 * Opens the first occurrence within 24 hours of `clicked`, or of the event's start. A weekly event
 * from 5 March clicked at 2026-03-19T00:00 gives the one on the 19th at 15:00. At least one
 * occurrence must fall in that time, or reading its start throws.
 */
function editing(fields: Parameters<typeof testEvent>[0], clicked?: string) {
  const from = at(clicked ?? fields.start_at)
  const [event] = expandOccurrences([testEvent(fields)], from, new Date(from.getTime() + 86_400_000))
  return openedForm({ event: event!, occurrence: event!.start })
}
/** With an end it was drawn. */
const creating = (start: string, end?: string, more = {}) =>
  openedForm({
    start: at(start),
    end: end ? at(end) : undefined,
    isEndChosen: end !== undefined,
    kind: 'event',
    title: 'Call',
    ...more,
  })

/**
 * Functions, so that a case builds its own form and shares none with another.
 */
const party = () => editing({ start_at: '2026-03-05T23:00', end_at: '2026-03-06T02:00' })
const trip = () => editing({ start_at: '2026-03-05T00:00', end_at: '2026-03-07T23:59', all_day: 1 })

/**
 * Name, form, and the expected start and end in 2026. The three-hour party moved from 23:00 to
 * 21:30 ends at 00:30, its length kept; once 01:00 has been chosen as the end, the same move
 * leaves the end alone. The night shift of 14 hours may be cut to 13 and a half, although the
 * table below refuses a new end twelve and a quarter hours after the start.
 */
const saved: readonly [string, () => ItemForm, string, string][] = [
  [
    'only the title of a party over midnight',
    () => ({ ...party(), title: 'Big party' }),
    '03-05 23:00',
    '03-06 02:00',
  ],
  ['another day for it', () => ({ ...party(), date: '2026-03-14' }), '03-14 23:00', '03-15 02:00'],
  ['an earlier start', () => withStartTime(party(), '21:30'), '03-05 21:30', '03-06 00:30'],
  [
    'an earlier start after an end was chosen',
    () => withStartTime(withEndTime(party(), '01:00'), '21:30'),
    '03-05 21:30',
    '03-06 01:00',
  ],
  [
    'a new start with the hour that follows it',
    () => withStartTime(creating('2026-03-05T12:30'), '07:15'),
    '03-05 07:15',
    '03-05 08:15',
  ],
  [
    'a task over midnight, its end chosen as an event',
    () => ({ ...withEndTime(creating('2026-03-05T22:00'), '01:00'), kind: 'task' }),
    '03-05 22:00',
    '03-06 01:00',
  ],
  [
    'a shorter night shift',
    () => withEndTime(editing({ start_at: '2026-03-05T19:00', end_at: '2026-03-06T09:00' }), '08:30'),
    '03-05 19:00',
    '03-06 08:30',
  ],
  ['an earlier end', () => withEndTime(party(), '01:00'), '03-05 23:00', '03-06 01:00'],
  ['an end before midnight', () => withEndTime(party(), '23:45'), '03-05 23:00', '03-05 23:45'],
  [
    'a new item drawn up to midnight',
    () => creating('2026-03-05T23:00', '2026-03-06T00:00'),
    '03-05 23:00',
    '03-06 00:00',
  ],
  ['whole days', () => ({ ...trip(), title: 'Sea' }), '03-05 00:00', '03-07 23:59'],
  [
    'whole days that get their hours',
    () => withStartTime({ ...trip(), allDay: false }, '14:00'),
    '03-05 14:00',
    '03-05 15:00',
  ],
  [
    'a new whole day',
    () => creating('2026-03-05T09:00', undefined, { allDay: true }),
    '03-05 00:00',
    '03-05 23:59',
  ],
  [
    'a task after "All day" was chosen for an event',
    () => ({ ...creating('2026-03-05T09:00'), allDay: true, kind: 'task' }),
    '03-05 09:00',
    '03-05 10:00',
  ],
  [
    'a series, opened on a later day',
    () =>
      editing(
        { start_at: '2026-03-05T15:00', end_at: '2026-03-05T16:30', repeat: 'weekly' },
        '2026-03-19T00:00',
      ),
    '03-05 15:00',
    '03-05 16:30',
  ],
  [
    'the clicked day of a series that no longer repeats',
    () =>
      withRepeat(
        editing(
          { start_at: '2026-03-05T15:00', end_at: '2026-03-05T16:30', repeat: 'weekly' },
          '2026-03-19T00:00',
        ),
        '',
      ),
    '03-19 15:00',
    '03-19 16:30',
  ],
]

test.each(saved)('saves %s', (_, form, start, end) => {
  const values = valuesOf(form())!
  expect(values.start).toEqual(at(`2026-${start.replace(' ', 'T')}`))
  expect(values.end).toEqual(at(`2026-${end.replace(' ', 'T')}`))
  // Holds for whole days too: 00:00 to 23:59 is 1439 minutes.
  expect(values.minutes).toBe((values.end.getTime() - values.start.getTime()) / 60_000)
})

/**
 * Drawn start and end, the choice, and the result. A start moved to 12:00 passes the end at 11:30,
 * so the 90 minutes are kept and it ends at 13:30; moved to 11:00 it leaves the end in place. From
 * 22:00 an end at 10:00 is taken as the next morning, exactly twelve hours on, while 10:15 changes
 * nothing. Midnight is accepted even fourteen hours after the start.
 */
const corrected: readonly [string, string, typeof withStartTime, string, string][] = [
  ['10:00', '11:30', withStartTime, '12:00', '12:00-13:30'],
  ['10:00', '11:30', withStartTime, '11:00', '11:00-11:30'],
  ['10:00', '11:30', withEndTime, '09:00', '10:00-11:30'],
  ['10:00', '11:30', withStartTime, '07:15', '07:15-11:30'],
  ['23:30', '23:45', withStartTime, '23:50', '23:50-00:05'],
  ['22:00', '23:00', withEndTime, '01:00', '22:00-01:00'],
  ['22:00', '23:00', withEndTime, '10:00', '22:00-10:00'],
  ['22:00', '23:00', withEndTime, '10:15', '22:00-23:00'],
  ['10:00', '11:30', withEndTime, '00:00', '10:00-00:00'],
  ['10:00', '11:30', withEndTime, '', '10:00-11:30'],
]

test.each(corrected)('%s to %s, then %o %s gives %s', (start, end, choose, time, result) => {
  const { startTime, endTime } = choose(creating(`2026-03-05T${start}`, `2026-03-05T${end}`), time)
  expect(`${startTime}-${endTime}`).toBe(result)
})

test('only rest needs no words', () => {
  // Two spaces count as no title. An event or a task then has no values to save, while a rest
  // falls back on "Rest".
  const blank = creating('2026-03-05T09:00', undefined, { title: '  ' })
  expect(valuesOf(blank)).toBeNull()
  expect(valuesOf({ ...blank, kind: 'task' })).toBeNull()
  expect(valuesOf({ ...blank, kind: 'rest' })?.title).toBe('Rest')
})
