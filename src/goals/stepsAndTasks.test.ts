import { expect, test, vi } from 'vitest'
import { completionOf, taskService } from '@/tasks/taskService.ts'
import type { Task, TaskStatus } from '@/tasks/task.ts'
import { createTasksStore } from '@/tasks/createTasksStore.ts'
import { hourMs } from '@/dates/milliseconds.ts'
import { setToastSink, type ShowToast } from '@/ui/toasts/toastSink.ts'
import { addGoal, friends, otherPcOf, settle, share, type Desk } from '../../cloud/testDesks.ts'
import { bridgeTo, openPageDatabase } from '../../tests/pageDatabase.ts'
import { goalService, linkToTask } from './goalService.ts'
import { openGoalsStore } from './testGoalsStore.ts'

vi.mock('@/sound/cues.ts', () => ({ playCue: vi.fn() }))

const send = async (id: string, shared_id: string | null = null, title = 'Buy shoes'): Promise<Task> => {
  const task = taskService.newTask({ title })
  await taskService.add(task, [linkToTask({ id, shared_id }, task.id)])
  return task
}
const setStatus = (task: Task, status: TaskStatus) =>
  taskService.updateWithHistory(task, { status }, completionOf(task, false))

/** One goal with one step, which is a task. */
async function sentStep() {
  const { query } = await openPageDatabase()
  await query("INSERT INTO goals (id, title) VALUES ('g', 'Run')")
  await query("INSERT INTO goal_phases (id, goal_id, title) VALUES ('p', 'g', 'First')")
  await query("INSERT INTO goal_steps (id, goal_id, phase_id, title) VALUES ('s', 'g', 'p', 'Buy shoes')")
  const task = await send('s')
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
  expect(await state()).toEqual({ done: 0, status: 'pending', finished: 0, told: 1 })
})

test('a step takes its task along, and Undo gives the task back as it was', async () => {
  const { task, state } = await sentStep()
  await setStatus(task, 'progress')
  const toasts = vi.fn<ShowToast>(() => '')
  setToastSink(toasts)
  const store = await openGoalsStore()
  await store().completeStep(store().steps[0]!)
  expect(await state()).toEqual({ done: 1, status: 'completed', finished: 1, told: 1 })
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
  for (const step of [first!, second!]) await goalService.setStepDone({ ...step, goal_id: goalId }, false)
  await settle(bo, ada)
  bridgeTo(ada.store).use()
  expect([await statusOf(mine), await statusOf(theirs)]).toEqual(['completed', 'pending'])

  bridgeTo(bo.store).use()
  await goalService.setStepDone({ ...second!, goal_id: goalId }, true)
  await settle(bo, ada)
  bridgeTo(ada.store).use()
  expect(await statusOf(theirs)).toBe('completed')
  // In a copy of Ada's own what Bo has done is open again.
  ada.store.sharedGoals.keepSharedCopy(goalId)
  expect([await statusOf(mine), await statusOf(theirs)]).toEqual(['completed', 'pending'])
})

test('what a partner has finished waits through the tidying of all my PCs, and opens again with its step', async () => {
  const [ada, bo] = await friends('Ada', 'Bo')
  const goalId = await share(ada, addGoal(ada), bo)
  const laptop = await otherPcOf(ada)
  bridgeTo(ada.store).use()
  const [step] = ada.steps(goalId)
  const { id } = await send(step!.id, goalId, step!.title)
  await taskService.update(id, { description: 'Ask for Maria' })
  const ownTask = await taskService.create({ title: 'Water the plants' })
  await setStatus(ownTask, 'completed')

  const tick = async (done: boolean) => {
    bridgeTo(bo.store).use()
    await goalService.setStepDone({ ...step!, goal_id: goalId }, done)
    await settle(bo, ada, laptop)
  }
  const tidy = async ({ store }: Desk) => {
    bridgeTo(store).use()
    const tasks = createTasksStore(() => new Date(Date.now() + 3 * hourMs))
    tasks.connect({ autoDeleteHours: 1, playCue: vi.fn(), celebrateCategory: vi.fn(), showError: vi.fn() })
    await tasks.value.getState().refreshTasks()
  }
  await tick(true)
  for (const pc of [laptop, ada]) await tidy(pc)
  await settle(laptop, ada)
  await tick(false)
  for (const { store } of [ada, laptop])
    expect(store._all('SELECT status, description FROM tasks')).toEqual([
      { status: 'pending', description: 'Ask for Maria' },
    ])

  await tick(true)
  await goalService.deleteStep(step!.id)
  await settle(bo, ada, laptop)
  await tidy(ada)
  expect(ada.store._all('SELECT id FROM tasks')).toEqual([])
})
