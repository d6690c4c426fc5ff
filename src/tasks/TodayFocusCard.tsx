import type { TaskCategory } from './categories.ts'
import type { Task, TaskCompletion } from './task.ts'
import type { FocusCounts, TaskNudge } from './taskRules.ts'

export type TodayFocusCardProps = {
  readonly now: Date
  readonly progress: FocusCounts
  readonly nudges: readonly TaskNudge[]
  readonly carryOver: readonly Task[]
  readonly categoriesByName: ReadonlyMap<string, TaskCategory>
  /** Newest first. */
  readonly doneToday: readonly TaskCompletion[]
  /** Whether any task is open. */
  readonly hasAnyTasks: boolean
  readonly highlight: boolean
  readonly doneOpen: boolean
  readonly onToggleDone: () => void
  /** Settles when the task is saved, or has gone back to where it was. */
  readonly onComplete: (task: Task) => Promise<unknown>
  readonly onStartFocus: (task: Task) => void
  readonly onRemove: (task: Task) => void
  readonly onOpenPicker: () => void
  readonly onCreateTask: () => void
  readonly onOpenWindow: () => void
  readonly onCarryAdd: () => void
  readonly onCarryDismiss: () => void
  readonly onNudgeAction: (nudge: TaskNudge) => void
  readonly onNudgeDismiss: (nudge: TaskNudge) => void
}

export function TodayFocusCard(_props: TodayFocusCardProps) {
  return <section data-tour="today-focus" />
}
