/*
 * Follows a person's history from stored rows to the figures, shades and short texts shown for it.
 * The first test writes rows into a page database and reads them back through
 * activityHistory.load, so the SQL runs too. The others hand plain objects to the functions of
 * year.ts and insights.ts. Days are built from local time, and the year tests pass a fixed "now",
 * so the expected day keys do not move with the calendar.
 */
import { subDays } from 'date-fns'
import { expect, test } from 'vitest'
import { dayKey } from '@/dates/dates.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { activityHistory } from './historyService.ts'
import { bestWeekday, focusWindow, habitIdentities, minutesText, steadiestHabit } from './insights.ts'
import { activityLevel, monthMarks, yearDays } from './year.ts'

/**
 * A date and time without a zone is read as local time, so the ISO text names a chosen local
 * moment and the expected days do not hinge on the machine's zone.
 */
const local = (day: string, time: string): string => new Date(`${day}T${time}`).toISOString()

test('everything that was done counts once, on its own day', async () => {
  const { store } = await openPageDatabase()
  // This load also fills what unlessChanged keeps, so the second load passes only if the inserts
  // below make it count again.
  expect(await activityHistory.load()).toMatchObject({
    firstDay: null,
    totals: { daysActive: 0, diaryDays: 0 },
  })

  const add = (table: string, ...rows: readonly Record<string, string | number | null>[]) => {
    // Ids are unique only within one call: a second call for the same table would start again at
    // 0.
    for (const [index, row] of rows.entries()) store._insertRow(table, { id: `${table}${index}`, ...row })
  }
  // The unreadable start has no day and no hour, so its 25 minutes reach only the total of 75. The
  // break is counted nowhere.
  add(
    'pomodoro_sessions',
    { type: 'focus', start_at: local('2026-03-01', '23:30'), duration_minutes: 50 },
    { type: 'focus', start_at: 'unreadable', duration_minutes: 25 },
    { type: 'shortBreak', start_at: local('2026-03-01', '12:00'), duration_minutes: 5 },
  )
  // Without a day of its own the first log falls on March 2, by its time; the second keeps March
  // 1. A kind of null still counts, a skip does not.
  const habit = { habit_id: 'h', completed_at: local('2026-03-02', '00:10') }
  add(
    'habit_logs',
    { ...habit, day: null, kind: null },
    { ...habit, day: '2026-03-01', kind: 'done' },
    { ...habit, kind: 'skip' },
  )
  const step = { goal_id: 'g', title: 's', done: 1, done_at: local('2026-03-03', '09:00') }
  // The step ticked by a friend and the shared goal are both left out, so each total is 1.
  add('goal_steps', step, { ...step, done_by: 'a friend' })
  add('goals', { title: 'g', status: 'achieved' }, { title: 's', status: 'achieved', shared_id: 's' })
  // Two entries on one day give a diary count of 2 but a single diary day.
  add('diary_entries', { entry_date: '2026-03-05' }, { entry_date: '2026-03-05' })
  add('tasks', { title: 't', created_at: local('2026-02-27', '08:00') })

  const { byDay, hours, firstDay, totals } = await activityHistory.load()
  const none = { focus: 0, tasks: 0, habits: 0, diary: 0, steps: 0 }
  expect(Object.fromEntries(byDay)).toEqual({
    '2026-03-01': { ...none, focus: 50, habits: 1 },
    '2026-03-02': { ...none, habits: 1 },
    '2026-03-03': { ...none, steps: 1 },
    '2026-03-05': { ...none, diary: 2 },
  })
  expect(hours).toEqual([{ hour: 23, sessions: 1, minutes: 50 }])
  expect(firstDay).toBe('2026-02-27')
  expect(totals).toEqual({
    daysActive: 4,
    focusMinutes: 75,
    tasksDone: 0,
    habitCheckins: 2,
    goalsAchieved: 1,
    stepsDone: 1,
    diaryDays: 1,
  })
})

test('the year ends today, and its first label gives way to the second', () => {
  const now = new Date(2027, 0, 19, 23, 59)
  const days = yearDays(new Map([['2027-01-19', { focus: 0, tasks: 0, habits: 0, diary: 1, steps: 0 }]]), now)
  expect([days.length, days[0]?.key, days.at(-1)?.key, days.at(-1)?.active]).toEqual([
    365,
    '2026-01-20',
    '2027-01-19',
    true,
  ])
  // January 20 is index 0 and February 1 is index 12, closer than the least gap of 18, so "Jan" is
  // dropped.
  expect(monthMarks(days)[0]).toEqual({ label: 'Feb', index: 12 })
})

test.each([
  ['focus', 29, 1],
  ['focus', 30, 2],
  ['focus', 180, 4],
  ['tasks', 4, 3],
  ['habits', 0, 0],
  ['diary', 1, 3],
] as const)('%s %i has the shade %i', (kind, value, level) => {
  expect(activityLevel(kind, value)).toBe(level)
})

test('an insight is only told when there is one', () => {
  const at = (hour: number, sessions: number, minutes: number) => ({ hour, sessions, minutes })
  expect(focusWindow([at(9, 4, 240)])).toBeNull()
  expect(focusWindow([at(9, 5, 119)])).toBeNull()
  // The window may cross midnight: 100 + 100 of 250 minutes is 80 percent.
  expect(focusWindow([at(23, 3, 100), at(0, 3, 100), at(9, 1, 50)])).toEqual({
    from: '11 pm',
    to: '1 am',
    share: 80,
  })

  const now = new Date(2026, 2, 1, 12)
  const done = { focus: 1, tasks: 0, habits: 0, diary: 0, steps: 0 }
  const yearOf = (ago: readonly number[]) =>
    yearDays(new Map(ago.map((days) => [dayKey(subDays(now, days)), done])), now)
  // Fourteen days in a row hold each weekday twice, below the bar of 2.5. Days 14 and 21 ago add
  // two Sundays: 4 against a bar of about 2.9.
  const fortnight = Array.from({ length: 14 }, (_, ago) => ago)
  expect(bestWeekday(yearOf(fortnight))).toBeNull()
  expect(bestWeekday(yearOf([...fortnight, 14, 21]))).toEqual({ label: 'Sundays', days: 4 })

  const habit = (title: string, rate30: number | null, totalDone = 10) => ({
    title,
    stats: { rate30, totalDone },
  })
  // Each of these misses one condition: the rate, the number of times done, or having a rate at
  // all.
  expect(steadiestHabit([habit('a', 0.59), habit('b', 1, 9), habit('c', null)])).toBeNull()
  expect(steadiestHabit([habit('a', 0.6), habit('b', 0.9)])).toEqual({ title: 'b', emoji: null, rate: 90 })
})

test('identities stand once, durations are short', () => {
  const identity = (text: string, status = 'active') => ({ status, identity: text })
  expect(
    habitIdentities([identity(' A reader '), identity('A reader'), identity(' '), identity('x', 'paused')]),
  ).toEqual(['A reader'])
  expect([59, 60, 125, 6000].map(minutesText)).toEqual(['59m', '1h', '2.1h', '100h'])
})
