import { expect, test } from 'vitest'
import { describeInZones } from '../../tests/timeZones.ts'
import { carriedOverFocusTasks, smartOrder, type Task } from './task.ts'
import {
  categoryStats,
  dueLabel,
  duePreset,
  filterTasks,
  movedToTomorrow,
  planWarning,
  rescheduleDate,
  sortTasks,
  taskNudges,
  todayFocusCounts,
  weekTaskStats,
  type TaskFilter,
} from './taskRules.ts'
import { testCompletion, testTask } from './testTask.ts'

// 5 March 2026 is a Thursday.
const at = (time: string, day = '2026-03-05') => new Date(`${day}T${time}`)
const ids = (tasks: readonly Task[]) => tasks.map((task) => task.id)

describeInZones(['America/New_York', 'Europe/Berlin', 'Pacific/Auckland'], () => {
  const due = (time: string, day?: string) => at(time, day).toISOString()

  test.each([
    [
      '14:10',
      { due_at: '15:00', estimated_minutes: 60, priority: 2 },
      'start-now 120: Start “Report” now. It needs about 1h and is due at 3:00 PM.',
    ],
    [
      '12:40',
      { due_at: '15:00', estimated_minutes: 60, priority: 2 },
      'start-by 100: “Report” is due at 3:00 PM and needs about 1h. Start by 2:00 PM.',
    ],
    ['12:20', { due_at: '15:00', estimated_minutes: 60, priority: 2 }, undefined],
    ['13:00', { due_at: '11:00' }, 'was-due 70: “Report” was due at 11:00 AM. Give it a new date?'],
    ['13:00', { due_at: '15:00' }, 'due-soon 60: “Report” is due at 3:00 PM, about 2h from now.'],
    ['12:59', { due_at: '15:00' }, undefined],
    ['09:00', { priority: 2 }, 'energy-first 50: Start with “Report” while your energy is fresh.'],
    ['12:00', { priority: 2 }, undefined],
    ['09:00', { priority: 2, status: 'progress' as const }, undefined],
  ])(
    'at %s the task %o gives the nudge %s',
    (now, { due_at, ...fields }: { due_at?: string } & Partial<Task>, expected) => {
      const task = testTask({ ...fields, due_at: due_at ? due(due_at) : null })
      const [nudge] = taskNudges({ focusTasks: [task], now: at(now) })
      expect(nudge && `${nudge.kind} ${nudge.weight}: ${nudge.text}`).toBe(expected)
    },
  )

  test('a task that was due on another day names the day', () => {
    const task = testTask({ due_at: due('11:00', '2026-03-04') })
    expect(taskNudges({ focusTasks: [task], now: at('13:00') })[0]?.text).toContain('was due on Mar 4.')
  })

  test('a task has one nudge, and dismissing it lets the next one through', () => {
    const task = testTask({ due_at: due('11:00'), estimated_minutes: 60, priority: 2 })
    const kinds = (dismissedIds: string[]) =>
      taskNudges({ focusTasks: [task], now: at('09:00'), dismissedIds }).map((nudge) => nudge.kind)
    expect(kinds([])).toEqual(['start-by'])
    expect(kinds([`start-by:${task.id}`])).toEqual(['energy-first'])
  })

  test.each([
    ['19:30', [120, 90, 60], ['over-budget']],
    ['22:00', [120, 90, 60], []],
    ['13:00', [10, 10, 10, 0, 0, 0], []],
    ['13:00', [10, 10, 0, 0, 0, 0], ['full-day']],
  ])('at %s a list of the estimates %o gives %o', (now, estimates, kinds) => {
    const focusTasks = estimates.map((estimated_minutes) => testTask({ estimated_minutes }))
    const nudges = taskNudges({ focusTasks, now: at(now) })
    expect(nudges.map((nudge) => nudge.kind)).toEqual(kinds)
    if (kinds.includes('over-budget')) {
      expect(nudges[0]?.text).toBe(
        'Your list needs about 4h 30m, but only 2h 30m are left today. Move one to tomorrow?',
      )
    }
  })

  test('the plan warning speaks of the number first, then of the time left', () => {
    const selectedTasks = [testTask({ estimated_minutes: 100 }), testTask({ estimated_minutes: 60 })]
    const warning = (openFocusCount: number, now: string) =>
      planWarning({ openFocusCount, selectedTasks, now: at(now) })
    expect(warning(4, '12:00')).toContain("That's 6 tasks for today.")
    expect(warning(3, '19:33')).toBe('These need about 2h 40m, and about 2h 25m are left today.')
    expect(warning(3, '12:00')).toBeNull()
    expect(warning(3, '23:00')).toBeNull()
  })

  test.each([
    ['today', '14:37', null, '2026-03-05T16:00'],
    ['today', '14:37', '2026-03-01T18:20', '2026-03-05T18:20'],
    ['today', '22:30', '2026-03-01T18:20', '2026-03-05T23:59'],
    ['tomorrow', '14:37', '2026-03-05T14:30', '2026-03-06T14:30'],
    ['tomorrow', '14:37', null, '2026-03-06T09:00'],
    // Both American and European clocks change before the 31st.
    ['next-week', '14:37', '2026-03-01T14:30', '2026-03-12T14:30'],
  ] as const)('moved to %s at %s, a task due %s is due %s', (kind, now, dueAt, expected) => {
    const task = testTask({ due_at: dueAt && new Date(dueAt).toISOString() })
    expect(rescheduleDate(kind, task, at(now))).toBe(new Date(expected).toISOString())
  })

  test.each<[string, Partial<Task>, string | null, boolean]>([
    ['for today and due next week', { due_at: '2026-03-12T14:30', focus_date: '2026-03-05' }, null, true],
    ['for today and due tomorrow', { due_at: '2026-03-06T08:00', focus_date: '2026-03-05' }, null, true],
    ['due next week', { due_at: '2026-03-12T14:30' }, null, true],
    ['due today', { due_at: '2026-03-05T14:30' }, '2026-03-06T14:30', false],
    [
      'for today and late',
      { due_at: '2026-03-02T14:30', focus_date: '2026-03-05' },
      '2026-03-06T14:30',
      true,
    ],
    ['for today', { focus_date: '2026-03-05' }, null, true],
  ])('moved to tomorrow, a task %s', (_name, fields, newDue, isPicked) => {
    const task = testTask({ ...fields, due_at: fields.due_at ? new Date(fields.due_at).toISOString() : null })
    expect(movedToTomorrow(task, at('12:00'))).toEqual({
      ...(newDue && { due_at: new Date(newDue).toISOString() }),
      ...(isPicked && { focus_date: '2026-03-06', is_today_focus: 1 }),
    })
  })

  test('a time of day stays the same across a change of the clocks', () => {
    for (const day of ['2026-03-07', '2026-03-28', '2026-04-04']) {
      const task = testTask({ due_at: due('14:30', day) })
      expect(new Date(rescheduleDate('tomorrow', task, at('12:00', day))).getHours()).toBe(14)
    }
  })

  test.each([
    ['today', '16:59', '2026-03-05T18:00'],
    ['today', '17:10', '2026-03-05T19:00'],
    ['today', '22:30', '2026-03-05T23:59'],
    ['tomorrow', '08:00', '2026-03-06T17:00'],
    ['next-week', '08:00', '2026-03-12T17:00'],
  ] as const)('the choice %s at %s means %s', (kind, now, expected) => {
    expect(duePreset(kind, at(now))).toEqual(new Date(expected))
  })

  test.each([
    ['2026-03-05T09:00', 'Was due 9:00 AM', 'past'],
    ['2026-03-04T09:00', 'Was due Mar 4', 'past'],
    ['2026-03-05T14:00', 'Due 2:00 PM', 'soon'],
    ['2026-03-05T14:01', 'Due 2:01 PM', 'normal'],
    ['2026-03-06T00:00', 'Due tomorrow 12:00 AM', 'normal'],
    ['2026-03-07T09:00', 'Due Sat, Mar 7', 'normal'],
  ])('at noon, due %s reads "%s"', (dueAt, text, tone) => {
    expect(dueLabel(testTask({ due_at: new Date(dueAt).toISOString() }), at('12:00'))).toEqual({ text, tone })
  })

  test('a focus task that was completed and deleted today still counts', () => {
    const focus = { focus_date: '2026-03-05' }
    const reopened = testTask(focus)
    const counts = todayFocusCounts({
      tasks: [reopened, testTask(focus), testTask({ ...focus, status: 'completed' }), testTask()],
      completions: [
        testCompletion('2026-03-05T00:01', { was_focus: 1 }),
        testCompletion('2026-03-05T09:00', { was_focus: 1, task_id: reopened.id }),
        testCompletion('2026-03-04T23:59', { was_focus: 1 }),
        testCompletion('2026-03-05T09:00'),
      ],
      now: at('12:00'),
    })
    expect([counts.open.length, counts.done, counts.total]).toEqual([2, 2, 4])
  })

  test('last week counts up to the same weekday and time', () => {
    const stats = weekTaskStats({
      completions: [
        '2026-03-02T00:00',
        '2026-03-04T09:00',
        '2026-02-23T08:00',
        '2026-02-25T09:59',
        '2026-02-25T10:30',
        '2026-02-26T08:00',
        '2026-02-22T23:59',
      ].map((time) => testCompletion(time)),
      tasks: [
        testTask({ due_at: due('09:59', '2026-03-04') }),
        testTask({ due_at: due('10:01', '2026-03-04') }),
      ],
      now: at('10:00', '2026-03-04'),
    })
    expect(stats).toMatchObject({ doneToday: 1, thisWeek: 2, lastWeekSoFar: 2, delta: 0, activeCount: 2 })
    expect(stats.needNewDate).toHaveLength(1)
    expect(
      stats.activeDays.map(
        (day) => `${day.label}${day.active ? '+' : ''}${day.isToday ? '!' : ''}${day.isFuture ? '?' : ''}`,
      ),
    ).toEqual(['M+', 'T', 'W+!', 'T?', 'F?', 'S?', 'S?'])
  })
})

const now = at('12:00')
const iso = (time: string) => new Date(time).toISOString()
const high = testTask({ priority: 2 })
const soon = testTask({ priority: 1, due_at: iso('2026-03-05T13:00'), estimated_minutes: 30 })
const late = testTask({ due_at: iso('2026-03-05T09:00'), status: 'progress', description: 'Call the BANK' })
const later = testTask({ due_at: iso('2026-03-12T12:00'), estimated_minutes: 10, status: 'completed' })
const all = [later, late, soon, high]

test.each([
  ['smart', false, [high, soon, late, later]],
  ['smart', true, [later, late, soon, high]],
  ['due', false, [late, soon, later, high]],
  ['due', true, [later, soon, late, high]],
  ['priority', false, [high, soon, late, later]],
  ['priority', true, [late, later, soon, high]],
  ['duration', false, [later, soon, high, late]],
  ['duration', true, [soon, later, high, late]],
] as const)('sorted by %s, reversed %s', (key, reverse, expected) => {
  const before = [...all]
  expect(ids(sortTasks(all, key, reverse))).toEqual(ids(expected))
  expect(all).toEqual(before)
})

test.each<[TaskFilter, readonly Task[]]>([
  [{}, all],
  [{ status: 'open' }, [late, soon, high]],
  [{ status: 'progress' }, [late]],
  [{ priority: '0' }, [later, late]],
  [{ due: 'none' }, [high]],
  [{ due: 'overdue' }, [late]],
  [{ due: 'today' }, [late, soon]],
  [{ due: 'week' }, [later, soon]],
  [{ query: ' the bank ' }, [late]],
])('the filter %o', (filter, expected) => {
  expect(ids(filterTasks(all, filter, now))).toEqual(ids(expected))
})

test('of equal tasks the older one comes first', () => {
  const [older, newer] = [testTask(), testTask()]
  expect(ids(smartOrder([newer, older]))).toEqual([older.id, newer.id])
})

test('only open tasks of an earlier day are carried over', () => {
  const tasks = [
    testTask({ focus_date: '2026-03-04', status: 'progress' }),
    testTask({ is_today_focus: 1 }),
    testTask({ focus_date: '2026-03-04', status: 'completed' }),
    testTask({ focus_date: '2026-03-05', is_today_focus: 1 }),
    testTask(),
  ]
  expect(ids(carriedOverFocusTasks(tasks, now))).toEqual(ids(tasks.slice(0, 2)))
})

test('a category counts its open tasks and what this week finished', () => {
  const stats = categoryStats({
    tasks: [...all, testTask({ category: 'Home' })],
    completions: [testCompletion('2026-03-02T00:00'), testCompletion('2026-03-01T23:59')],
    categoryName: 'Work',
    now,
  })
  expect(stats).toEqual({ open: 3, inProgress: 1, needDate: 1, doneThisWeek: 1, ratio: 0.25 })
})
