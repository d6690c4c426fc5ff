import { expect, test } from 'vitest'
import { listNameOfGoal, taskOfStep } from './sendStepToTasks.ts'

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
