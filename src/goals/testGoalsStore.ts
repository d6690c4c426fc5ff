import { expect, onTestFinished, vi } from 'vitest'
import { createGoalsStore } from './goalsStore.tsx'

/** The store over the database of the test, as soon as it has read it. */
export async function openGoalsStore() {
  const { value, open } = createGoalsStore()
  onTestFinished(open())
  await vi.waitFor(() => expect(value.getState().loading).toBe(false))
  return value.getState
}
