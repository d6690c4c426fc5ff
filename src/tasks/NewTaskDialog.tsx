import type { TaskCategory } from './categories.ts'
import type { NewTask } from './task.ts'

export type NewTaskDialogProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  readonly categories: readonly TaskCategory[]
  readonly initialCategory: string
  readonly initialToToday: boolean
  readonly onCreate: (fields: NewTask, options: { readonly addToToday: boolean }) => Promise<unknown>
  /** Missing once there are as many categories as the user may create. */
  readonly onNewCategory?: (() => void) | undefined
}

export function NewTaskDialog(_props: NewTaskDialogProps) {
  return null
}
