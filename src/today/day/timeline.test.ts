import { expect, test } from 'vitest'
import { buildDayTimeline, freeMinutesTotal, sessionSpans } from './timeline.ts'

type Block = readonly [from: string, to: string]
type Day = {
  readonly now: string
  readonly events?: readonly Block[]
  readonly sessions?: readonly Block[]
  readonly work?: Block
}

const clock = (date: Date) => date.toTimeString().slice(0, 5)

function dayOf({ now, events = [], sessions = [], work = ['09:00', '18:00'] }: Day) {
  const span = ([from, to]: Block) => ({
    id: from,
    title: 'Something',
    start: new Date(`2026-03-11T${from}:00`),
    end: new Date(`2026-03-11T${to}:00`),
  })
  const timeline = buildDayTimeline({
    now: new Date(`2026-03-11T${now}:00`),
    events: events.map((block) => ({ ...span(block), occKey: block[0], allDay: false, color: null })),
    taskBlocks: [],
    sessions: sessions.map(span),
    workStart: work[0],
    workEnd: work[1],
  })
  return {
    hours: [timeline.from / 60, timeline.to / 60],
    free: timeline.free.map(({ start, end }) => `${clock(start)}-${clock(end)}`),
    nowPct: timeline.nowPct,
    total: freeMinutesTotal(timeline),
  }
}

test('free time begins with work, however early it is', () => {
  const day = dayOf({ now: '07:30' })
  expect(day).toMatchObject({ hours: [7, 18], free: ['09:00-18:00'], total: 540 })
  expect(day.nowPct).toBeCloseTo(4.5, 1)
})

test.each<readonly [string, Day, Partial<ReturnType<typeof dayOf>>]>([
  ['a gap of 15 minutes is none', { now: '10:07', events: [['10:30', '11:00']] }, { free: ['11:00-18:00'] }],
  [
    'a focus session takes no time away',
    { now: '10:00', sessions: [['12:00', '13:00']] },
    { free: ['10:00-18:00'] },
  ],
  [
    'events that overlap',
    {
      now: '08:00',
      events: [
        ['10:00', '14:00'],
        ['11:00', '12:00'],
        ['17:45', '20:30'],
      ],
    },
    { hours: [8, 21], free: ['09:00-10:00', '14:00-17:45'] },
  ],
  [
    'work until midnight',
    { now: '20:00', work: ['10:00', '00:00'] },
    { hours: [10, 24], free: ['20:00-00:00'] },
  ],
  ['work past midnight', { now: '21:00', work: ['22:00', '06:00'] }, { hours: [21, 24], free: [] }],
  ['late in the night', { now: '23:00' }, { hours: [9, 18], free: [], nowPct: null }],
])('the hours of a day: %s', (_, day, expected) => {
  expect(dayOf(day)).toMatchObject(expected)
})

test('a session counts from five minutes on; one without an end lasts as long as it was planned', () => {
  const session = (id: string, minutes: number, end_at: string | null) => ({
    id,
    task_id: null,
    task_title: null,
    start_at: '2026-03-11T08:00:00.000Z',
    end_at,
    duration_minutes: minutes,
    interrupted: 0,
    type: 'focus',
  })
  const rows = [
    session('short', 25, '2026-03-11T08:04:59.000Z'),
    session('long enough', 25, '2026-03-11T08:05:00.000Z'),
    session('running', 25, null),
  ]
  expect(sessionSpans(rows).map(({ id, end }) => [id, end.toISOString().slice(11, 16)])).toEqual([
    ['long enough', '08:05'],
    ['running', '08:25'],
  ])
})
