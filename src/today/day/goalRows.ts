import { dayKey } from '@/dates/dates.ts'
import type { GoalListRow, GoalStep } from '@/goals/goal.ts'
import { nextStepByGoal, type Roads } from '@/goals/goalLists.ts'
import { daysSinceGoalActivity, goalStatusBucket, isGoalQuiet } from '@/goals/goalRules.ts'
import { isTaskDone, type Task } from '@/tasks/task.ts'

/** A goal as the Today page shows it. */
export type GoalToday = {
  readonly goal: GoalListRow
  readonly step: GoalStep | null
  readonly quiet: boolean
  readonly quietDays: number
  /** The step is one of today's open focus tasks. */
  readonly inToday: boolean
}

const shownGoals = 3

export function goalsToday({
  goals,
  milestones,
  steps,
  tasks,
  now,
}: Omit<Roads, 'goals'> & {
  readonly goals: readonly GoalListRow[]
  readonly tasks: readonly Task[]
  readonly now: Date
}): readonly GoalToday[] {
  const next = nextStepByGoal({ goals, milestones, steps })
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
        quiet: isGoalQuiet(goal, now),
        quietDays: daysSinceGoalActivity(goal, now),
        inToday: task !== undefined && !isTaskDone(task) && task.focus_date === today,
      }
    })
}
