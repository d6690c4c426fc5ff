import { addDays } from 'date-fns'
import { expect, test } from 'vitest'
import { toDateTimeInputValue } from '@/dates/dates.ts'
import type { Goal, GoalPhase } from '@/goals/goal.ts'
import type { Habit, HabitLog } from '@/habits/habit.ts'
import { testTask } from '@/tasks/testTask.ts'
import type { FocusSessionRow, OpenStep } from '../calendarService.ts'
import { buildCalendarDays, type CalendarDayMaps, type CalendarSources } from './dayModel.ts'
import {
  busyIntervals,
  lateTasks,
  nearestGoal,
  nextUp,
  openTasks,
  placeRocks,
  showPlanPrompt,
  weekPlanCandidates,
} from '../planning/planLists.ts'
import { testEvent, testRest } from './testEvent.ts'

// Thursday.
const now = new Date('2026-03-05T12:00')
const iso = (time: string) => new Date(time).toISOString()

const goal = (id: string, fields: Partial<Goal> = {}) =>
  ({ id, title: id, status: 'active', ...fields }) as Goal
const milestone = (id: string, goalId: string, deadline: string) =>
  ({
    id,
    goal_id: goalId,
    title: id,
    deadline: iso(deadline),
    status: 'pending',
    order_index: 0,
  }) as GoalPhase
const step = (id: string, fields: Partial<OpenStep> = {}) =>
  ({ id, goal_id: 'run', title: id, done: 0, task_id: null, goal_title: 'Run', ...fields }) as OpenStep
const habit = (id: string, fields: Partial<Habit>, logs: Partial<HabitLog>[] = []) =>
  ({ id, title: id, created_at: null, schedule_type: 'daily', logs, ...fields }) as Habit
const session = (id: string, duration_minutes: number) =>
  ({ id, start_at: iso('2026-03-05T09:00'), duration_minutes }) as FocusSessionRow

function week(sources: Partial<CalendarSources>, from = '2026-03-02T00:00'): CalendarDayMaps {
  return buildCalendarDays({
    tasks: [],
    events: [],
    milestones: [],
    datedSteps: [],
    sessions: [],
    rest: [],
    habits: [],
    goals: [],
    days: Array.from({ length: 7 }, (_, index) => addDays(new Date(from), index)),
    now,
    ...sources,
  })
}
const chips = (maps: CalendarDayMaps, day: string) =>
  maps.allDayByDay.get(day)?.map((item) => `${item.kind} ${item.title}`)

test('a deadline has a chip unless its task is done or planned on that day', () => {
  const due_at = iso('2026-03-05T08:00')
  const tasks = [
    testTask({ title: 'same day', due_at, planned_start: iso('2026-03-05T15:00') }),
    testTask({ title: 'other day', due_at, planned_start: iso('2026-03-04T15:00'), planned_minutes: 45 }),
    testTask({ title: 'done', due_at, planned_start: iso('2026-03-04T10:00'), status: 'completed' }),
    testTask({ title: 'yesterday', due_at: iso('2026-03-04T08:00') }),
  ]
  const maps = week({ tasks })
  expect(chips(maps, '2026-03-05')).toEqual(['due other day'])
  expect(maps.allDayByDay.get('2026-03-05')?.[0]).toMatchObject({ color: 'coral', late: false })
  expect(maps.allDayByDay.get('2026-03-04')?.[0]).toMatchObject({
    color: 'amber',
    late: true,
    tooltip: 'Needs a new date: yesterday. Drag it onto a time.',
  })
  expect(maps.timedByDay.get('2026-03-04')?.map((item) => [item.title, item.done])).toEqual([
    ['done', true],
    ['other day', false],
  ])
  expect(maps.loadByDay.get('2026-03-04')).toMatchObject({ planned: 75, available: 540 })
})

test('all-day things stand in a fixed order, goals by their state', () => {
  const deadline = iso('2026-03-06T12:00')
  const maps = week({
    goals: [
      goal('run', { deadline }),
      goal('old', { deadline, status: 'achieved' }),
      goal('some', { deadline, status: 'someday' }),
    ],
    milestones: [
      milestone('5 km', 'run', '2026-03-06T12:00'),
      milestone('hidden', 'old', '2026-03-06T12:00'),
      milestone('dream', 'some', '2026-03-06T12:00'),
    ],
    datedSteps: [step('shoes', { due_at: deadline }), step('sent', { due_at: deadline, task_id: 't' })],
    events: [
      testEvent({ title: 'B', start_at: '2026-03-06T00:00', all_day: 1 }),
      testEvent({ title: 'Timed', start_at: '2026-03-06T10:00', repeat: 'weekly' }),
    ],
    tasks: [testTask({ title: 'tax', due_at: deadline })],
    habits: [habit('walk', {})],
  })
  expect(chips(maps, '2026-03-06')).toEqual([
    'target run',
    'milestone 5 km',
    'milestone dream',
    'due tax',
    'step shoes',
    'event B',
    'habits Habits',
  ])
  expect(maps.timedByDay.get('2026-03-06')).toMatchObject([
    { title: 'Timed', recurring: true, movable: false },
  ])
})

test('a day shows the habits that existed and were due or done', () => {
  const habits = [
    habit('daily', { created_at: iso('2026-03-04T15:00') }, [{ day: '2026-03-05', kind: null }]),
    habit('weekly', { schedule_type: 'weekly' }, [{ day: '2026-03-03', kind: 'more' }]),
    habit('thursdays', { schedule_type: 'weekdays', schedule_days: '4' }, [
      { day: '2026-03-05', kind: 'skip' },
    ]),
  ]
  const maps = week({ habits })
  const label = (day: string) => {
    const item = maps.allDayByDay.get(day)?.[0]
    return item && [item.label, item.short, item.tooltip, item.done]
  }
  expect(label('2026-03-02')).toBeUndefined()
  expect(label('2026-03-03')).toEqual(['1 of 1 habit', '1/1', 'Habits: 1 of 1 done', true])
  expect(label('2026-03-05')).toEqual(['1 of 2 habits', '1/2', 'Habits: 1 of 2 done', false])
  expect(label('2026-03-06')).toEqual(['1 habit', '0/1', '1 habit scheduled', false])
})

test('short focus sessions are left out, and a layer that is off hides its source', () => {
  const sources = {
    sessions: [session('short', 4), session('long', 5)],
    tasks: [testTask({ due_at: iso('2026-03-06T08:00') })],
  }
  expect(
    week(sources)
      .sessionsByDay.get('2026-03-05')
      ?.map((bar) => bar.id),
  ).toEqual(['long'])
  const off = week({ ...sources, layers: { focus: false, tasks: false } })
  expect([off.sessionsByDay.size, off.allDayByDay.size]).toEqual([0, 0])
})

test('a holiday takes the place of the new week, never of the new month', () => {
  const easter = week({}, '2026-04-06T00:00')
  expect([easter.holidaysByDay.get('2026-04-06'), easter.freshByDay.get('2026-04-06')]).toEqual([
    'Easter Monday',
    undefined,
  ])
  expect(week({ layers: { holidays: false } }, '2026-04-06T00:00').freshByDay.get('2026-04-06')).toBe(
    'New week',
  )
  const may = week({}, '2026-05-01T00:00')
  expect([may.holidaysByDay.has('2026-05-01'), may.freshByDay.get('2026-05-01')]).toEqual([true, 'New month'])
})

test('tasks are late from the next day on, and open with picks of today first', () => {
  const tasks = [
    testTask({ title: 'tomorrow', due_at: iso('2026-03-06T09:00') }),
    testTask({ title: 'undated, high', priority: 2 }),
    testTask({ title: 'undated' }),
    testTask({ title: 'this morning', due_at: iso('2026-03-05T08:00') }),
    testTask({ title: 'picked', due_at: iso('2026-03-12T09:00'), focus_date: '2026-03-05' }),
    testTask({ title: 'yesterday', due_at: iso('2026-03-04T09:00') }),
    testTask({ title: 'planned', due_at: iso('2026-03-04T09:00'), planned_start: iso('2026-03-05T08:00') }),
    testTask({ title: 'done', status: 'completed' }),
  ]
  expect(lateTasks(tasks, now).map((task) => task.title)).toEqual(['yesterday'])
  expect(openTasks(tasks, now).map((task) => task.title)).toEqual([
    'picked',
    'this morning',
    'tomorrow',
    'undated, high',
    'undated',
  ])
  const many = Array.from({ length: 60 }, (_, index) =>
    testTask(index % 2 ? { due_at: iso('2026-03-01T09:00') } : {}),
  )
  expect([lateTasks(many, now).length, openTasks(many, now).length]).toEqual([10, 25])
})

test('next up are the things of today that have not ended', () => {
  const planned = (title: string, time: string) =>
    testTask({ title, planned_start: iso(time), planned_minutes: 60 })
  const tasks = [
    planned('over', '2026-03-05T11:00'),
    planned('running', '2026-03-05T11:30'),
    planned('tomorrow', '2026-03-06T09:00'),
  ]
  const events = [
    testEvent({ title: 'Standup', start_at: '2026-03-01T12:30', repeat: 'daily' }),
    testEvent({ title: 'Fair', start_at: '2026-03-05T00:00', end_at: '2026-03-06T00:00', all_day: 1 }),
  ]
  expect(nextUp(tasks, events, now).map((item) => item.title)).toEqual(['running', 'Standup'])
})

test('the nearest goal is active and not past', () => {
  const goals = [
    goal('past', { deadline: iso('2026-03-04T12:00') }),
    goal('far', { deadline: iso('2026-05-04T12:00') }),
    goal('someday', { deadline: iso('2026-03-06T12:00'), status: 'someday' }),
    goal('today', { deadline: '2026-03-05', status: null }),
  ]
  expect(nearestGoal(goals, now)?.id).toBe('today')
  expect(nearestGoal([], now)).toBeNull()
})

test.each([
  ['2026-03-02', undefined, true],
  ['2026-03-02', '2026-03-02', false],
  ['2026-03-03', undefined, false],
  // The plan of a Sunday is that of the coming week.
  ['2026-03-08', '2026-03-02', true],
  ['2026-03-08', '2026-03-09', false],
  ['2026-03-09', '2026-03-09', false],
])('on %s with the dismissed week %s the plan prompt shows: %s', (day, dismissed, expected) => {
  expect(showPlanPrompt(new Date(`${day}T09:00`), dismissed)).toBe(expected)
})

test('the week plan takes one step of each goal, then tasks, and gives them time of their own', () => {
  const steps = Array.from({ length: 14 }, (_, index) =>
    step(`step ${index}`, { goal_id: `goal ${index % 7}`, estimate_minutes: 90 }),
  ) as OpenStep[]
  const open = Array.from({ length: 8 }, (_, index) =>
    testTask({ priority: index % 3, due_at: iso('2026-03-09T09:00') }),
  )
  const rocks = weekPlanCandidates(steps, [], open)
  expect(rocks.map((rock) => rock.type).join()).toBe('step,step,step,step,step,task,task,task,task,task,task')
  expect(rocks[0]).toMatchObject({ title: 'step 0', meta: 'Next step of Run', minutes: 90 })
  expect(rocks[5]).toMatchObject({ title: open[2]?.title, meta: 'Task · due Mon Mar 9' })

  const busy = busyIntervals({ tasks: [], events: [testEvent({ start_at: '2026-03-05T13:00' })], now })
  const short = { ...rocks[0]!, minutes: 20 }
  const placed = placeRocks({
    rocks: [rocks[0]!, short, rocks[1]!],
    busy,
    rest: [testRest('2026-03-05T16:00', '2026-03-05T17:00')],
    now,
  })
  expect(placed.map(({ slot }) => slot && toDateTimeInputValue(slot.start))).toEqual([
    '2026-03-05T14:00',
    '2026-03-05T12:00',
    '2026-03-06T09:00',
  ])
})
