import type { GoalListRow, GoalStatus } from '../goal.ts'
import { goalStatusBucket } from '../goalRules.ts'

const achievedAt = (goal: GoalListRow) => goal.achieved_at ?? ''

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
