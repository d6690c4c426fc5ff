import type { GoalStep } from '../goal.ts'

/** "1.5h" or "45m" of the open steps; nothing when none has an estimate. */
export function timeLeft(steps: readonly Pick<GoalStep, 'done' | 'estimate_minutes'>[]): string | null {
  const left = steps.reduce((sum, step) => sum + (step.done ? 0 : (step.estimate_minutes ?? 0)), 0)
  if (left <= 0) return null
  return left >= 60 ? `${Math.round(left / 6) / 10}h` : `${left}m`
}
