import { addDays, isSameDay } from 'date-fns'
import {
  dueDateOf,
  estimateOf,
  isOverdue,
  isTaskDone,
  smartOrder,
  type Task,
  type TaskStatus,
} from './task.ts'

export const taskSortOptions = [
  { key: 'smart', label: 'Smart order', hint: 'Priority, then due date' },
  { key: 'due', label: 'Due date', hint: 'Soonest first' },
  { key: 'priority', label: 'Priority', hint: 'Highest first' },
  { key: 'duration', label: 'Duration', hint: 'Quickest first' },
] as const
export type TaskSortKey = (typeof taskSortOptions)[number]['key']

/** What each order compares, smallest first; null stands last in both directions. */
const sortValues: Readonly<Record<Exclude<TaskSortKey, 'smart'>, (task: Task) => number | null>> = {
  due: (task) => dueDateOf(task)?.getTime() ?? null,
  priority: (task) => -(Number(task.priority) || 0),
  duration: (task) => (estimateOf(task) > 0 ? estimateOf(task) : null),
}

/** Equal tasks keep the smart order, also when the list is reversed. */
export function sortTasks(tasks: readonly Task[], key: TaskSortKey = 'smart', reverse = false): Task[] {
  const smart = smartOrder(tasks)
  if (key === 'smart') return reverse ? smart.reverse() : smart
  if (!Object.hasOwn(sortValues, key)) throw new Error(`Unknown sort key: ${String(key)}`)

  const direction = reverse ? -1 : 1
  return smart
    .map((task) => ({ task, value: sortValues[key](task) }))
    .sort((a, b) => {
      if (a.value === null || b.value === null) return Number(a.value === null) - Number(b.value === null)
      return (a.value - b.value) * direction
    })
    .map((entry) => entry.task)
}

export type TaskFilter = {
  readonly status?: 'all' | 'open' | TaskStatus
  readonly priority?: 'any' | number | string
  readonly due?: 'any' | 'none' | 'overdue' | 'today' | 'week'
  readonly query?: string
}

function isDueIn(range: NonNullable<TaskFilter['due']>, task: Task, now: Date, weekEnd: Date): boolean {
  if (range === 'any') return true
  if (range === 'none') return !task.due_at
  if (range === 'overdue') return isOverdue(task, now)
  const due = dueDateOf(task)
  if (!due) return false
  return range === 'today' ? isSameDay(due, now) : due >= now && due <= weekEnd
}

export function filterTasks(
  tasks: readonly Task[],
  { status = 'all', priority = 'any', due = 'any', query = '' }: TaskFilter = {},
  now: Date = new Date(),
): Task[] {
  const words = query.trim().toLowerCase()
  const weekEnd = addDays(now, 7)
  return tasks.filter(
    (task) =>
      (status === 'all' || (status === 'open' ? !isTaskDone(task) : task.status === status)) &&
      (priority === 'any' || (Number(task.priority) || 0) === Number(priority)) &&
      isDueIn(due, task, now, weekEnd) &&
      (words === '' || `${task.title} ${task.description ?? ''}`.toLowerCase().includes(words)),
  )
}
