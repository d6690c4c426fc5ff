import type { TaskCategory } from './categories.ts'
import type { Task } from './task.ts'

export type TodayPickerDialogProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly tasks: readonly Task[]
  readonly categories: readonly TaskCategory[]
  readonly carryOverIds: readonly string[]
  readonly openFocusCount: number
  readonly now: Date
  /** The page closes the dialog when the tasks are saved. */
  readonly onConfirm: (ids: readonly string[]) => Promise<unknown>
  readonly onCreateTask: () => void
}

export function TodayPickerDialog(_props: TodayPickerDialogProps) {
  return null
}
