/*
 * Runs `goalService` against a page database that each test opens for itself, so no test sees the
 * rows of another. Most tests write through the service and read back through it. Plain SQL is
 * used where a test needs a state to start from, such as a shared goal or a damaged logbook line,
 * or wants to see the stored rows of several tables at once. Opening the database has to come
 * before the first call of the service.
 */
import { expect, test } from 'vitest'
import { openPageDatabase, type PageDatabase } from '../../tests/pageDatabase.ts'
import { coverMark } from './covers/coverPresets.ts'
import type { GoalPatch } from './goal.ts'
import { goalService } from './goalService.ts'

/**
 * Marks the goal as shared under its own id. This takes SQL, since `updateGoal` leaves `shared_id`
 * alone.
 */
const share = (database: PageDatabase, id: string) =>
  database.query('UPDATE goals SET shared_id = id WHERE id = ?', [id])

// The values listed after the spread replace those of the returned goal, so the stored row is held
// against fixed values there and against the returned ones elsewhere. Comparing the whole list
// also shows that just one goal was written.
test('a goal given only its title has every other value of a new goal', async () => {
  await openPageDatabase()
  const goal = await goalService.createGoal({ title: 'Run 10 km' })
  expect(await goalService.getAllGoals()).toEqual([
    expect.objectContaining({
      ...goal,
      emoji: '🎯',
      color: 'blue',
      status: 'active',
      start_date: goal.created_at,
      deadline: null,
      total_phases: 0,
      done_steps: 0,
      last_activity_at: null,
    }),
  ])
})

// With 2 milestones, 3 steps and 2 logbook lines, one plain join of the three tables would have 2
// × 3 × 2 = 12 rows, and both totals would read 12.
test('the counters of the goal cards do not multiply each other', async () => {
  await openPageDatabase()
  const { id } = await goalService.createGoal({ title: 'Run' })
  const first = await goalService.createPhase({ goal_id: id, title: 'A' })
  await goalService.createPhase({ goal_id: id, title: 'B' })
  await goalService.updatePhase(first.id, { status: 'completed' })
  for (const title of ['1', '2', '3']) await goalService.createStep({ goal_id: id, title })
  const [step] = await goalService.getStepsByGoalId(id)
  await goalService.updateStep(step!.id, { done: 1 })
  await goalService.logActivity(id, 'goal_created')
  await goalService.logActivity(id, 'step_done')
  // The time of the last activity is compared with the first logbook line, which relies on
  // `getActivity` answering with the newest first.
  expect((await goalService.getAllGoals())[0]).toMatchObject({
    total_phases: 2,
    completed_phases: 1,
    total_steps: 3,
    done_steps: 1,
    last_activity_at: (await goalService.getActivity(id))[0]!.created_at,
  })
})

test('an update writes the known columns only', async () => {
  await openPageDatabase()
  const { id } = await goalService.createGoal({ title: 'Old' })
  // The cast lets through two keys that a patch does not have. If the long key were pasted into
  // the statement as a column name, it would set the title to x and `why` to y.
  await goalService.updateGoal(id, { title: 'New', shared_id: 'x', "title = 'x', why": 'y' } as GoalPatch)
  expect((await goalService.getAllGoals())[0]).toMatchObject({ title: 'New', why: '', shared_id: null })
})

test('what is added to a shared goal belongs to it, and its steps to nobody yet', async () => {
  const database = await openPageDatabase()
  const mine = await goalService.createGoal({ title: 'Mine' })
  const ours = await goalService.createGoal({ title: 'Ours' })
  // Must come before the rows below are added, because they take over `shared_id` from the goal at
  // the moment they are written.
  await share(database, ours.id)
  for (const { id } of [mine, ours]) {
    await goalService.createPhase({ goal_id: id, title: 'Milestone' })
    await goalService.logActivity(id, 'milestone_added', { title: 'Milestone' })
    await goalService.createStep({ goal_id: id, title: 'Step' })
  }
  await goalService.createStep({ goal_id: ours.id, title: 'Theirs', assignee_id: 'partner' })
  // `UNION ALL` keeps equal rows, which a plain `UNION` would merge. Milestones and logbook lines
  // have no assignee here, so NULL fills the column.
  const rows = await database.query(
    `SELECT goal_id, shared_id, NULL AS assignee_id FROM goal_phases
    UNION ALL SELECT goal_id, shared_id, NULL FROM goal_activity
    UNION ALL SELECT goal_id, shared_id, assignee_id FROM goal_steps`,
  )
  const of = (goal_id: string, shared_id: string | null, assignee_id: string | null) => ({
    goal_id,
    shared_id,
    assignee_id,
  })
  // Seven rows: two milestones, two logbook lines and three steps, with the unshared goal first in
  // each table. A step of the unshared goal keeps a null assignee, and an assignee given by the
  // caller is kept as it is.
  expect(rows).toEqual([
    of(mine.id, null, null),
    of(ours.id, ours.id, null),
    of(mine.id, null, null),
    of(ours.id, ours.id, null),
    of(mine.id, null, null),
    of(ours.id, ours.id, ''),
    of(ours.id, ours.id, 'partner'),
  ])
  // Three steps of the two goals are open, but the one assigned to the partner is left out.
  // Sorting the titles keeps the order of the goals out of this test.
  expect((await goalService.getOpenSteps()).map((step) => step.goal_title).sort()).toEqual(['Mine', 'Ours'])
})

test('open steps follow the order of the milestones and leave resting goals out', async () => {
  const database = await openPageDatabase()
  const goal = await goalService.createGoal({ title: 'Run' })
  const someday = await goalService.createGoal({ title: 'Fly', status: 'someday' })
  // A goal without a status counts as active, so its steps must still be listed.
  await database.query('UPDATE goals SET status = NULL WHERE id = ?', [goal.id])
  // Milestones and steps are created in the reverse of the expected order, so the order of
  // creation cannot pass for the right one. The step without a milestone comes first, then
  // milestone 0, then milestone 1.
  const late = await goalService.createPhase({ goal_id: goal.id, title: 'Late', order_index: 1 })
  const early = await goalService.createPhase({ goal_id: goal.id, title: 'Early', order_index: 0 })
  await goalService.createStep({ goal_id: goal.id, phase_id: late.id, title: '3' })
  await goalService.createStep({ goal_id: goal.id, phase_id: early.id, title: '2', order_index: 1 })
  await goalService.createStep({ goal_id: goal.id, title: '1' })
  await goalService.createStep({ goal_id: someday.id, title: 'Not now' })
  expect((await goalService.getOpenSteps()).map((step) => step.title)).toEqual(['1', '2', '3'])
})

test('a deleted milestone comes back as it was', async () => {
  const database = await openPageDatabase()
  const { id: goal_id } = await goalService.createGoal({ title: 'Run' })
  const { id } = await goalService.createPhase({ goal_id, title: 'Milestone', order_index: 2 })
  for (const order_index of [0, 1, 2]) {
    await goalService.createStep({ goal_id, phase_id: id, title: 'Step', order_index })
  }
  // Reads milestones and steps together, so that each comparison below covers both tables with
  // their full rows.
  const rows = async () => [
    await goalService.getPhasesByGoalId(goal_id),
    await goalService.getStepsByGoalId(goal_id),
  ]
  const before = await rows()

  // Makes the second half of the delete fail, after the steps have already been removed. Only a
  // write that is undone as a whole leaves the rows as they were.
  const repair = database.failWhen((sql) => sql.startsWith('DELETE FROM goal_phases'))
  await expect(goalService.deletePhase(id)).rejects.toThrow('disk')
  expect(await rows(), 'after a delete that failed half way').toEqual(before)
  // Without this the delete below would fail as well.
  repair()

  // The capture has to happen before the delete, as afterwards there is nothing left to copy.
  const captured = await goalService.capturePhase(id)
  await goalService.deletePhase(id)
  expect(await rows()).toEqual([[], []])
  await goalService.restoreCaptured(captured)
  expect(await rows()).toEqual(before)
})

test('deleting a goal takes all of it and nothing of another', async () => {
  const database = await openPageDatabase()
  const goals = [await goalService.createGoal({ title: 'A' }), await goalService.createGoal({ title: 'B' })]
  for (const { id } of goals) {
    await goalService.createPhase({ goal_id: id, title: 'P' })
    await goalService.createStep({ goal_id: id, title: 'S' })
    await goalService.logActivity(id, 'goal_created')
  }
  await goalService.deleteGoal(goals[0]!.id)
  // The columns of a `UNION ALL` are named after the first part, so the id of a goal also arrives
  // as `goal_id`.
  const left = await database.query<{ goal_id: string }>(
    `SELECT goal_id FROM goal_phases UNION ALL SELECT goal_id FROM goal_steps
    UNION ALL SELECT goal_id FROM goal_activity UNION ALL SELECT id FROM goals`,
  )
  // One row in each of four tables belongs to the second goal. A leftover of the first would make
  // the list longer, and a row wrongly deleted would make it shorter.
  expect(left.map((row) => row.goal_id)).toEqual(Array(4).fill(goals[1]!.id))
})

// The broken line must not make the whole logbook unreadable: it stays in the list, and its
// readable neighbour keeps its payload.
test('a logbook line that cannot be read has an empty payload', async () => {
  const database = await openPageDatabase()
  await database.query(
    `INSERT INTO goal_activity (id, goal_id, type, payload, created_at)
    VALUES ('1', 'g', 'note', '{"text":"Go!"}', '2026-01-02'), ('2', 'g', 'note', '{oops', '2026-01-01')`,
  )
  expect((await goalService.getActivity('g')).map((line) => line.payload)).toEqual([{ text: 'Go!' }, {}])
})

test('a partner’s ticks are not mine', async () => {
  const database = await openPageDatabase()
  // A null `done_by` stands for the user of this PC. Each of the two rows that must be missing
  // fails on one point alone: 'old' on its date, 'theirs' on who ticked it.
  await database.query(
    `INSERT INTO goal_steps (id, goal_id, title, done, done_at, done_by) VALUES
    ('mine', 'g', 'A', 1, '2026-01-02', NULL), ('old', 'g', 'A', 1, '2025-01-02', NULL),
    ('theirs', 'g', 'B', 1, '2026-01-02', 'partner')`,
  )
  expect((await goalService.getStepsDoneSince('2026-01-01')).map((step) => step.id)).toEqual(['mine'])
})

test('an uploaded cover stands in the list by its mark, a chosen scene as it is', async () => {
  await openPageDatabase()
  // 5099 characters in all: 23 of prefix, 4995 and 80 of repeated text, and the closing sign. The
  // list carries the length and the last 60 characters in place of the picture.
  const picture = `data:image/webp;base64,${'UklGR'.repeat(999)}${'AB'.repeat(40)}=`
  const { id } = await goalService.createGoal({ title: 'Run' })
  await goalService.updateGoal(id, { cover: picture })
  expect((await goalService.getAllGoals())[0]?.cover).toBe(coverMark(picture))
  // The full picture remains stored and is read on its own by id.
  expect(await goalService.getCover(id)).toBe(picture)
  await goalService.updateGoal(id, { cover: 'preset:lake' })
  expect((await goalService.getAllGoals())[0]?.cover).toBe('preset:lake')
})
