import { expect, test } from 'vitest'
import { openGoalsStore } from '@/goals/testGoalsStore.ts'
import { openPageDatabase } from '../../../tests/pageDatabase.ts'
import { datedSteps, stepsToPlan } from './planLists.ts'

test('steps of active goals that are neither done, in Tasks nor held by a partner, in the order of their milestones', async () => {
  const { query } = await openPageDatabase()
  await query(`INSERT INTO goals (id, title, status) VALUES ('g', 'Run', NULL), ('h', 'Sleep', 'achieved')`)
  await query(
    `INSERT INTO goal_phases (id, goal_id, title, order_index) VALUES ('p', 'g', '5 km', 2), ('q', 'g', '1 km', 1)`,
  )
  await query(`INSERT INTO goal_steps (id, goal_id, phase_id, title, done, task_id, order_index, due_at) VALUES
    ('late', 'g', 'p', '', 0, NULL, 0, NULL), ('second', 'g', 'q', '', 0, NULL, 2, '2026'), ('first', 'g', 'q', '', 0, NULL, 1, NULL),
    ('loose', 'g', NULL, '', 0, NULL, 9, NULL), ('done', 'g', 'q', '', 1, NULL, 0, '2026'), ('sent', 'g', 'q', '', 0, 't', 0, NULL),
    ('other', 'h', NULL, '', 0, NULL, 0, '2026')`)
  await query(`INSERT INTO goal_steps (id, goal_id, title, done, assignee_id, shared_id, order_index) VALUES
    ('theirs', 'g', '', 0, 'ada', 's', 0)`)
  const goals = await openGoalsStore()
  expect(stepsToPlan(goals()).map((step) => [step.id, step.goal_title, step.phase_title])).toEqual([
    ['loose', 'Run', null],
    ['first', 'Run', '1 km'],
    ['second', 'Run', '1 km'],
    ['late', 'Run', '5 km'],
  ])
})

test('a step can be planned and stays on its day when its milestone is finished, until it is done or in Tasks', async () => {
  const { query } = await openPageDatabase()
  await query("INSERT INTO goals (id, title) VALUES ('g', 'Run')")
  await query("INSERT INTO goal_phases (id, goal_id, title, status) VALUES ('p', 'g', '5 km', 'completed')")
  await query(`INSERT INTO goal_steps (id, goal_id, phase_id, title, done, task_id, due_at) VALUES
    ('race', 'g', 'p', '', 0, NULL, '2026'), ('done', 'g', 'p', '', 1, NULL, '2026'), ('sent', 'g', 'p', '', 0, 't', '2026'),
    ('undated', 'g', 'p', '', 0, NULL, NULL)`)
  const goals = await openGoalsStore()
  expect(datedSteps(goals()).map(({ id }) => id)).toEqual(['race'])
  expect(stepsToPlan(goals()).map(({ id }) => id)).toEqual(['race', 'undated'])
})
