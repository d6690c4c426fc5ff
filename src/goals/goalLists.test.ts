import { expect, test } from 'vitest'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { logbookOf, nextStepByGoal, openSteps, stepsDoneSince } from './goalLists.ts'
import { openGoalsStore } from './testGoalsStore.ts'

/** What the store makes of these rows. */
async function goalsWith(...statements: readonly string[]) {
  const { query } = await openPageDatabase()
  for (const sql of statements) await query(sql)
  return (await openGoalsStore())()
}
const ids = (rows: readonly { readonly id: string }[]) => rows.map(({ id }) => id)

test('the numbers of a goal do not multiply each other, and a goal without rows has none', async () => {
  const { goals } = await goalsWith(
    `INSERT INTO goals (id, title, status, created_at) VALUES
     ('run', 'Run', 'active', '2026-03'), ('fly', 'Fly', NULL, '2026-02'), ('old', 'Old', 'completed', '2026-01')`,
    `INSERT INTO goal_phases (id, goal_id, title, status) VALUES ('a', 'run', 'A', 'completed'), ('b', 'run', 'B', '')`,
    `INSERT INTO goal_steps (id, goal_id, phase_id, title, done) VALUES
     ('1', 'run', 'b', '1', 1), ('2', 'run', 'b', '2', 0), ('3', 'run', 'b', '3', 0), ('4', 'run', 'b', '4', 0)`,
    `INSERT INTO goal_activity (id, goal_id, type, created_at) VALUES
     ('first', 'run', 'goal_created', '2026-01-01'), ('last', 'run', 'step_done', '2026-01-02')`,
  )
  const nothing = {
    total_phases: 0,
    completed_phases: 0,
    total_steps: 0,
    done_steps: 0,
    last_activity_at: null,
  }
  expect(goals).toMatchObject([
    {
      id: 'run',
      progress: 0.625,
      total_phases: 2,
      completed_phases: 1,
      total_steps: 4,
      done_steps: 1,
      last_activity_at: '2026-01-02',
    },
    { id: 'fly', progress: 0, ...nothing },
    { id: 'old', progress: 1, ...nothing },
  ])
})

test('open steps follow the order of the milestones; resting goals are left out, and what a finished milestone left is no next step', async () => {
  const rows = await goalsWith(
    `INSERT INTO goals (id, title, status) VALUES ('g', 'Run', NULL), ('h', 'Sleep', 'achieved'), ('i', 'Fly', 'someday')`,
    `INSERT INTO goal_phases (id, goal_id, title, order_index, status) VALUES
     ('p', 'g', '5 km', 2, 'pending'), ('q', 'g', '1 km', 1, NULL), ('reached', 'g', '100 m', 0, 'completed')`,
    `INSERT INTO goal_steps (id, goal_id, phase_id, title, done, task_id, order_index, due_at) VALUES
     ('late', 'g', 'p', '', 0, NULL, 0, NULL), ('second', 'g', 'q', '', 0, NULL, 2, '2026'),
     ('first', 'g', 'q', '', 0, NULL, 1, NULL), ('loose', 'g', NULL, '', 0, NULL, 9, NULL),
     ('done', 'g', 'q', '', 1, NULL, 0, '2026'), ('sent', 'g', 'q', '', 0, 't', 0, NULL),
     ('left', 'g', 'reached', '', 0, NULL, 0, NULL),
     ('other', 'h', NULL, '', 0, NULL, 0, '2026'), ('rests', 'i', NULL, '', 0, NULL, 0, '2026')`,
  )
  expect(ids(openSteps(rows))).toEqual(['left', 'loose', 'sent', 'first', 'second', 'late'])
  expect(nextStepByGoal(rows).get('g')?.id).toBe('loose')
})

test('what a partner holds is not my next step, and what a partner has ticked not my work', async () => {
  const rows = await goalsWith(
    `INSERT INTO goals (id, title, shared_id) VALUES ('g', 'Ours', 'g')`,
    `INSERT INTO goal_steps (id, goal_id, title, done, done_at, done_by, assignee_id, shared_id, order_index) VALUES
     ('held', 'g', 'A', 0, NULL, NULL, 'partner', 'g', 0), ('free', 'g', 'B', 0, NULL, NULL, '', 'g', 1),
     ('mine', 'g', 'C', 1, '2026-01-02', NULL, NULL, 'g', 2), ('old', 'g', 'D', 1, '2025-01-02', NULL, NULL, 'g', 3),
     ('theirs', 'g', 'E', 1, '2026-01-02', 'partner', NULL, 'g', 4)`,
  )
  expect(nextStepByGoal(rows).get('g')?.id).toBe('free')
  expect(ids(stepsDoneSince(rows.steps, '2026-01-01'))).toEqual(['mine'])
})

test('the logbook shows the newest lines; one that cannot be read has an empty payload', async () => {
  const { activity } = await goalsWith(
    `INSERT INTO goal_activity (id, goal_id, type, payload, created_at) VALUES
     ('1', 'g', 'note', '{"text":"Go!"}', '2026-01-02'), ('2', 'g', 'note', '{oops', '2026-01-01')`,
    `INSERT INTO goal_activity (id, goal_id, type, created_at)
     WITH line(id) AS (SELECT 100 UNION ALL SELECT id + 1 FROM line WHERE id < 159)
     SELECT id, 'h', 'note', '2026-01-01' FROM line`,
  )
  expect(logbookOf('g', activity).map(({ payload }) => payload)).toEqual([{ text: 'Go!' }, {}])
  const lines = ids(logbookOf('h', activity))
  expect([lines.length, lines[0], lines.at(-1)]).toEqual([50, '159', '110'])
})
