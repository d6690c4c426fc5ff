import type { Task, TaskCompletion } from '@/tasks/task.ts'
import type { GoalStep } from '../goal.ts'

/** Of what was made from steps: the tasks that are there, and the history of those that were finished. */
export type LinkedWork = {
  readonly tasks: readonly Task[]
  /** Newest first. */
  readonly completions: readonly TaskCompletion[]
}

/** When the task of a step was last finished; the task itself may have gone since. */
export function finishedAt(taskId: string | null, { tasks, completions }: LinkedWork): string | null {
  if (!taskId) return null
  const completion = completions.find((entry) => entry.task_id === taskId)
  if (completion) return completion.completed_at
  const task = tasks.find((entry) => entry.id === taskId)
  return task?.status === 'completed' ? (task.updated_at ?? task.created_at) : null
}

/** By step id, the completion after which the user unticked it here. */
export type ReopenedSteps = Readonly<Record<string, string>>

/** Open steps whose task is done. One that the user has unticked waits for its task to be finished anew. */
export const stepsToTick = (
  steps: readonly GoalStep[],
  work: LinkedWork,
  reopened: ReopenedSteps,
): readonly GoalStep[] =>
  steps.filter((step) => {
    if (step.done) return false
    const time = finishedAt(step.task_id, work)
    return time !== null && !(Object.hasOwn(reopened, step.id) && time <= reopened[step.id]!)
  })
