import { applyCalendarPrefs, atMinutes, dayKey } from '@/dates/dates.ts'
import { beforeEach, describe, expect, it, onTestFinished, test } from 'vitest'
import { describeInZones } from '../../tests/timeZones.ts'
import type { HabitLogKind } from './habit.ts'
import {
  habitCueLine,
  habitHeatmap,
  habitLogsByDay,
  habitStats,
  type HabitForStats,
  intentionSentence,
  isScheduledOn,
  parseSchedule,
  type ScheduleFields,
  scheduleLabel,
  usualTimeOfDay,
  weakestWeekday,
} from './habitRules.ts'

// Half past midnight on a Wednesday soon after the clocks went forward: days counted in hours would slip by one.
const wednesday = () => new Date(2026, 3, 8, 0, 30)
let now = wednesday()
const daysAgo = (days: number, minutes = 12 * 60) =>
  atMinutes(new Date(now.getFullYear(), now.getMonth(), now.getDate() - days), minutes)

const kinds: Readonly<Record<string, HabitLogKind>> = { d: 'done', m: 'more', r: 'skip' }

/** One letter a day, the last one today: d done, m more, r rest, "-" nothing. */
function habitOf(days: string, fields: Partial<HabitForStats> = {}): HabitForStats {
  const logs = [...days].flatMap((letter, index) => {
    const kind = kinds[letter]
    const date = daysAgo(days.length - 1 - index)
    const log = { id: String(index), habit_id: 'h', completed_at: date.toISOString(), day: dayKey(date) }
    return kind ? [{ ...log, kind }] : []
  })
  return { title: 'Read', created_at: daysAgo(days.length - 1, 8 * 60).toISOString(), logs, ...fields }
}

const unit = 1 / 66

beforeEach(() => {
  now = wednesday()
})

describeInZones(['America/New_York', 'Europe/Berlin', 'Asia/Kolkata', 'Pacific/Auckland'], () => {
  it.each([
    ['made today', '-', { streak: 0, best: 0, strength: 0, missedLast: false, dueToday: true, rate30: null }],
    ['made last night', '--', { strength: 0, missedLast: false, dueToday: true }],
    ['the day on which it was made is due', '-dd-', { streak: 2, rate30: 2 / 3 }],
    ['one miss is forgiven', 'dd-d', { streak: 3, best: 3, missedLast: true }],
    ['two misses end the streak', 'd---', { streak: 0, best: 1, broken: true, missedLast: false }],
    ['a rest day does not part two misses', 'd-r--', { streak: 0, broken: true }],
    ['yesterday missed', 'd--', { streak: 1, missedLast: true, broken: false }],
    ['today is no miss yet', 'dd-', { streak: 2, missedLast: false }],
    ['practice becomes automatic', 'd'.repeat(66), { streak: 66, strength: 1 }],
    ['doing more gets there sooner', 'm'.repeat(44), { strength: 1 }],
    ['rest days are no due days', 'rrrd-d', { rate30: null }],
    ['the share of the last days', 'd-dd-', { rate30: 0.75 }],
  ] as const)('daily: %s', (_name, days, expected) => {
    const stats = habitStats(habitOf(days), now)
    for (const [key, value] of Object.entries(expected)) {
      if (typeof value === 'number') expect(stats[key as 'streak'], key).toBeCloseTo(value)
      else expect(stats[key as 'streak'], key).toBe(value)
    }
  })

  test('an earlier log moves the start back', () => {
    const habit = habitOf('ddd', { created_at: now.toISOString() })
    expect(habitStats(habit, now)).toMatchObject({ streak: 3, totalDone: 3 })
  })

  test('a check-in off the schedule makes stronger and leaves the streak alone', () => {
    // Monday, Tuesday, Wednesday: only Monday and Wednesday are scheduled.
    const stats = habitStats(habitOf('ddd', { schedule_type: 'weekdays', schedule_days: '1,3' }), now)
    expect(stats).toMatchObject({ streak: 2, totalDone: 3, week: { done: 3, target: 2 } })
    expect(stats.strength).toBeCloseTo(2.5 * (7 / (66 * 2)))
  })

  test('the heat map', () => {
    const map = habitHeatmap(habitOf('dr-m-'), 2, now)
    expect(map.map((week) => week.map((cell) => cell.state))).toEqual([
      ['before', 'before', 'before', 'before', 'before', 'done', 'skip'],
      ['miss', 'more', 'off', 'future', 'future', 'future', 'future'],
    ])
    expect(map[1]![2]!.key).toBe('2026-04-08')
    expect(
      habitHeatmap(habitOf('-d'), 1, now)[0]!
        .map((cell) => cell.state)
        .slice(0, 3),
    ).toEqual(['before', 'miss', 'done'])
  })

  test('a log without a day takes the local day of its time', () => {
    const logs = [
      { completed_at: new Date(2026, 3, 7, 23, 50).toISOString(), kind: null, day: null },
      { completed_at: new Date(2026, 3, 7, 0, 5).toISOString(), kind: 'skip' as const, day: '' },
      { completed_at: 'never', kind: 'done' as const, day: null },
    ]
    expect([...habitLogsByDay({ logs })]).toEqual([['2026-04-07', 'done']])
  })
})

describe('weekly habits', () => {
  // Monday three weeks back to today, a Wednesday.
  const weekly = (...weeks: string[]) =>
    habitOf(weeks.join(''), { schedule_type: 'weekly', weekly_target: 3 })
  const weekUnit = 7 / (66 * 3)

  it.each([
    ['met', ['ddd----', '---'], { streak: 1, strength: 3 * weekUnit, dueToday: true }],
    ['rest days lower the need', ['rrr----', '---'], { streak: 1, strength: 0 }],
    ['one week short', ['ddd----', 'd------', '---'], { streak: 1, strength: 0 }],
    ['two weeks short', ['ddd----', 'd------', '-------', '---'], { streak: 0, best: 1 }],
    ['this week is not judged yet', ['ddd----', 'd--'], { streak: 1, strength: 4 * weekUnit }],
    ['met earlier this week', ['dd-d---', 'dd-'], { dueToday: true, missedLast: false, rate30: null }],
  ] as const)('%s', (_name, weeks, expected) => {
    const stats = habitStats(weekly(...weeks), now)
    for (const [key, value] of Object.entries(expected)) {
      if (typeof value === 'number') expect(stats[key as 'streak'], key).toBeCloseTo(value)
      else expect(stats[key as 'streak'], key).toBe(value)
    }
  })

  it('is due again only until its target is met, but stays on the day of a check-in', () => {
    const target = { schedule_type: 'weekly', weekly_target: 2 }
    expect(habitStats(habitOf('dd-', target), now).dueToday).toBe(false)
    expect(habitStats(habitOf('ddd', target), now).dueToday).toBe(true)
  })
})

describe('a paused habit', () => {
  const paused = (days: string, pausedAt: Date, fields: Partial<HabitForStats> = {}) =>
    habitOf(days, { status: 'paused', paused_at: pausedAt.toISOString(), ...fields })

  it('keeps its streak and strength, also from the unlogged day of the pause on', () => {
    // Paused in the evening: half past midnight of that day lies before the moment of the pause.
    const stats = habitStats(paused('ddd----', daysAgo(3, 20 * 60)), now)
    expect(stats).toMatchObject({ streak: 3, missedLast: false, broken: false, dueToday: false, rate30: 1 })
    expect(stats.strength).toBeCloseTo(3 * unit)
  })

  it('still counts check-ins made during the pause', () => {
    expect(habitStats(paused('ddd-d', daysAgo(2, 0)), now)).toMatchObject({ streak: 2, totalDone: 4 })
  })

  it('shows no misses on the map', () => {
    const states = habitHeatmap(paused('d---', daysAgo(2, 20 * 60)), 1, now)[0]!.map((cell) => cell.state)
    expect(states.slice(0, 3)).toEqual(['off', 'off', 'off'])
  })
})

test.each<[ScheduleFields, string, number]>([
  [{}, 'Every day', 7],
  [{ schedule_type: 'weekdays', schedule_days: '' }, 'Every day', 7],
  [{ schedule_type: 'weekdays', schedule_days: '5,1,2,4,3' }, 'Weekdays', 5],
  [{ schedule_type: 'weekdays', schedule_days: '6,0' }, 'Weekends', 2],
  [{ schedule_type: 'weekdays', schedule_days: '5,1' }, 'Mon · Fri', 2],
  [{ schedule_type: 'weekly', weekly_target: 0 }, '3× a week', 3],
  [{ schedule_type: 'weekly', weekly_target: 9 }, '7× a week', 7],
])('schedule %o', (habit, label, target) => {
  expect(scheduleLabel(habit)).toBe(label)
  expect(parseSchedule(habit).target).toBe(target)
  expect(isScheduledOn(habit, new Date(2026, 3, 6))).toBe(
    habit.schedule_type !== 'weekly' && label !== 'Weekends',
  )
})

test.each([
  [
    { title: 'Read', cue: 'Make coffee', place: 'at my desk' },
    'After I make coffee, I will read at my desk.',
  ],
  [{ title: 'Read', cue: 'I turn off the news' }, 'After I turn off the news, I will read.'],
  [{ title: 'Read', cue: 'after dinner' }, 'After dinner, I will read.'],
  [
    { tiny_version: 'Stretch', cue: 'Scroll', cue_type: 'urge' },
    'When I feel the urge to scroll, I will stretch instead.',
  ],
  [{ title: 'TV off', cue: '9 PM', cue_type: 'time' }, 'At 9 PM, I will TV off.'],
  [{ title: ' Walk ' }, 'I will walk.'],
  [{}, ''],
])('the plan of %o', (habit, sentence) => {
  expect(intentionSentence(habit)).toBe(sentence)
})

test('a kept time is read on the clock of the user', () => {
  applyCalendarPrefs({ timeFormat: '24' })
  onTestFinished(() => applyCalendarPrefs())
  expect(habitCueLine({ cue: '7:05 PM', cue_type: 'time' })).toBe('At 19:05')
  expect(habitCueLine({ cue: 'dawn', cue_type: 'time' })).toBe('At dawn')
})

test('the weakest weekday needs samples and a low rate; a tie goes to the earlier one', () => {
  const week = 'dd-d-dd' // Wednesdays and Fridays are missed: the pattern starts on a Monday.
  expect(weakestWeekday(habitOf(`${week.repeat(3)}ddd`), now)).toEqual({ label: 'Wednesdays', rate: 0 })
  expect(weakestWeekday(habitOf(`${week.repeat(2)}ddd`), now)).toBeNull()
  expect(weakestWeekday(habitOf('d'.repeat(40)), now)).toBeNull()
})

test.each([
  [[8, 9, 13, 14], null],
  [[8, 9, 13, 14, 18], 'morning'],
  [[8, 12, 16, 17, 20], 'afternoon'],
  [[8, 17, 18, 19, 20], 'evening'],
])('check-ins at the hours %o are made in the %s', (hours, expected) => {
  const logs = hours.map((hour, index) => ({
    completed_at: new Date(2026, 3, index + 1, hour).toISOString(),
  }))
  expect(usualTimeOfDay(logs)).toBe(expected)
})
