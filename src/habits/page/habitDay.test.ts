/*
 * Pins the wording of the day's summary, the grouping of habits and the labels that depend on the
 * date. The dates are fixed, so the results do not change with the day of the run.
 */
import { expect, test } from 'vitest'
import type { HabitWithStats } from '../habit.ts'
import { habitDay, habitsGreeting, nextScheduledLabel, todayLines } from './habitDay.ts'

/**
 * Builds just the fields these tests need and casts the rest away. A skip has a kind but does not
 * count as completed.
 */
const habit = (todayKind: string | null, dueToday = true) =>
  ({
    id: String(Math.random()),
    status: 'active',
    stats: { todayKind, dueToday },
    completedToday: todayKind === 'done' || todayKind === 'more',
  }) as HabitWithStats

test.each([
  [[], ['Nothing due today. Enjoy the rest.']],
  [[habit('skip'), habit('done')], ["Done. That's who you are now."]],
  [
    [habit('more'), habit(null)],
    ['1 of 2 done', 'One to go. Even the two-minute version counts.'],
  ],
  [
    [habit(null), habit(null)],
    ['0 of 2 done', 'Start with the easiest one.'],
  ],
  [[habit(null, false)], ['Nothing due today. Enjoy the rest.']],
])('today reads %#', (habits, lines) => {
  // Skipping one habit and doing the other reads as a finished day, not as 1 of 2.
  expect(todayLines(habitDay(habits, habits))).toEqual(lines)
})

test('a habit that was checked in on a free day stands with those of today', () => {
  const habits = [habit('done', false), habit(null, false)]
  const day = habitDay(habits, habits)
  expect([day.groups.length, day.notToday.length]).toEqual([1, 1])
})

test('greetings and the next day', () => {
  // Months count from 0, so 5 is June. 1 June 2026 is also a Monday, which shows that the month's
  // greeting wins.
  expect(habitsGreeting(new Date(2026, 5, 1))).toBe('A new month. June is a fresh start.')
  expect(habitsGreeting(new Date(2026, 5, 8))).toBe('Monday: a fresh start for the week.')
  const friday = new Date(2026, 5, 5)
  const sundays = { schedule_type: 'weekdays', schedule_days: '0' } as HabitWithStats
  expect(nextScheduledLabel(sundays, friday)).toBe('Next: Sun')
  // A weekly habit has no fixed day to name.
  expect(nextScheduledLabel({ schedule_type: 'weekly' } as HabitWithStats, friday)).toBeNull()
})
