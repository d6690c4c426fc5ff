// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react'
import { expect, onTestFinished, test, vi } from 'vitest'
import { categoriesValue } from '@/tasks/categories/categoryList.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { ensureGoalCategory, listNameOfGoal, taskOfStep, useSendStepToTasks } from './sendStepToTasks.ts'

vi.mock('./goalsStore.tsx', () => ({ useGoals: () => vi.fn() }))
// The factory is hoisted above the imports, so it loads the store itself. The hook ignores its
// selector and hands out the real `addTask`, so the last test writes to a real database.
vi.mock('@/tasks/tasksStore.tsx', async () => {
  const { createTasksStore } = await import('@/tasks/createTasksStore.ts')
  const { addTask } = createTasksStore().value.getState()
  return { useTasks: () => addTask }
})

// Lengths count UTF-16 units. 🎯 takes two: after 39 letters it would make 41 and is left out,
// after 38 it fits exactly. The astronaut is one sign of five units, so after 36 letters it goes
// as a whole. The Sunday title is cut right after a space, which is trimmed.
test.each([
  ['', 'Goal'],
  ['Run 10 km', 'Run 10 km'],
  ['Learn enough Portuguese for the Azores trip', 'Learn enough Portuguese for the Azores t'],
  ['Write one letter every single Sunday to Grandma', 'Write one letter every single Sunday to'],
  ['a'.repeat(55), 'a'.repeat(40)],
  [`${'a'.repeat(39)}🎯 now`, 'a'.repeat(39)],
  [`${'a'.repeat(38)}🎯 now`, `${'a'.repeat(38)}🎯`],
  [`${'a'.repeat(36)}👩‍🚀 now`, 'a'.repeat(36)],
])('the list of the goal "%s" is "%s"', (title, name) => {
  expect(listNameOfGoal(title)).toBe(name)
})

test.each(['Learn enough Portuguese for the Azores', 'Learn enough Portuguese for the Azores trip'])(
  'a list that the goal has as "%s" goes on',
  (name) => {
    // The lists are shared by the tests. If the 38-unit list of the first run stayed, the second
    // would find it before the whole title.
    onTestFinished(() => void categoriesValue.set([]))
    ensureGoalCategory(name, null)
    expect(listNameOfGoal('Learn enough Portuguese for the Azores trip')).toBe(name)
  },
)

test('a step becomes a task of medium priority, and what the caller says wins', () => {
  const step = {
    id: 's',
    goal_id: 'g',
    title: 'Buy shoes',
    estimate_minutes: 45,
    shared_id: null,
    due_at: '2026-03-01T16:00:00.000Z',
  }
  const request = { step, goalTitle: 'Run', phaseTitle: 'Get ready' }
  expect(taskOfStep(request)).toEqual({
    title: 'Buy shoes',
    category: 'Run',
    priority: 1,
    estimated_minutes: 45,
    due_at: step.due_at,
    description: 'Step from goal "Run", milestone "Get ready".',
  })
  // `extra` turns 45 minutes into 30, and without a phase the milestone drops out of the
  // description.
  const planned = taskOfStep({ step, goalTitle: 'Run', extra: { estimated_minutes: 30 } })
  expect(planned).toMatchObject({ estimated_minutes: 30, description: 'Step from goal "Run".' })
})

test('a step that could not be linked leaves no task behind, so that sending it again makes one', async () => {
  const { query, failWhen } = await openPageDatabase()
  await query("INSERT INTO goal_steps (id, goal_id, title) VALUES ('s', 'g', 'Buy shoes')")
  // The left join also shows a task that no step points to, so a half-done sending could not hide.
  const tasksAndLinks = () =>
    query('SELECT t.title, s.id AS step FROM tasks t LEFT JOIN goal_steps s ON s.task_id = t.id')
  const { result } = renderHook(useSendStepToTasks)
  const request = {
    step: { id: 's', goal_id: 'g', title: 'Buy shoes', estimate_minutes: 0, due_at: null, shared_id: null },
    goalTitle: 'Run',
  }
  // Only the linking statement fails; the task must vanish with it.
  const mend = failWhen((sql) => sql.startsWith('UPDATE goal_steps'))
  await expect(result.current(request)).rejects.toThrow('disk')
  expect(await tasksAndLinks()).toEqual([])
  mend()
  await result.current(request)
  expect(await tasksAndLinks()).toEqual([{ title: 'Buy shoes', step: 's' }])
})
