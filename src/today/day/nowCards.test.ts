import { expect, test } from 'vitest'
import type { HabitWithStats } from '@/habits/habit.ts'
import { testTask } from '@/tasks/testTask.ts'
import { buildNowCards, type NowEvent, type NowFacts } from './nowCards.ts'

const at = (clock: string) => new Date(`2026-03-11T${clock}:00`)
const event = (start: string, end: string, fields: Partial<NowEvent> = {}): NowEvent => ({
  id: start,
  occKey: `${start}@today`,
  title: 'Standup',
  place: null,
  start: at(start),
  end: at(end),
  allDay: false,
  ...fields,
})
const habit = (fields: Partial<HabitWithStats>) =>
  ({
    id: 'h',
    title: 'Read Books',
    completedToday: false,
    stats: { missedLast: false },
    ...fields,
  }) as HabitWithStats

const quietMorning: NowFacts = {
  now: at('10:00'),
  phase: 'morning',
  timer: null,
  events: [],
  focusOpen: [],
  focusDoneCount: 0,
  pendingCount: 0,
  habitsDue: [],
  hasDayToClose: true,
  closedToday: false,
  isNextDayPlanned: false,
}
const ids = (facts: Partial<NowFacts>) => buildNowCards({ ...quietMorning, ...facts }).map(({ id }) => id)

test('what runs now comes first, then what begins soon, the evening, the tasks and the habits', () => {
  const focusOpen = ['a', 'b', 'c', 'd'].map((id) => testTask({ id }))
  const habitsDue = [habit({ id: 'x', completedToday: true }), habit({ id: 'y' }), habit({ id: 'z' })]
  const timer = { left: '12:00', taskTitle: null }
  expect(ids({ focusOpen, habitsDue, events: [event('10:30', '11:00')], timer })).toEqual([
    'timer',
    'event-10:30@today',
    'task-a',
    'task-b',
    'task-c',
    'habit-y',
    'habit-z',
  ])
  expect(ids({ phase: 'evening', closedToday: true, timer, pendingCount: 4 })).toEqual(['timer', 'closed'])
  expect(ids({ phase: 'evening', pendingCount: 4 })).toEqual(['close'])
  expect(ids({ phase: 'evening', hasDayToClose: false })).toEqual(['clear'])
  expect(ids({ phase: 'evening', hasDayToClose: false, pendingCount: 4 })).toEqual(['plan'])
  expect(ids({ pendingCount: 4 })).toEqual(['plan'])
  expect(ids({})).toEqual(['clear'])
})

test.each([
  ['began ten minutes ago', event('09:50', '10:20'), 'Happening now', 'Give it your full attention.'],
  ['begins soon somewhere', event('10:05', '11:00', { place: 'Hall 3' }), 'Starts in 5 min', 'At Hall 3.'],
  ['begins in 31 minutes', event('10:31', '11:00'), 'All clear', expect.any(String)],
  ['is over', event('09:00', '10:00'), 'All clear', expect.any(String)],
  ['lasts all day', event('00:00', '23:59', { allDay: true }), 'All clear', expect.any(String)],
])('an event that %s', (_, given, eyebrow, detail) => {
  expect(buildNowCards({ ...quietMorning, events: [given] })[0]).toMatchObject({ eyebrow, detail })
})

test.each([
  ['a talk that begins during a conference', ['09:00', '17:00'], ['10:10', '11:00'], 'event-10:10@today'],
  ['a talk that has begun there', ['09:00', '17:00'], ['09:55', '11:00'], 'event-09:55@today'],
  ['a meeting that ends before the next one', ['09:50', '10:20'], ['10:25', '11:00'], 'event-09:50@today'],
] as const)('%s comes first', (_, [from, until], [start, end], id) => {
  expect(ids({ events: [event(from, until), event(start, end)] })).toEqual([id])
})

test('a closed day promises no plan that is not there', () => {
  const detailOf = (isNextDayPlanned: boolean) =>
    buildNowCards({ ...quietMorning, phase: 'evening', closedToday: true, isNextDayPlanned })[0]!.detail
  expect([detailOf(true), detailOf(false)]).toEqual([
    'Tomorrow is planned. Anything else can wait until then.',
    'Anything else can wait until tomorrow.',
  ])
})

test('a habit that was missed asks for its smallest version', () => {
  const missed = habit({
    tiny_version: 'Read one page',
    stats: { missedLast: true } as HabitWithStats['stats'],
  })
  expect(buildNowCards({ ...quietMorning, habitsDue: [missed, habit({ id: 'other' })] })).toMatchObject([
    { eyebrow: "Don't miss twice", title: 'Read one page' },
    { eyebrow: 'A small habit', title: 'Read Books', detail: 'Two minutes for read books.' },
  ])
})
