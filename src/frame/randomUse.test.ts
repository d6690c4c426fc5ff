import { expect, onTestFinished, test, vi } from 'vitest'
import { goalService } from '@/goals/goalService.ts'
import { habitService } from '@/habits/habitService.ts'
import { seededRandom } from '@/random/seeded.ts'
import { setToastSink, type ToastAction } from '@/ui/toasts/toastSink.ts'
import { createTasksStore } from '@/tasks/createTasksStore.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'

/** More of them after a change of the stores: `RANDOM_RUNS=500`. */
const runs = Number(process.env.RANDOM_RUNS) || 20
const steps = 40

/** Rows that no order of clicks, Undos and failed writes may leave behind. */
const wrongRows = {
  'completed tasks without their one line of history, or open ones with one': `SELECT t.id FROM tasks t
    WHERE (t.status = 'completed') != (SELECT COUNT(*) FROM task_completions c WHERE c.task_id = t.id)`,
  'steps without their milestone': `SELECT id FROM goal_steps
    WHERE phase_id IS NOT NULL AND phase_id NOT IN (SELECT id FROM goal_phases)`,
  'days with two logs': 'SELECT habit_id FROM habit_logs GROUP BY habit_id, day HAVING COUNT(*) > 1',
  'logs without their habit': 'SELECT id FROM habit_logs WHERE habit_id NOT IN (SELECT id FROM habits)',
}

test('random use with failing writes leaves no wrong row', { timeout: 60_000 + runs * 5000 }, async () => {
  vi.spyOn(console, 'error').mockReturnValue()
  const undos: ToastAction[] = []
  setToastSink((_message, _type, options) => {
    if (options?.action) undos.push(options.action)
    return ''
  })
  onTestFinished(() => setToastSink(null))

  const found: string[] = []
  for (let run = 0; run < runs; run += 1) {
    const random = seededRandom(run + 1)
    const pick = <T>(list: readonly T[]): T | undefined => list[Math.floor(random() * list.length)]
    const database = await openPageDatabase()
    const store = createTasksStore()
    const close = store.open()
    const { addTask, updateTaskStatus, toggleTaskStatus, deleteTaskWithUndo, updateTask } =
      store.value.getState()
    for (const title of ['A', 'B', 'C']) await addTask({ title })
    const goal = await goalService.createGoal({ title: 'Goal' })
    const habit = await habitService.create({ title: 'Habit' })
    const days = [0, 1, 2].map((back) => new Date(Date.now() - back * 86_400_000))
    undos.length = 0

    const actions: (() => Promise<unknown> | void)[] = [
      () =>
        updateTaskStatus(
          pick(store.value.getState().tasks)?.id ?? '',
          pick(['pending', 'progress', 'completed'] as const)!,
        ),
      () => {
        const task = pick(store.value.getState().tasks)
        return task && toggleTaskStatus(task.id, task.status)
      },
      () => updateTask(pick(store.value.getState().tasks)?.id ?? '', { title: `T${random()}` }),
      () => deleteTaskWithUndo(pick(store.value.getState().tasks)?.id ?? ''),
      () => undos.pop()?.onClick(),
      async () => {
        const { id } = await goalService.createPhase({ goal_id: goal.id, title: 'Milestone' })
        await goalService.createStep({ goal_id: goal.id, phase_id: id, title: 'Step' })
      },
      async () => {
        const phase = pick(await goalService.getPhasesByGoalId(goal.id))
        if (!phase) return
        const captured = await goalService.capturePhase(phase.id)
        await goalService.deletePhase(phase.id)
        if (random() < 0.5) await goalService.restoreCaptured(captured)
      },
      () => habitService.toggleLog(habit, pick(days)!),
      () => habitService.setLog(habit, pick(days)!, pick(['done', 'more', 'skip', null] as const)),
    ]
    database.failWhen((sql) => !sql.startsWith('SELECT') && random() < 0.25)
    const underWay: Promise<unknown>[] = []
    for (let step = 0; step < steps; step += 1) {
      const work = Promise.resolve(pick(actions)!()).catch(() => undefined)
      underWay.push(work)
      if (random() < 0.6) await work
    }
    await Promise.all(underWay)
    database.failWhen(() => false)
    await store.value.getState().refreshTasks()
    await new Promise((resolve) => setTimeout(resolve, 5))
    await store.value.getState().refreshTasks()

    for (const [complaint, sql] of Object.entries(wrongRows))
      if ((await database.query(sql)).length > 0) found.push(`run ${run + 1}: ${complaint}`)
    const shown = store.value.getState().tasks.map(({ id, title, status }) => ({ id, title, status }))
    const stored = await database.query('SELECT id, title, status FROM tasks ORDER BY created_at DESC')
    if (JSON.stringify(shown) !== JSON.stringify(stored))
      found.push(`run ${run + 1}: shown other than stored`)
    close()
  }
  expect(found).toEqual([])
})
