import type { Anchor } from '@/ui/ActionMenu.tsx'
import type { TaskCategory } from '../categories.ts'
import type { Task } from '../task.ts'
import type { WindowDesk } from './windowDesk.ts'

export type TaskWindowDeskProps = {
  readonly desk: WindowDesk
  readonly tasks: readonly Task[]
  readonly categoriesByName: ReadonlyMap<string, TaskCategory>
  readonly now: Date
  readonly onAddTask: (categoryName: string) => void
  readonly onTaskMenu: (task: Task, anchor: Anchor) => void
}

export function TaskWindowDesk(_props: TaskWindowDeskProps) {
  return null
}
