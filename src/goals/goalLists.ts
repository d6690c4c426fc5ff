import { groupRows } from '@/store/groupRows.ts'
import type { Goal, GoalActivity, GoalListRow, GoalRows, GoalStatus, GoalStep } from './goal.ts'
import { goalProgress, goalStatusBucket } from './goalRules.ts'

/** What the screens show of the goals, made of the rows of the store. */

export const byGoal = <Row extends { readonly goal_id: string }>(rows: readonly Row[]) =>
  groupRows(rows, ({ goal_id }) => goal_id)

export function goalListRows({ goals, milestones, steps, activity }: GoalRows): readonly GoalListRow[] {
  const milestonesOf = byGoal(milestones)
  const stepsOf = byGoal(steps)
  const linesOf = byGoal(activity)
  return goals.map((goal) => {
    const road = milestonesOf.get(goal.id) ?? []
    const ownSteps = stepsOf.get(goal.id) ?? []
    return {
      ...goal,
      progress: goalStatusBucket(goal) === 'achieved' ? 1 : goalProgress(road, ownSteps),
      total_phases: road.length,
      completed_phases: road.filter(({ status }) => status === 'completed').length,
      total_steps: ownSteps.length,
      done_steps: ownSteps.filter(({ done }) => done).length,
      last_activity_at: linesOf.get(goal.id)?.[0]?.created_at ?? null,
    }
  })
}

/** What leads to the goals. */
export type Roads = Omit<GoalRows, 'activity'>

/** Of all active goals, milestone after milestone. */
export function openSteps({ goals, milestones, steps }: Roads): readonly GoalStep[] {
  const active = new Set(goals.flatMap((goal) => (goalStatusBucket(goal) === 'active' ? goal.id : [])))
  const places = new Map(milestones.map(({ id, order_index }) => [id, order_index ?? 0]))
  const placeOf = ({ phase_id }: GoalStep) => places.get(phase_id ?? '') ?? 0
  return steps
    .filter((step) => !step.done && active.has(step.goal_id))
    .sort((a, b) => placeOf(a) - placeOf(b))
}

/** What a partner holds is theirs to do. */
export const stepsToDo = (roads: Roads): readonly GoalStep[] =>
  openSteps(roads).filter((step) => !step.shared_id || !step.assignee_id)

/** The next step of each active goal that I can do. What was left over in a finished milestone waits for nobody. */
export function nextStepByGoal(roads: Roads): ReadonlyMap<string, GoalStep> {
  const finished = new Set(roads.milestones.flatMap(({ id, status }) => (status === 'completed' ? id : [])))
  const next = new Map<string, GoalStep>()
  for (const step of stepsToDo(roads))
    if (!next.has(step.goal_id) && !finished.has(step.phase_id ?? '')) next.set(step.goal_id, step)
  return next
}

/** My own ticks only. */
export const stepsDoneSince = (steps: readonly GoalStep[], since: string): readonly GoalStep[] =>
  steps.filter(({ done, done_by, done_at }) => done && done_by === null && (done_at ?? '') >= since)

const shownLines = 50

export const logbookOf = (goalId: string, activity: readonly GoalActivity[]): readonly GoalActivity[] =>
  activity.filter((line) => line.goal_id === goalId).slice(0, shownLines)

const achievedAt = (goal: Goal) => goal.achieved_at ?? ''

/** Active and someday as the store has them, the latest achieved first. */
export function goalBuckets(
  goals: readonly GoalListRow[],
): Readonly<Record<GoalStatus, readonly GoalListRow[]>> {
  const of = (status: GoalStatus) => goals.filter((goal) => goalStatusBucket(goal) === status)
  return {
    active: of('active'),
    someday: of('someday'),
    achieved: of('achieved').toSorted((a, b) =>
      achievedAt(a) === achievedAt(b) ? 0 : achievedAt(a) < achievedAt(b) ? 1 : -1,
    ),
  }
}

/** In the order in which they are first met. */
export const areasOf = (goals: readonly GoalListRow[]): readonly string[] => [
  ...new Set(goals.flatMap((goal) => goal.category || [])),
]
