import { dayKey } from '@/dates/dates.ts'
import { expect, it, test } from 'vitest'
import { describeInZones } from '../../../tests/timeZones.ts'
import { activeDays, bestShowUpStreak, showUpStreak } from './activeDays.ts'
import { momentumStats, type MomentumOptions, type MomentumRows } from './momentumStats.ts'

// A Thursday soon after the clocks went forward: days counted in hours would slip by one.
const day = (offset: number, hour = 12, minute = 0) => new Date(2026, 3, 9 + offset, hour, minute)
const key = (offset: number) => dayKey(day(offset))
const at = (offset: number, hour = 12, minute = 0) => day(offset, hour, minute).toISOString()

const done = (id: string, completed_at: string, fields = {}) => ({
  id: `done-${id}-${completed_at}`,
  task_id: id,
  priority: 0,
  was_focus: 0,
  completed_at,
  ...fields,
})
const focus = (start_at: string | null, duration_minutes: number, fields = {}) => ({
  start_at,
  end_at: null,
  duration_minutes,
  interrupted: 0,
  ...fields,
})
const checkIn = (habit_id: string, offset: number, kind: 'done' | 'skip' = 'done') => ({
  habit_id,
  day: key(offset),
  kind,
  completed_at: at(offset),
})
const habit = (id: string, fields = {}) => ({
  id,
  status: 'active',
  schedule_type: 'daily',
  created_at: at(-30),
  ...fields,
})
const practice = (kind: string, created_at: string, seconds = 60) => ({ kind, created_at, seconds })

const nothing: MomentumRows = {
  completions: [],
  tasks: [],
  sessions: [],
  habitLogs: [],
  habits: [],
  goals: [],
  steps: [],
  diaryDays: [],
  wellness: [],
  notes: [],
  events: [],
  plants: 0,
  roomPlaced: 0,
  restarts: 0,
  openSteps: 0,
}
const statsOf = (rows: Partial<MomentumRows>, options: MomentumOptions = {}) =>
  momentumStats({ ...nothing, ...rows }, { now: day(0), ...options })

describeInZones(['UTC', 'America/New_York', 'Europe/Berlin', 'Pacific/Auckland'], () => {
  it('counts showing up, and lets a freeze bridge a day without counting it', () => {
    const rows = [
      [done('a', at(-6, 23, 59))],
      [focus(at(-5, 0, 1), 5), focus(at(-4), 4), focus(null, 60)],
      [checkIn('h', -3), checkIn('h', -2, 'skip')],
    ] as const
    const days = activeDays(...rows)
    expect(days).toEqual([key(-6), key(-5), key(-3)])

    expect(showUpStreak(days, [], day(-5, 23))).toBe(2)
    expect(showUpStreak(days, [], day(-4, 0))).toBe(2)
    expect(showUpStreak(days, [], day(-2))).toBe(1)
    expect(showUpStreak(days, [key(-4)], day(-2))).toBe(3)
    expect(showUpStreak(days, [key(-4)], day(-1))).toBe(0)
    expect(bestShowUpStreak(days)).toBe(2)
    expect(bestShowUpStreak(days, [key(-4), key(-9)])).toBe(3)
    expect(bestShowUpStreak([])).toBe(0)
  })

  it('looks back over the weeks', () => {
    const wholeWeek = [-10, -9, -8, -7, -6, -5, -4].map((offset) => done('t', at(offset)))
    const { stats, week } = statsOf({ completions: [...wholeWeek, done('u', at(-3)), done('v', at(0))] })
    expect(stats).toMatchObject({ fullWeeks: 1, firstWeekDays: 7, activeDayCount: 9, tasksDone: 3 })
    expect(week).toMatchObject({ showUpDays: 2, tasksDone: 2 })
  })
})

test('an empty history is all zeroes and offers only the quests that need nothing', () => {
  const { stats, today, week, caps } = statsOf({})
  const numbers = [...Object.values(stats).flat(), ...Object.values(today), ...Object.values(week)]
  expect(new Set(numbers)).toEqual(new Set([0]))
  expect(caps).toEqual({ habitDue: false, habits2: false, perfectWeek: false, goalsOpen: false })
})

test('a task finished twice is one task; its priority and its pick count each time', () => {
  const picked = { priority: 2, was_focus: 1 }
  const completions = [done('a', at(0, 4), picked), done('a', at(0, 8, 59), picked), done('b', at(0, 9))]
  const { stats, today } = statsOf({ completions })
  expect(stats).toMatchObject({ tasksDone: 2, earlyTasks: 2, planDays: 1, bestDayTasks: 2 })
  expect(today).toMatchObject({ tasksDone: 2, highTasksDone: 2, focusTaskDone: 2 })
})

test('a full session may be interrupted for a quest, not for a badge', () => {
  const sessions = [focus(at(0, 9, 59), 30, { interrupted: 1 }), focus(at(0, 10), 25), focus(null, 90)]
  const { stats, today } = statsOf({ sessions })
  expect(stats).toMatchObject({ fullSessions: 1, focusSessions: 2, focusMinutes: 145, longestSession: 90 })
  expect(today).toMatchObject({ fullSessions: 2, earlySessions: 1, focusMinutes: 55, longestSession: 30 })
})

test('only a moving break after the first focus of the day is a real one', () => {
  const sessions = [focus(at(0, 12), 25), focus(at(0, 8), 4)]
  const wellness = [
    practice('walk', at(0, 12, 24)),
    practice('walk', at(0, 12, 25)),
    practice('box', at(0, 13), 59),
    practice('walk', at(-1, 13)),
  ]
  const { stats, today } = statsOf({ sessions, wellness })
  expect(today).toMatchObject({ wellness: 3, breakAfter: 1 })
  expect(stats).toMatchObject({ wellnessCount: 4, wellnessKinds: 2, wellnessMinutes: 3 })
})

test('a perfect day needs two habits that were due, and every one of them', () => {
  const two = [habit('a'), habit('b', { created_at: at(-1) })]
  const others = [habit('weekly', { schedule_type: 'weekly' }), habit('paused', { status: 'paused' })]
  // Three days ago only the first one existed.
  const habitLogs = [checkIn('a', -3), checkIn('a', -1), checkIn('b', -1), checkIn('a', 0)]
  const perfect = (rows: Partial<MomentumRows>) => {
    const { stats, today, week } = statsOf(rows)
    return [stats.perfectDays, week.perfectDays, today.habitsAllDone]
  }
  expect(perfect({ habits: [...two, ...others], habitLogs })).toEqual([1, 1, 0])
  expect(perfect({ habits: [...two, ...others], habitLogs: [...habitLogs, checkIn('b', 0)] })).toEqual([
    2, 2, 1,
  ])
  expect(perfect({ habits: [habit('a')], habitLogs })).toEqual([0, 0, 1])
})

test.each([
  ['two a day', {}, { habitDue: true, perfectWeek: true }],
  ['weekly ones', { schedule_type: 'weekly' }, { habitDue: false, perfectWeek: false }],
  [
    'two on Mondays',
    { schedule_type: 'weekdays', schedule_days: '1' },
    { habitDue: false, perfectWeek: false },
  ],
])('with two habits, %s, only quests are offered that can be done', (_, fields, caps) => {
  const habits = [habit('a', fields), habit('b', fields)]
  expect(statsOf({ habits }).caps).toEqual({ habits2: true, goalsOpen: false, ...caps })
})

test('a day that was closed in its evening says nothing of the next one, whose quest is offered from midnight on', () => {
  const closedAt = (now: Date) => statsOf({}, { now, closedDays: [key(-1)] }).today.closedToday
  expect([closedAt(day(-1, 22)), closedAt(day(0, 0, 30)), closedAt(day(0, 4))]).toEqual([1, 0, 0])
})

test('winter and the new year count in any year', () => {
  const winter = [new Date(2024, 11, 31, 23), new Date(2025, 0, 1, 1), new Date(2025, 11, 1)]
  const sessions = winter.map((date) => focus(date.toISOString(), 20))
  expect(statsOf({ sessions }).stats).toMatchObject({ decemberDays: 2, decemberFocus: 40, newYearDay: 1 })
})
