import { expect, test } from 'vitest'
import { formatTimeRange, toDateTimeInputValue } from '@/dates/dates.ts'
import { describeInZones } from '../../../tests/timeZones.ts'
import type { RestBlock } from '../calendarService.ts'
import { dayLoad, findFreeSlot } from './freeSlot.ts'
import { layoutOverlaps } from '../timeGrid/overlap.ts'
import { testRest } from './testEvent.ts'

const at = (time: string, day = '2026-03-05') => new Date(`${day}T${time}`)
const span = (start: string, end: string, day?: string) => ({ start: at(start, day), end: at(end, day) })

// The clocks change on 8 March in New York and on 29 March in Berlin.
describeInZones(['UTC', 'America/New_York', 'Europe/Berlin'], () => {
  // Texts, because the rows are read before the zone is set.
  test.each<[string, number, string[], RestBlock[], string | undefined]>([
    ['10:07', 60, ['05T10:30 05T11:00'], [], '2026-03-05T11:00'],
    ['10:07', 15, ['05T10:30 05T11:00'], [], '2026-03-05T10:15'],
    ['17:30', 60, [], [], '2026-03-06T09:00'],
    ['06:00', 0, ['05T09:00 05T09:20'], [], '2026-03-05T09:30'],
    ['06:00', 540, [], [], '2026-03-05T09:00'],
    ['06:00', 541, [], [], undefined],
    ['06:00', 60, [], [testRest('2026-03-05T00:00', '2026-03-06T00:00', 1)], '2026-03-06T09:00'],
    ['06:00', 60, [], [testRest('2026-03-04T22:00', '2026-03-05T09:10')], '2026-03-05T09:15'],
    ['06:00', 60, ['04T20:00 05T10:00'], [], '2026-03-05T10:00'],
    // A short item inside a long one does not open the long one's end.
    ['06:00', 60, ['05T09:00 05T12:00', '05T09:30 05T10:00'], [], '2026-03-05T12:00'],
  ])('from %s, %i free minutes beside %o', (from, minutes, spans, rest, expected) => {
    const busy = spans.map((text) => {
      const [start, end] = text.split(' ')
      return { start: new Date(`2026-03-${start}`), end: new Date(`2026-03-${end}`) }
    })
    const slot = findFreeSlot({ minutes, busy, rest, from: at(from) })
    expect(slot ? toDateTimeInputValue(slot.start) : undefined).toBe(expected)
  })

  test.each(['2026-03-08', '2026-03-29', '2026-10-25', '2026-11-01'])(
    'working hours are clock times on %s',
    (day) => {
      const slot = findFreeSlot({
        minutes: 60,
        busy: [span('09:00', '13:00', day)],
        rest: [],
        from: at('00:30', day),
      })
      expect(slot && formatTimeRange(slot.start, slot.end)).toBe('1pm – 2pm')
      expect(dayLoad({ day: at('00:00', day), busy: [span('08:00', '13:00', day)], rest: [] })).toMatchObject(
        {
          planned: 240,
          available: 540,
        },
      )
    },
  )

  test('the load counts what lies in the working hours outside of rest', () => {
    const rest = [testRest('2026-03-05T12:00', '2026-03-05T13:00')]
    const day = at('00:00')
    const busy = [span('14:00', '16:00'), span('15:00', '17:00'), span('18:00', '20:00')]
    expect(dayLoad({ day, busy, rest })).toEqual({ planned: 240, available: 480, over: false, ratio: 0.5 })
    const restDay = [testRest('2026-03-05T00:00', '2026-03-06T00:00', 1)]
    expect(dayLoad({ day, busy, rest: restDay })).toEqual({
      planned: 240,
      available: 0,
      over: true,
      ratio: 2,
    })
    expect(dayLoad({ day, busy: [], rest: restDay }).ratio).toBe(0)
  })
})

test('work until midnight fills the rest of its day', () => {
  const work = { workStart: '10:00', workEnd: '00:00', busy: [span('10:00', '22:30')], rest: [] }
  expect(dayLoad({ day: at('00:00'), ...work })).toMatchObject({ planned: 750, available: 840 })
  const last = findFreeSlot({ minutes: 90, from: at('08:00'), ...work })
  expect(last).toEqual({ start: at('22:30'), end: at('00:00', '2026-03-06') })
})

test.each([
  [0, ['09:00-10:00', '09:30-10:30', '10:00-11:00'], ['0/2 #0', '1/2 #0', '0/2 #0']],
  [0, ['09:00-09:10', '09:20-09:30'], ['0/1 #0', '0/1 #1']],
  [30, ['09:00-09:10', '09:20-09:30'], ['0/2 #0', '1/2 #0']],
  [0, ['09:00-09:30', '09:00-12:00', '13:00-14:00'], ['0/2 #0', '1/2 #0', '0/1 #1']],
])('drawn at least %i minutes long, %o stand in the columns %o', (minimum, spans, expected) => {
  const items = spans.map((text) => {
    const [start = '', end = ''] = text.split('-')
    return span(start, end)
  })
  expect(layoutOverlaps(items, minimum).map((item) => `${item.col}/${item.cols} #${item.cluster}`)).toEqual(
    expected,
  )
})
