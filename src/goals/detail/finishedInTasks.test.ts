import { expect, test } from 'vitest'
import type { Task, TaskCompletion } from '@/tasks/task.ts'
import type { GoalStep } from '../goal.ts'
import { stepsToTick, type ReopenedSteps } from './finishedInTasks.ts'

const step = { id: 's', task_id: 't', done: 0 } as GoalStep
const task = (status: string) => ({ id: 't', status, updated_at: '2026-03-02' }) as Task
const completed = (day: string) => ({ task_id: 't', completed_at: day }) as TaskCompletion

const never: ReopenedSteps = {}
test.each([
  ['its task is open', false, [task('progress')], [], never],
  ['its task is done', true, [task('completed')], [], never],
  ['its task is done and gone', true, [], [completed('2026-03-02')], never],
  ['the user has unticked it since', false, [], [completed('2026-03-02')], { s: '2026-03-02' }],
  [
    'its task was finished once more',
    true,
    [],
    [completed('2026-03-05'), completed('2026-03-02')],
    { s: '2026-03-02' },
  ],
])('a step when %s', (_name, ticks, tasks, completions, reopened) => {
  expect(stepsToTick([step], { tasks, completions }, reopened)).toEqual(ticks ? [step] : [])
})

test('a step that was never sent, or is ticked, is left alone', () => {
  const work = { tasks: [task('completed')], completions: [] }
  expect(
    stepsToTick(
      [
        { ...step, task_id: null },
        { ...step, done: 1 },
      ],
      work,
      {},
    ),
  ).toEqual([])
})
