/*
 * Subscribes to applied pulls and reloads tasks, goals, habits and rewards when a pull names at
 * least one table, whichever it is.
 */
import { useEffect, useEffectEvent, useState } from 'react'
import { useGoals } from '@/goals/goalsStore.tsx'
import { useHabits } from '@/habits/habitsStore.tsx'
import { onSyncApplied } from '@/platform/index.ts'
import { useRewards } from '@/rewards/rewardsStore.tsx'
import { useTasks } from '@/tasks/tasksStore.tsx'

/** Reloads the stores after every pull that wrote rows, and counts those pulls. */
export function useSyncRefresh(): number {
  const { refreshTasks } = useTasks()
  const { refreshGoals } = useGoals()
  const { refreshHabits } = useHabits()
  const { refresh: refreshRewards } = useRewards()
  const [pulls, setPulls] = useState(0)

  // An effect event sees the refresh functions of the latest render, so the effect below can
  // subscribe once, with no dependencies, and not call outdated ones.
  const onApplied = useEffectEvent((tables: readonly string[]) => {
    if (tables.length === 0) return
    void refreshTasks()
    void refreshGoals()
    void refreshHabits()
    void refreshRewards({ quiet: true })
    setPulls((count) => count + 1)
  })
  useEffect(() => onSyncApplied((tables) => onApplied(tables)), [])
  return pulls
}
