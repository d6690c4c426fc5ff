// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { useSyncRefresh } from './useSyncRefresh.ts'

/**
 * vi.mock calls are moved above the imports, so the spies their factories use have to be hoisted
 * with them.
 */
const refresh = vi.hoisted(() => ({ tasks: vi.fn(), goals: vi.fn(), habits: vi.fn(), rewards: vi.fn() }))
vi.mock('@/tasks/tasksStore.tsx', () => ({ useTasks: () => ({ refreshTasks: refresh.tasks }) }))
vi.mock('@/goals/goalsStore.tsx', () => ({ useGoals: () => ({ refreshGoals: refresh.goals }) }))
vi.mock('@/habits/habitsStore.tsx', () => ({ useHabits: () => ({ refreshHabits: refresh.habits }) }))
vi.mock('@/rewards/rewardsStore.tsx', () => ({ useRewards: () => ({ refresh: refresh.rewards }) }))

afterEach(cleanup)

test('a pull that wrote rows reloads every store; an empty one does nothing', () => {
  let pulled: (tables: readonly string[]) => void = () => {}
  // Keeps the listener that the hook registers, so the test can play a pull itself. The empty
  // function it returns is the unsubscribe.
  const onApplied = (listener: typeof pulled) => ((pulled = listener), () => {})
  // Has to be in place before the hook renders, because its effect subscribes on mount.
  Object.assign(window, { AppBridge: { sync: { onApplied } } })

  const { result } = renderHook(useSyncRefresh)
  act(() => pulled([]))
  expect(result.current).toBe(0)
  // One table name is enough to reload all four stores.
  act(() => pulled(['notes']))
  expect(result.current).toBe(1)
  for (const store of Object.values(refresh)) expect(store).toHaveBeenCalledOnce()
  expect(refresh.rewards).toHaveBeenCalledWith({ quiet: true })
})
