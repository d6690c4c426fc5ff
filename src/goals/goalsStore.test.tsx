// @vitest-environment happy-dom
import { act, renderHook, waitFor } from '@testing-library/react'
import { expect, test, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { GoalsProvider, useGoals } from './goalsStore.tsx'

/**
 * Waits for the first load to end. The answer is the hook's result object, whose current has to be
 * read again after every change, as each render replaces it.
 */
async function openStore() {
  const { result } = renderHook(useGoals, { wrapper: GoalsProvider })
  await waitFor(() => expect(result.current.loading).toBe(false))
  return result
}

test('changes write their logbook line; one that cannot be written fails nothing', async () => {
  const warn = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const database = await openPageDatabase()
  const store = await openStore()
  // act lets React finish the renders these changes cause before anything is checked.
  await act(async () => {
    const { id } = await store.current.addGoal({ title: 'Run' })
    const step = await store.current.addStep({ goal_id: id, title: 'Buy shoes' })
    const ticked = { ...step, goal_id: id }
    await store.current.setStepDone(ticked, true)
    // Fails logbook inserts alone, so the milestone itself is saved.
    const repair = database.failWhen((sql) => sql.includes('goal_activity') && sql.startsWith('INSERT'))
    await store.current.addPhase({ goal_id: id, title: 'Ready' })
    repair()
    expect(warn).toHaveBeenCalledOnce()
    await store.current.setStepDone(ticked, false)
  })
  const goalId = store.current.goals[0]!.id
  const lines = await store.current.getActivity(goalId)
  // Sorted, so the test does not depend on the order of the lines. Ready is missing because its
  // line was made to fail.
  expect(lines.map((line) => line.type).toSorted()).toEqual(['goal_created', 'step_done'])
  expect(await store.current.getGoalPhases(goalId)).toMatchObject([{ title: 'Ready' }])
  expect(await store.current.getGoalSteps(goalId)).toMatchObject([{ done: 0, done_at: null }])
})

test('only what Grove wrote into goals reloads them', async () => {
  const database = await openPageDatabase()
  // Will hold the listener that gets registered, so that the test can report written tables
  // itself.
  let applied: (tables: readonly string[]) => void = () => {}
  const onApplied = (listener: typeof applied) => {
    applied = listener
    return () => {}
  }
  // Has to be in place before the provider mounts and registers its listener.
  Object.assign(window.AppBridge as AppBridge, { social: { onApplied } })
  const store = await openStore()
  // Goes straight into the database; the store learns of it through the report below.
  await database.query("INSERT INTO goals (id, title) VALUES ('g', 'Ours')")
  act(() => applied(['habits']))
  // Habits are no part of goals, so the version stays.
  expect(store.current.dataVersion).toBe(0)
  // Two tables in one report raise the version by one, not by two.
  act(() => applied(['goal_steps', 'goals']))
  expect(store.current.dataVersion).toBe(1)
  await waitFor(() => expect(store.current.goals).toMatchObject([{ title: 'Ours' }]))
})
