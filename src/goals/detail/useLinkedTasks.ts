import { useEffect, useMemo, useRef } from 'react'
import { isRecord } from '@/platform/pageStorage.ts'
import { useMayAdd } from '@/store/housekeeping.ts'
import { storedValue, useStored } from '@/store/storedValue.ts'
import type { Task } from '@/tasks/task.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import type { GoalStep } from '../goal.ts'
import { useGoals } from '../goalsStore.tsx'
import { finishedAt, stepsToTick, type ReopenedSteps } from './finishedInTasks.ts'

const reopenedSteps = storedValue<ReopenedSteps>({
  key: 'goal_steps_reopened',
  fallback: {},
  parse: (stored) =>
    isRecord(stored) && Object.values(stored).every((time) => typeof time === 'string')
      ? (stored as ReopenedSteps)
      : undefined,
})

/** Follows the tasks that were made from steps, and ticks a step when its task is finished there. */
export function useLinkedTasks(steps: readonly GoalStep[]) {
  const tickStepForTask = useGoals((value) => value.tickStepForTask)
  const mayAdd = useMayAdd()
  const ids = useMemo(() => new Set(steps.flatMap((step) => step.task_id ?? [])), [steps])
  const tasks = useTasks((value) => value.tasks.filter((task) => ids.has(task.id)))
  const completions = useTasks((value) => value.completions.filter((entry) => ids.has(entry.task_id)))
  const work = useMemo(() => ({ tasks, completions }), [tasks, completions])
  const [reopened, setReopened] = useStored(reopenedSteps)
  /** A tick that could not be written has been told once, and is not tried without end. */
  const tried = useRef(new Set<string>())

  useEffect(() => {
    if (!mayAdd) return
    for (const step of stepsToTick(steps, work, reopened)) {
      const time = finishedAt(step.task_id, work)!
      const attempt = `${step.id} ${time}`
      if (tried.current.has(attempt)) continue
      tried.current.add(attempt)
      void tickStepForTask(step, time)
    }
  }, [mayAdd, tickStepForTask, steps, work, reopened])

  return {
    tasksById: useMemo(() => new Map<string, Task>(tasks.map((task) => [task.id, task])), [tasks]),
    /** Called before a step is unticked by hand. */
    keepOpen(step: GoalStep): void {
      const time = finishedAt(step.task_id, work)
      if (time) setReopened((before) => ({ ...before, [step.id]: time }))
    },
  }
}
