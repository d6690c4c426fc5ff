import type { WeekTaskStats } from './taskRules.ts'

export type TaskProgressCardProps = {
  readonly stats: WeekTaskStats
  readonly focusMinutesToday: number
  readonly dailyGoalHours: number
  /** Opens the dialog for all tasks that need a new date. */
  readonly onReschedule: () => void
}

export function TaskProgressCard(_props: TaskProgressCardProps) {
  return <section />
}
