// @vitest-environment happy-dom
import { renderHook } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import { listNameOfGoal, taskOfStep, useSendStepToTasks } from './sendStepToTasks.ts'

const tasks = { addTask: vi.fn(async () => ({ id: 't' })), deleteTask: vi.fn(async () => true) }
const goals = { updateStep: vi.fn().mockRejectedValue(new Error('The disk is full')), logActivity: vi.fn() }
vi.mock('@/tasks/tasksStore.tsx', () => ({ useTasks: () => tasks }))
vi.mock('./goalsStore.tsx', () => ({ useGoals: () => goals }))

test.each([
  ['', 'Goal'],
  ['Run 10 km', 'Run 10 km'],
  ['a'.repeat(55), 'a'.repeat(40)],
  [`${'a'.repeat(39)}🎯 now`, 'a'.repeat(39)],
  [`${'a'.repeat(38)}🎯 now`, `${'a'.repeat(38)}🎯`],
  [`${'a'.repeat(36)}👩‍🚀 now`, 'a'.repeat(36)],
])('the list of the goal "%s" is "%s"', (title, name) => {
  expect(listNameOfGoal(title)).toBe(name)
})

test('a step becomes a task of medium priority, and what the caller says wins', () => {
  const step = {
    id: 's',
    goal_id: 'g',
    title: 'Buy shoes',
    estimate_minutes: 45,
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
  const planned = taskOfStep({ step, goalTitle: 'Run', extra: { estimated_minutes: 30 } })
  expect(planned).toMatchObject({ estimated_minutes: 30, description: 'Step from goal "Run".' })
})

test('a step that could not be linked leaves no task behind, so that sending it again makes one', async () => {
  const { result } = renderHook(useSendStepToTasks)
  const step = { id: 's', goal_id: 'g', title: 'Buy shoes', estimate_minutes: 0, due_at: null }
  await expect(result.current({ step, goalTitle: 'Run' })).rejects.toThrow('disk')
  expect(tasks.deleteTask).toHaveBeenCalledWith('t')
})
