import { useEffect, useMemo } from 'react'
import { onDataChanged } from '@/platform/index.ts'
import { useMayAdd } from '@/store/housekeeping.ts'
import type { Task } from '@/tasks/task.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import type { GoalStep } from '../goal.ts'
import { goalService } from '../goalService.ts'

/** A task takes its step along. This sees to those that were finished where nothing knew of the step. */
export function useStepsDoneElsewhere(): void {
  const mayAdd = useMayAdd()
  useEffect(() => {
    if (!mayAdd) return
    // What cannot be written waits for the next change.
    const tick = () => void goalService.tickFinished().catch(console.warn)
    tick()
    return onDataChanged((tables) => {
      if (tables.includes('task_completions') || tables.includes('goal_steps')) tick()
    })
  }, [mayAdd])
}

/** The tasks that were made of these steps, by their ids. */
export function useLinkedTasks(steps: readonly GoalStep[]): ReadonlyMap<string, Task> {
  const ids = useMemo(() => new Set(steps.map((step) => step.task_id)), [steps])
  const tasks = useTasks((value) => value.tasks.filter((task) => ids.has(task.id)))
  return useMemo(() => new Map(tasks.map((task) => [task.id, task])), [tasks])
}
