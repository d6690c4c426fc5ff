import type { MouseEvent } from 'react'
import type { Anchor } from '@/ui/menus/ActionMenu.tsx'
import type { useHeldPlaces } from '@/ui/page/useHeldPlaces.ts'
import type { Task, TaskStatus } from '../task.ts'

/** One object for all rows of a window, so that a row is drawn again only when its own task changes. */
export type TaskRowActions = {
  /** A failure has been told. */
  readonly setStatus: (id: string, status: TaskStatus) => Promise<unknown>
  readonly setPriority: (id: string, priority: number) => void
  readonly openMenu: (task: Task, anchor: Anchor) => void
}

export type TaskRowProps = {
  readonly task: Task
  readonly now: Date
  readonly showCategory: boolean
  readonly actions: TaskRowActions
}

export type TaskPlaces = ReturnType<typeof useHeldPlaces<Task>>

/** What a view of many tasks gives each of its rows. */
export type TaskRowsProps = Omit<TaskRowProps, 'task'> & {
  /** In the order of the window. */
  readonly tasks: readonly Task[]
  readonly places: TaskPlaces
}

/** Opens the menu under the pressed button, not the card on which the button stands. */
export function openMenuAtButton(
  event: MouseEvent<HTMLElement>,
  task: Task,
  openMenu: TaskRowActions['openMenu'],
): void {
  event.stopPropagation()
  openMenu(task, { rect: event.currentTarget.getBoundingClientRect() })
}

export function openMenuAtPointer(
  event: MouseEvent<HTMLElement>,
  task: Task,
  openMenu: TaskRowActions['openMenu'],
): void {
  event.preventDefault()
  event.stopPropagation()
  openMenu(task, { x: event.clientX, y: event.clientY })
}

export const taskStatusLabels: Readonly<
  Record<TaskStatus, { readonly label: string; readonly next: string }>
> = {
  pending: { label: 'To do', next: 'In progress' },
  progress: { label: 'In progress', next: 'Done' },
  completed: { label: 'Done', next: 'To do' },
}

export const statusOf = (status: string): TaskStatus =>
  Object.hasOwn(taskStatusLabels, status) ? (status as TaskStatus) : 'pending'
