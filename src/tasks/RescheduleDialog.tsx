import type { TaskCategory } from './categories.ts'
import type { Task } from './task.ts'

export type RescheduleDialogProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly tasks: readonly Task[]
  readonly categoriesByName: ReadonlyMap<string, TaskCategory>
  readonly now: Date
  /** An ISO time, or null to remove the date. False when it could not be saved. */
  readonly onSetDue: (task: Task, due: string | null) => Promise<boolean>
}

export function RescheduleDialog(_props: RescheduleDialogProps) {
  return null
}
