/*
 * Checks that a goal's step and the task made of it stay in step with each other: ticking,
 * reopening, undoing, deleting and sharing. The first tests work on one page database holding a
 * single goal, step and task, and compare the rows after each action. The last two give several
 * people or PCs a store each. There `bridgeTo(...).use()` decides whose store the services work
 * on, so it has to come before their calls, and changes are settled or synced before the other
 * side is checked.
 */
import { expect, onTestFinished, test, vi } from 'vitest'
import { completionOf, taskService } from '@/tasks/taskService.ts'
import type { Task, TaskStatus } from '@/tasks/task.ts'
import { createTasksStore } from '@/tasks/createTasksStore.ts'
import { hourMs } from '@/dates/milliseconds.ts'
import { setToastSink, type ShowToast } from '@/ui/toasts/toastSink.ts'
import { addGoal, friends, openDesk, settle, share, type Desk } from '../../cloud/testDesks.ts'
import { bridgeTo, openPageDatabase, type PageDatabase } from '../../tests/pageDatabase.ts'
import { goalService, linkToTask } from './goalService.ts'
import { openGoalsStore } from './testGoalsStore.ts'

vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn() }))

/**
 * Writes the task and its link to the step in one `add`, as sending a step does, but without the
 * hook and its logbook line.
 */
const send = async (id: string, shared_id: string | null = null, title = 'Buy shoes'): Promise<Task> => {
  const task = taskService.newTask({ title })
  await taskService.add(task, [linkToTask({ id, shared_id }, task.id)])
  return task
}
/**
 * `task` has to carry the status it has now, since the update starts from it. A test that reopens
 * a task therefore passes a copy marked `completed`, because the object from `send` still has its
 * first status.
 */
const setStatus = (task: Task, status: TaskStatus) =>
  taskService.updateWithHistory(task, { status }, completionOf(task, false))

/**
 * Set anew by `sentStep`, so a test has to call that before it reads this.
 */
let database: PageDatabase
/** One goal with one step, which is a task. */
async function sentStep() {
  database = await openPageDatabase()
  const { query } = database
  await query("INSERT INTO goals (id, title) VALUES ('g', 'Run')")
  await query("INSERT INTO goal_phases (id, goal_id, title) VALUES ('p', 'g', 'First')")
  await query("INSERT INTO goal_steps (id, goal_id, phase_id, title) VALUES ('s', 'g', 'p', 'Buy shoes')")
  const task = await send('s')
  // The subqueries have no condition on ids and rely on there being one step and at most one task.
  // `told` counts logbook lines with exactly this title.
  const state = async () => {
    const [now] = await query(
      `SELECT (SELECT done FROM goal_steps) AS done, (SELECT status FROM tasks) AS status,
        (SELECT count(*) FROM task_completions) AS finished,
        (SELECT count(*) FROM goal_activity WHERE type = 'step_done' AND payload = '{"title":"Buy shoes"}') AS told`,
    )
    return now
  }
  return { task, state }
}

test('a task takes the step that it was made of along, and back', async () => {
  const { task, state } = await sentStep()
  await setStatus(task, 'completed')
  expect(await state()).toEqual({ done: 1, status: 'completed', finished: 1, told: 1 })
  await setStatus({ ...task, status: 'completed' }, 'pending')
  // Reopening takes the completion away, but the logbook line stays: `told` is still 1.
  expect(await state()).toEqual({ done: 0, status: 'pending', finished: 0, told: 1 })
})

// One action may write several times of day. If they differ by a millisecond, the completion must
// still be recognised as belonging to this tick.
test('a task opened again opens its step, however the clock goes on while they are finished', async () => {
  const { task, state } = await sentStep()
  // The real method is kept, because the replacement calls it and would otherwise call itself
  // without end.
  const { toISOString } = Date.prototype
  // Only the date is faked; timers stay real, so waiting still works.
  vi.useFakeTimers({ toFake: ['Date'] })
  onTestFinished(() => void vi.useRealTimers())
  vi.spyOn(Date.prototype, 'toISOString').mockImplementation(function (this: Date) {
    vi.setSystemTime(Date.now() + 1)
    return toISOString.call(this)
  })
  await goalService.setStepDone({ id: 's', goal_id: 'g', title: 'Buy shoes' }, true)
  await setStatus({ ...task, status: 'completed' }, 'pending')
  expect(await state()).toMatchObject({ done: 0, status: 'pending', finished: 0 })
})

const [monday, friday] = ['2026-03-02T09:00:00.000Z', '2026-03-06T09:00:00.000Z']
/**
 * Copies from the task row, so it must run before `DELETE FROM tasks`, or it would insert nothing.
 * The time doubles as the id, which keeps Monday's and Friday's completions apart.
 */
const finished = (at: string) =>
  `INSERT INTO task_completions (id, task_id, title, completed_at) SELECT '${at}', id, title, '${at}' FROM tasks`
const tickedOn = (at: string) =>
  `INSERT INTO goal_activity (id, goal_id, type, payload, created_at)
   VALUES ('${at}', 'g', 'step_done', '{"title":"Buy shoes"}', '${at}')`
/**
 * Leaves no completion behind, so the expected Monday can only come from the task's `updated_at`.
 */
const taskIsDone = `UPDATE tasks SET status = 'completed', updated_at = '${monday}'`

// The rows run in order on a fresh sent step, and `at` is the time it should be ticked with, null
// meaning that it stays open. A completion counts only if it is later than the last tick in the
// logbook: with both on Monday the step stays open, but a completion on Friday ticks it with
// Friday's time.
test.each([
  { name: 'its task is open', rows: [], at: null },
  { name: 'its task is open again', rows: [finished(monday)], at: null },
  { name: 'its task is done', rows: [taskIsDone], at: monday },
  { name: 'its task is done and gone', rows: [finished(monday), 'DELETE FROM tasks'], at: monday },
  {
    name: 'somebody has unticked it since',
    rows: [finished(monday), 'DELETE FROM tasks', tickedOn(monday)],
    at: null,
  },
  {
    name: 'its task was finished once more',
    rows: [finished(monday), tickedOn(monday), finished(friday), 'DELETE FROM tasks'],
    at: friday,
  },
  {
    name: 'it was never sent',
    rows: [finished(monday), taskIsDone, 'UPDATE goal_steps SET task_id = NULL'],
    at: null,
  },
])('a step that nobody has ticked when $name: $at', async ({ rows, at }) => {
  await sentStep()
  const { query } = database
  for (const sql of rows) await query(sql)
  // Whoever looks at once, and once more, ticks it once.
  await Promise.all([goalService.tickFinished(), goalService.tickFinished()])
  expect(await query('SELECT done_at FROM goal_steps')).toEqual([{ done_at: at }])
  // The planted logbook lines have a bare time as id, so the prefix picks out those written by the
  // ticking itself. Two calls at once must leave one, dated like the completion and not like the
  // call.
  const told = await query(`SELECT created_at FROM goal_activity WHERE id LIKE 'done:%'`)
  expect(told).toEqual(at ? [{ created_at: at }] : [])
})

test('a step whose finished task has gone stays open once I have unticked it, and can be sent again', async () => {
  const { task } = await sentStep()
  await setStatus(task, 'completed')
  await taskService.deleteDone([task.id])
  // The new title no longer matches the "Buy shoes" that the completion and the logbook line
  // carry, so unticking must hold without comparing titles.
  await goalService.updateStep('s', { title: 'Buy running shoes' })
  await goalService.setStepDone({ id: 's', goal_id: 'g', title: 'Buy running shoes' }, false)
  await goalService.tickFinished()
  expect(await database.query('SELECT done, task_id FROM goal_steps')).toEqual([{ done: 0, task_id: null }])
})

test('a step takes its task along, and Undo gives the task back as it was', async () => {
  const { task, state } = await sentStep()
  // A status other than the first one shows that Undo restores the old value and does not simply
  // reopen the task.
  await setStatus(task, 'progress')
  const toasts = vi.fn<ShowToast>(() => '')
  setToastSink(toasts)
  const store = await openGoalsStore()
  await store().completeStep(store().steps[0]!)
  expect(await state()).toEqual({ done: 1, status: 'completed', finished: 1, told: 1 })
  // Presses the button in the last toast. The click returns nothing to wait for, so the state is
  // polled.
  toasts.mock.lastCall![2]!.action!.onClick()
  await vi.waitFor(async () =>
    expect(await state()).toEqual({ done: 0, status: 'progress', finished: 0, told: 1 }),
  )
})

test('in a shared goal partners see what was finished in Tasks, and what they tick leaves my tasks', async () => {
  const [ada, bo] = await friends('Ada', 'Bo')
  const goalId = await share(ada, addGoal(ada), bo)
  await settle(ada, bo)
  bridgeTo(ada.store).use()
  const [first, second] = ada.steps(goalId)
  // Named after who will finish them: Ada completes the first in her tasks, Bo ticks the second in
  // the goal. Both tasks belong to Ada.
  const [mine, theirs] = [await send(first!.id, goalId), await send(second!.id, goalId)]
  const statusOf = async ({ id }: Task) => (await taskService.getAll()).find((task) => task.id === id)!.status

  await setStatus(mine, 'completed')
  await settle(ada, bo)
  expect(bo.steps(goalId)[0]).toMatchObject({ done: 1, done_by: ada.userId })

  bridgeTo(bo.store).use()
  await goalService.setStepDone({ ...second!, goal_id: goalId }, true)
  await settle(bo, ada)
  bridgeTo(ada.store).use()
  expect(await statusOf(theirs)).toBe('completed')
  // The work was Bo's.
  expect(ada.store._all('SELECT task_id FROM task_completions')).toEqual([{ task_id: mine.id }])

  bridgeTo(bo.store).use()
  // Bo unticks both steps. Ada's own finished task stays completed, since that work was hers,
  // while the one his tick had completed opens again.
  for (const step of [first!, second!]) await goalService.setStepDone({ ...step, goal_id: goalId }, false)
  await goalService.updateStep(first!.id, { title: 'Once more, but bigger' })
  await settle(bo, ada)
  bridgeTo(ada.store).use()
  expect([await statusOf(mine), await statusOf(theirs)]).toEqual(['completed', 'pending'])
  // The first step's task is still completed, yet it must not tick the step that Bo has just
  // opened, even under its new title.
  await goalService.tickFinished()
  expect(ada.steps(goalId).map(({ done }) => done)).toEqual([0, 0, 0])

  bridgeTo(bo.store).use()
  await goalService.setStepDone({ ...second!, goal_id: goalId }, true)
  await settle(bo, ada)
  bridgeTo(ada.store).use()
  expect(await statusOf(theirs)).toBe('completed')
  // In a copy of Ada's own what Bo has done is open again.
  ada.store.sharedGoals.keepSharedCopy(goalId)
  expect([await statusOf(mine), await statusOf(theirs)]).toEqual(['completed', 'pending'])
})

test('what a partner has finished waits through the tidying of all my PCs, also without Grove, and opens again', async () => {
  const [ada, bo] = await friends('Ada', 'Bo')
  const goalId = await share(ada, addGoal(ada), bo)
  // A second PC of Ada's account, with a store of its own.
  const laptop = await openDesk(ada.account)
  bridgeTo(ada.store).use()
  const [step] = ada.steps(goalId)
  const { id } = await send(step!.id, goalId, step!.title)
  // Something that only the task holds: if it were deleted and made anew from the step, this would
  // be lost.
  await taskService.update(id, { description: 'Ask for Maria' })
  // The counterpart: finished by Ada herself, it is what the tidying should take away.
  const ownTask = await taskService.create({ title: 'Water the plants' })
  await setStatus(ownTask, 'completed')

  const tick = async (done: boolean) => {
    bridgeTo(bo.store).use()
    await goalService.setStepDone({ ...step!, goal_id: goalId }, done)
    await settle(bo, ada)
    await laptop.sync()
  }
  // The clock runs three hours ahead and finished tasks may stay for one, so a task completed just
  // now is already due for deletion when the store refreshes.
  const tidy = async ({ store }: Desk) => {
    bridgeTo(store).use()
    const tasks = createTasksStore(() => new Date(Date.now() + 3 * hourMs))
    tasks.connect({ autoDeleteHours: 1, playCue: vi.fn(), celebrateCategory: vi.fn(), showError: vi.fn() })
    await tasks.value.getState().refreshTasks()
  }
  await tick(true)
  for (const pc of [laptop, ada]) await tidy(pc)
  await laptop.sync()
  await tick(false)
  // The whole table is compared on both PCs: the plants are gone, and Bo's step has its task back
  // as pending with the description intact.
  for (const { store } of [ada, laptop])
    expect(store._all('SELECT status, description FROM tasks')).toEqual([
      { status: 'pending', description: 'Ask for Maria' },
    ])
})
