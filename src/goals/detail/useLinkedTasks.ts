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

/** What there is of the tasks that were made of steps. */
function useLinkedWork(steps: readonly GoalStep[]) {
  const ids = useMemo(() => new Set(steps.flatMap((step) => step.task_id ?? [])), [steps])
  const tasks = useTasks((value) => value.tasks.filter((task) => ids.has(task.id)))
  const completions = useTasks((value) => value.completions.filter((entry) => ids.has(entry.task_id)))
  return useMemo(() => ({ tasks, completions }), [tasks, completions])
}

/**
 * Ticks the steps whose tasks were finished where nothing knew of the step: on another PC, which has no link from a
 * shared step to the task, or by an older version. Everywhere else a task takes its step along.
 */
export function useStepsDoneElsewhere(): void {
  const steps = useGoals((value) => value.steps.filter((step) => step.task_id && !step.done))
  const tickStepForTask = useGoals((value) => value.tickStepForTask)
  const mayAdd = useMayAdd()
  const work = useLinkedWork(steps)
  const [reopened] = useStored(reopenedSteps)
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
}

/** The tasks that were made of these steps. */
export function useLinkedTasks(steps: readonly GoalStep[]) {
  const work = useLinkedWork(steps)
  const [, setReopened] = useStored(reopenedSteps)
  return {
    tasksById: useMemo(() => new Map<string, Task>(work.tasks.map((task) => [task.id, task])), [work]),
    /** Called before a step is unticked by hand: its task may be there no more, and cannot be opened with it. */
    keepOpen(step: GoalStep): void {
      const time = finishedAt(step.task_id, work)
      if (time) setReopened((before) => ({ ...before, [step.id]: time }))
    },
  }
}
