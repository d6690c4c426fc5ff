import { dayKey } from '@/dates/dates.ts'
import type { GoalListRow, OpenGoalStep } from '@/goals/goal.ts'
import { daysSinceGoalActivity, goalStatusBucket, isGoalQuiet, nextStepByGoal } from '@/goals/goalRules.ts'
import { isTaskDone, type Task } from '@/tasks/task.ts'
import { goalProgressRatio } from './suggestions.ts'

/** A goal as the Today page shows it. */
export type GoalToday = {
  readonly goal: GoalListRow
  readonly step: OpenGoalStep | null
  /** 0 to 1. */
  readonly progress: number
  readonly quiet: boolean
  readonly quietDays: number
  /** The step is one of today's open focus tasks. */
  readonly inToday: boolean
}

const shownGoals = 3

export function goalsToday({
  goals,
  steps,
  tasks,
  now,
}: {
  readonly goals: readonly GoalListRow[]
  /** Open ones in their order. */
  readonly steps: readonly OpenGoalStep[]
  readonly tasks: readonly Task[]
  readonly now: Date
}): readonly GoalToday[] {
  const next = nextStepByGoal(steps)
  const today = dayKey(now)
  return goals
    .filter((goal) => goalStatusBucket(goal) === 'active')
    .slice(0, shownGoals)
    .map((goal) => {
      const step = next.get(goal.id) ?? null
      const task = step?.task_id ? tasks.find(({ id }) => id === step.task_id) : undefined
      return {
        goal,
        step,
        progress: goalProgressRatio(goal),
        quiet: isGoalQuiet(goal, now),
        quietDays: daysSinceGoalActivity(goal, now),
        inToday: task !== undefined && !isTaskDone(task) && task.focus_date === today,
      }
    })
}
