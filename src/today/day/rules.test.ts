import { expect, test } from 'vitest'
import type { HabitWithStats } from '@/habits/habit.ts'
import { testTask } from '@/tasks/testTask.ts'
import { moveSection, normalizeSectionOrder } from './sections.ts'
import { buildShowUpWeek } from './showUpWeek.ts'
import { habitsDueToday, suggestTasksForToday } from './suggestions.ts'
import { greetingFor, startsInLabel } from './words.ts'

const now = new Date(2026, 2, 11, 10)

test('the most pressing tasks are suggested, a head start for what matters more', () => {
  const due = (days: number) => new Date(2026, 2, 11 + days, 12).toISOString()
  const tasks = [
    testTask({ id: 'no date' }),
    testTask({ id: 'high, in 3 days', priority: 2, due_at: due(3) }),
    testTask({ id: 'high, no date', priority: 2 }),
    testTask({ id: 'overdue', due_at: due(-9) }),
    testTask({ id: 'high, today', priority: 2, due_at: due(0) }),
    testTask({ id: 'picked', focus_date: '2026-03-11' }),
    testTask({ id: 'done', status: 'completed' }),
    testTask({ id: 'in a year', due_at: due(365) }),
  ]
  expect(suggestTasksForToday(tasks, now).map(({ id }) => id)).toEqual([
    'high, today',
    'high, in 3 days',
    'overdue',
    'high, no date',
    'no date',
  ])
})

test('a weekly habit is due until its week is full, and stays for the day on which it is checked in', () => {
  const weekly = (id: string, done: number, completedToday = false, time_of_day = 'anytime') =>
    ({
      id,
      status: 'active',
      schedule_type: 'weekly',
      time_of_day,
      completedToday,
      stats: { dueToday: false, week: { done, target: 3 } },
    }) as HabitWithStats
  const habits = [weekly('full', 3), weekly('today', 3, true), weekly('open', 2, false, 'morning')]
  expect(habitsDueToday(habits).map(({ id }) => id)).toEqual(['open', 'today'])
})

test('a rest day, a day without minutes and one that lies ahead are no days on which one showed up', () => {
  const week = buildShowUpWeek({
    now,
    focusHistory: [
      { date: '2026-03-09', minutes: 0 },
      { date: '2026-03-08', minutes: 25 },
    ],
    completions: [{ completed_at: new Date(2026, 2, 11, 8).toISOString() }],
    habits: [
      {
        logs: [
          { day: '2026-03-10', kind: 'skip' },
          { day: '2026-03-12', kind: 'done' },
        ],
      },
    ],
  })
  expect(week).toMatchObject({ count: 1, elapsed: 3 })
  expect(week.days[2]).toMatchObject({ long: 'Wednesday', label: 'W', showed: true, isToday: true })
  expect(buildShowUpWeek({ now, weekStartsOn: 0 }).days[0]?.long).toBe('Sunday')
})

test('an order that another version saved keeps what is known and gets the rest', () => {
  const order = normalizeSectionOrder(['notes', 'notes', 'weather'])
  expect(order).toEqual(['notes', 'tasks', 'habits', 'dailyProgress', 'goals', 'dailyArticle'])
  expect(normalizeSectionOrder('notes')[0]).toBe('tasks')
  expect(moveSection(order, 'notes', -1)).toEqual(order)
  expect(moveSection(order, 'notes', 1).slice(0, 2)).toEqual(['tasks', 'notes'])
})

test.each([
  [0, 'now'],
  [59, 'in 59 min'],
  [60, 'in 1h'],
  [75, 'in 1h 15m'],
])('%i minutes until a start is "%s"', (minutes, words) => {
  expect(startsInLabel(minutes)).toBe(words)
})

test('the greeting turns at four, at noon and at six', () => {
  const hours = [3, 4, 12, 18]
  expect(hours.map((hour) => greetingFor(new Date(2026, 2, 11, hour)))).toEqual([
    'Still up',
    'Good morning',
    'Good afternoon',
    'Good evening',
  ])
})
