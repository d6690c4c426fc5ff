import { expect, test } from 'vitest'
import type { HabitWithStats } from '@/habits/habit.ts'
import { testTask } from '@/tasks/testTask.ts'
import {
  computeSidebarSignals,
  eventsSignal,
  groveSignal,
  habitsSignal,
  inMinutesText,
  momentumSignal,
  momentumSignalDefaults,
  sidebarGlyph,
  tasksSignal,
} from './sidebarSignals.ts'

const now = new Date(2026, 2, 5, 10, 0)
const inMinutes = (minutes: number) => new Date(now.getTime() + minutes * 60_000)
const task = (title: string, minutes: number, fields = {}) =>
  testTask({ title, due_at: inMinutes(minutes).toISOString(), focus_date: '2026-03-05', ...fields })
const event = (title: string, minutes: number, allDay = false) => ({
  title,
  start: inMinutes(minutes),
  allDay,
})

test.each([
  [-3, 'now'],
  [59, 'in 59 min'],
  [60, 'in 1 h'],
  [65, 'in 1 h 5 min'],
])('%i minutes read %s', (minutes, text) => expect(inMinutesText(minutes)).toBe(text))

test.each([
  ['one ahead', [task('Report', 45)], 'Report is due in 45 min'],
  ['overdue first', [task('Later', 20), task('Report', -30)], 'Report is due now, and 1 more'],
  ['without a title', [task('', 60)], 'A task is due in 1 h'],
  ['too far ahead', [task('Report', 90)], undefined],
  ['too long ago', [task('Report', -31)], undefined],
  ['done', [task('Report', 5, { status: 'completed' })], undefined],
  ['not of today', [task('Report', 5, { focus_date: '2026-03-04' })], undefined],
])('tasks: %s', (_case, tasks, reason) => expect(tasksSignal(tasks, now)?.reason).toBe(reason))

test.each([
  ['just begun', [event('Standup', -0.3)], 'Standup is starting now'],
  ['several', [event('Lunch', 25), event('Standup', 8)], 'Standup in 8 min, and 1 more soon after'],
  ['all day', [event('Trip', 5, true)], undefined],
  ['under way', [event('Standup', -2)], undefined],
])('events: %s', (_case, events, reason) => expect(eventsSignal(events, now)?.reason).toBe(reason))

test('a habit waits only in its own part of the day and until it is answered', () => {
  const habit = (title: string, fields: Partial<HabitWithStats> = {}, todayKind: 'skip' | null = null) => ({
    title,
    status: 'active' as const,
    time_of_day: 'morning',
    completedToday: false,
    stats: { dueToday: true, todayKind },
    ...fields,
  })
  const others = [
    habit('Evening', { time_of_day: 'evening' }),
    habit('Any', { time_of_day: 'anytime' }),
    habit('Done', { completedToday: true }),
    habit('Paused', { status: 'paused' }),
    habit('Skipped', {}, 'skip'),
  ]
  expect(habitsSignal(others, now)).toBeNull()
  expect(habitsSignal([...others, habit('Read')], now)?.reason).toBe('Read is waiting for a check-in')
  expect(habitsSignal([habit('Read'), habit('Walk'), habit('Tea')], now)).toEqual({
    count: 3,
    reason: 'Read and 2 more are waiting for a check-in',
  })
})

test('the parts of a signal are joined and counted', () => {
  const facts = {
    ...momentumSignalDefaults,
    enabled: true,
    unseenBadges: 2,
    thirstyPlants: 1,
    giftReady: true,
  }
  expect(momentumSignal(facts)).toEqual({
    count: 4,
    reason:
      "2 new badges are waiting. A plant in your garden is thirsty. Today's seed is waiting in your garden",
  })
  expect(momentumSignal({ ...facts, enabled: false })).toBeNull()
  expect(groveSignal({ enabled: true, requests: 1, invites: 2 })?.reason).toBe(
    'Someone wants to grow with you. You have 2 invites',
  )
})

test('quiet hours silence everything, a focus session all but an event about to start', () => {
  const facts = { now, phase: 'evening' as const, tasks: [task('Report', 5)] }
  expect(Object.keys(computeSidebarSignals(facts))).toEqual(['today', 'tasks'])
  expect(computeSidebarSignals({ ...facts, quietNow: true })).toEqual({})
  const inFocus = (minutes: number) =>
    computeSidebarSignals({ ...facts, focusSession: true, events: [event('Standup', minutes)] })
  expect(inFocus(15)).toEqual({})
  expect(inFocus(8)).toEqual({ calendar: { count: 1, reason: 'Standup in 8 min' } })
})

test.each([
  [2, 'evening', 'moon'],
  [7, 'morning', 'sunrise'],
  [14, 'day', 'sun'],
  [19, 'evening', 'sunset'],
  [21, 'evening', 'moon'],
] as const)('at %i:00 in the %s the icon is %s', (hour, phase, glyph) =>
  expect(sidebarGlyph(new Date(2026, 2, 5, hour), phase)).toBe(glyph),
)
