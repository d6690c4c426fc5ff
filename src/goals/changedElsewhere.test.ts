/*
 * Checks that desks holding the same goal agree again after each has written without knowing of
 * the other's changes. The services write to the store that `bridgeTo(...).use()` named last,
 * while the other desk is changed through its own `edit` calls or SQL. Changes cross when desks
 * settle, so the order of writes and settles decides what a side knew when it wrote. The last
 * tests turn to what the pages read when a goal is shared, or left with a copy.
 */
import { expect, test, vi } from 'vitest'
import { taskService } from '@/tasks/taskService.ts'
import {
  addGoal,
  friends,
  makeOwn,
  otherPcOf,
  settle,
  share,
  titles,
  type Desk,
} from '../../cloud/testDesks.ts'
import { bridgeTo } from '../../tests/pageDatabase.ts'
import { goalService, linkToTask } from './goalService.ts'
import { openGoalsStore } from './testGoalsStore.ts'

/** The pages write at `here`. */
async function atTwoPlaces(elsewhere: 'a partner' | 'my other PC') {
  // Two shapes of the same start: a goal shared with a partner, or a personal one on a second PC
  // of the same user. Sharing answers with the id to use from then on, so `goalId` may differ from
  // `personalId`. The step ids are read once both sides have settled, in their order at `here`.
  const [here, bo] = await friends('Ada', 'Bo')
  const personalId = addGoal(here, 5)
  const isShared = elsewhere === 'a partner'
  const goalId = isShared ? await share(here, personalId, bo) : personalId
  const there = isShared ? bo : await otherPcOf(here)
  await settle(here, there)
  bridgeTo(here.store).use()
  return { here, there, goalId, ids: here.steps(goalId).map(({ id }) => id) }
}

/**
 * A ticked step reads "Step 1 ✓", so one list of texts shows title and tick together.
 */
const shown = (desk: Desk, goalId: string) =>
  desk.steps(goalId).map(({ title, done }) => `${title}${done ? ' ✓' : ''}`)

test.each(['a partner', 'my other PC'] as const)(
  'a move takes back nothing that %s has done',
  async (who) => {
    const { here, there, goalId, ids } = await atTwoPlaces(who)
    const milestoneId = String(here.store._get('SELECT id FROM goal_phases')!['id'])
    // One change of each kind: a tick on Step 1, a new title for Step 2, Step 3 deleted and the
    // milestone completed.
    there.edit('goal_steps', ids[1]!, { done: 1 })
    there.edit('goal_steps', ids[2]!, { title: 'Renamed' })
    there.store._run('DELETE FROM goal_steps WHERE id = ?', [ids[3]!])
    there.edit('goal_phases', milestoneId, { status: 'completed' })
    // Only `there` settles. Its changes are sent, while `here` still holds the old rows when it
    // moves the steps, which is what could overwrite them.
    await settle(there)

    // From the end to the front, which changes the place of every step.
    await goalService.orderSteps([ids[4]!, ...ids.slice(0, 4)])
    // The unknown id in front puts the goal's only milestone in second place, so that there is a
    // move to make.
    await goalService.orderPhases(['another', milestoneId])
    await settle(here, there)
    for (const desk of [here, there]) {
      expect(shown(desk, goalId)[0]).toBe('Step 4')
      // The titles are sorted because just the first place is fixed by the move. Step 3 must be
      // missing: a move may not bring back a deleted step.
      expect(shown(desk, goalId).toSorted()).toEqual(['Renamed', 'Step 0', 'Step 1 ✓', 'Step 4'])
      expect(desk.store._all('SELECT status FROM goal_phases')).toEqual([{ status: 'completed' }])
    }
  },
)

test('two who move steps at once end with one order', async () => {
  const { here, there, goalId, ids } = await atTwoPlaces('a partner')
  // `here` asks for 4 3 2 1 0 and `there` for 1 2 3 4 0, with no settling in between.
  await goalService.orderSteps(ids.toReversed())
  bridgeTo(there.store).use()
  await goalService.orderSteps([...ids.slice(1), ids[0]!])
  await goalService.getRows()
  await settle(here, there)
  // The desks are compared with each other, so either order may win as long as both show the same
  // one.
  expect(titles(there, goalId)).toEqual(titles(here, goalId))
  expect((await goalService.getRows()).steps.map(({ title }) => title)).toEqual(titles(there, goalId))
})

test("my own link from a step to a task takes back no partner's tick, when it comes or when it goes", async () => {
  const { here, there, goalId, ids } = await atTwoPlaces('a partner')
  // The link is handed over together with the new task, and the answer is the task's id, for the
  // deletion and the final check.
  const send = (id: string) => {
    const task = taskService.newTask({ title: 'Do it' })
    return taskService.add(task, [linkToTask({ id, shared_id: goalId }, task.id)]).then(() => task.id)
  }
  const taskId = await send(ids[0]!)
  await settle(here, there)
  // The partner ticks both steps and sends that before `here` has heard of it. One link is then
  // taken away and the other made on rows that still look unticked.
  for (const id of ids.slice(0, 2)) there.edit('goal_steps', id, { done: 1 })
  await settle(there)
  await taskService.delete(taskId)
  const task_id = await send(ids[1]!)
  await settle(here, there)
  // The first step has lost its link with the deleted task and the second holds the new one; both
  // ticks have survived.
  expect(here.steps(goalId).slice(0, 2)).toMatchObject([
    { done: 1, task_id: null },
    { done: 1, task_id },
  ])
})

test("my own picture and area take back no partner's new title", async () => {
  const { here, there, goalId } = await atTwoPlaces('a partner')
  // The title as `here` still knows it. It is sent back unchanged along with the user's own
  // fields, and must not count as a new title.
  const title = String(here.store._get('SELECT title FROM goals')!['title'])
  there.edit('goals', goalId, { title: 'Renamed' })
  await settle(there)
  const own = { category: 'Health', cover: 'data:image/jpeg;base64,AAAA' }
  await goalService.updateGoal(goalId, { title, ...own })
  await settle(here, there)
  expect(here.store._all('SELECT title, category, cover FROM goals')).toEqual([{ title: 'Renamed', ...own }])
})

test('a step whose milestone was deleted elsewhere meanwhile stands under the last one', async () => {
  const { here, there, goalId } = await atTwoPlaces('a partner')
  // "Late" is added under a milestone that `there` deletes before the two sides meet, so its old
  // `phase_id` leads nowhere.
  here.addStep(goalId, 'Late')
  there.store._exec('DELETE FROM goal_steps; DELETE FROM goal_phases')
  there.store._insertRow('goal_phases', { id: 'next', goal_id: goalId, shared_id: goalId, title: 'Next' })
  await settle(here, there)
  expect((await goalService.getRows()).steps).toMatchObject([{ title: 'Late', phase_id: 'next' }])
})

test('Undo brings back for everybody a step that a fast clock has stamped', async () => {
  const { here, there, goalId, ids } = await atTwoPlaces('a partner')
  // The stamp lies 3,600,000 ms, one hour, ahead. A deletion or an Undo stamped by the present
  // clock would look older than this row and could lose to it.
  there.edit('goal_steps', ids[0]!, { updated_at: new Date(Date.now() + 3_600_000).toISOString() })
  await settle(there, here)
  // The step has to be captured while it still exists; the Undo below works from this copy.
  const captured = await goalService.captureStep(ids[0]!)
  await goalService.deleteStep(ids[0]!)
  await settle(here, there)
  // The deletion must first have reached the partner, from 5 steps to 4, so that the Undo has
  // something to reverse on both desks.
  expect(titles(there, goalId)).toHaveLength(4)
  await goalService.restoreCaptured(captured)
  await settle(here, there)
  expect([titles(here, goalId).length, titles(there, goalId).length]).toEqual([5, 5])
})

test.each(['comes', 'gets lost'])(
  'the pages see the steps of a goal that I share when the answer %s',
  async (answer) => {
    const [here] = await friends('Ada')
    const goalId = addGoal(here)
    bridgeTo(here.store).use()
    // The pages read the goal once while it is still personal, so the later read must not go on
    // with what it showed then.
    await goalService.getRows()
    if (answer === 'gets lost') here.losesAnswerOf('sharedCreate')
    // A lost answer may reject the call. The error is swallowed because settling is expected to
    // finish the sharing.
    await here.grove.shareGoal({ goalId }).catch(() => {})
    await settle(here)
    const { goals, steps } = await goalService.getRows()
    // The steps must carry the goal's `shared_id`; under the old personal id the pages would not
    // find them.
    expect(steps.map(({ goal_id }) => goal_id)).toEqual(Array(3).fill(goals[0]!.shared_id))
  },
)

test('the pages see my area and task come back to a goal that my other PC has shared', async () => {
  const [there] = await friends('Ada')
  const personalId = addGoal(there)
  makeOwn(there, personalId)
  await there.sync()
  // The second PC is set up before the goal is shared, so it has to follow the change from
  // personal to shared.
  const here = await otherPcOf(there)
  await share(there, personalId)
  bridgeTo(here.store).use()
  // The goal comes with the first pull, and is read before the cycle has ended.
  here.during('sharedPull', () => here.during('sharedPull', goalService.getRows))
  await settle(here)
  const { goals, steps } = await goalService.getRows()
  expect([goals[0]!.category, steps[0]!.task_id]).toEqual(['Health', 'task'])
})

test('who leaves a goal and keeps a copy goes on with the copy at once', async () => {
  const [bo, here] = await friends('Bo', 'Ada')
  const goalId = await share(bo, addGoal(bo, 5), here)
  bridgeTo(here.store).use()
  const goals = await openGoalsStore()
  const copy = await here.grove.leave({ itemId: goalId, keepCopy: true })
  // The open store has to swap the shared goal for the copy by itself; nothing here asks it to
  // load again.
  await vi.waitFor(() => expect(goals().goals).toMatchObject([{ id: copy.goalId, total_steps: 5 }]))

  await goals().updateGoal(copy.goalId!, { why: 'For the view' })
  await goals().tickStep(goals().steps[0]!, true)
  // One row in all: the shared goal has gone from this desk and the edit has landed in the copy.
  expect(here.store._all('SELECT why FROM goals')).toEqual([{ why: 'For the view' }])
  expect(here.steps(copy.goalId!)[0]!.done).toBe(1)
})
