import { dayKey, parseDateValue } from '@/dates/dates.ts'

export {
  dayKey,
  formatMinutes,
  formatTimeOfDay,
  quotedTitle,
  toDateTimeInputValue,
  truncateText,
} from '@/dates/dates.ts'

export type TaskStatus = 'pending' | 'progress' | 'completed'

/** A row of `tasks`. Times are ISO texts in UTC, days are local day keys. */
export type Task = {
  readonly id: string
  readonly title: string
  readonly description: string | null
  /** The name of a category, not a reference: deleting the category leaves the text here. */
  readonly category: string | null
  readonly priority: number | null
  /** Marks picks of old versions; a task is in Today's Focus by its `focus_date` alone. */
  readonly is_today_focus: number | null
  readonly focus_date: string | null
  readonly status: TaskStatus
  /** The deadline; `planned_start` and `planned_minutes` say when the work will be done. */
  readonly due_at: string | null
  /** 0 or null: no estimate. */
  readonly estimated_minutes: number | null
  readonly planned_start: string | null
  readonly planned_minutes: number | null
  readonly created_at: string
  /** For a completed task, the time from which its automatic removal counts. */
  readonly updated_at: string | null
}

export type TaskFields = Partial<Omit<Task, 'id' | 'created_at' | 'updated_at'>>
export type NewTask = Omit<TaskFields, 'status'> & { readonly title: string }

/** A row of `task_completions`: history that outlives the task. */
export type TaskCompletion = {
  readonly id: string
  readonly task_id: string
  readonly title: string
  readonly category: string | null
  readonly priority: number | null
  readonly estimated_minutes: number | null
  readonly was_focus: number | null
  readonly completed_at: string
}

export const taskPriority = { LOW: 0, MEDIUM: 1, HIGH: 2 } as const
export const priorityLabels = ['Low', 'Medium', 'High'] as const
export const defaultCategoryNames = ['General', 'Work', 'Personal', 'Study', 'Goal', 'Events'] as const
/** The local hour at which the day's time budget ends. */
export const workdayEndHour = 22
export const todayFocusSoftLimit = 5
export const maxNudgesShown = 2

const statusCycle: Readonly<Record<string, TaskStatus>> = {
  pending: 'progress',
  progress: 'completed',
  completed: 'pending',
}
export const nextStatus = (status: string): TaskStatus =>
  Object.hasOwn(statusCycle, status) ? statusCycle[status]! : 'pending'

export const isTaskDone = (task: Pick<Task, 'status'> | null | undefined): boolean =>
  task?.status === 'completed'

export const isInTodayFocus = (task: Pick<Task, 'focus_date'>, now: Date = new Date()): boolean =>
  task.focus_date === dayKey(now)

/** Open tasks that were picked for an earlier day. */
export function carriedOverFocusTasks(tasks: readonly Task[], now: Date = new Date()): Task[] {
  const today = dayKey(now)
  return tasks.filter(
    (task) => !isTaskDone(task) && (task.focus_date ? task.focus_date < today : task.is_today_focus === 1),
  )
}

const dueDates = new WeakMap<object, { readonly text: string | null; readonly date: Date | null }>()

/** Read once for each row: every draw of a task screen compares the deadlines of all tasks. */
export function dueDateOf(task: Pick<Task, 'due_at'>): Date | null {
  const known = dueDates.get(task)
  if (known && known.text === task.due_at) return known.date
  const date = parseDateValue(task.due_at)
  dueDates.set(task, { text: task.due_at, date })
  return date
}

export function isOverdue(task: Pick<Task, 'status' | 'due_at'>, now: Date = new Date()): boolean {
  if (isTaskDone(task)) return false
  const due = dueDateOf(task)
  return due !== null && due < now
}

/** Highest priority first, then the nearest deadline, then the oldest task. */
export function smartOrder<T extends Task>(tasks: readonly T[]): T[] {
  const keyed = tasks.map((task) => ({
    task,
    priority: Number(task.priority) || 0,
    due: dueDateOf(task)?.getTime() ?? Infinity,
    created: task.created_at ?? '',
  }))
  keyed.sort((a, b) => {
    if (a.priority !== b.priority) return b.priority - a.priority
    if (a.due !== b.due) return a.due - b.due
    return a.created < b.created ? -1 : a.created > b.created ? 1 : 0
  })
  return keyed.map((entry) => entry.task)
}

/** Today's completions, newest first. */
export function completionsToday(
  completions: readonly TaskCompletion[],
  now: Date = new Date(),
): TaskCompletion[] {
  const today = dayKey(now)
  return completions
    .filter((entry) => {
      const completed = parseDateValue(entry.completed_at)
      return completed !== null && dayKey(completed) === today
    })
    .sort((a, b) => (a.completed_at < b.completed_at ? 1 : a.completed_at > b.completed_at ? -1 : 0))
}

export const estimateOf = (task: Pick<Task, 'estimated_minutes'>): number =>
  Number(task.estimated_minutes) || 0

export const totalEstimate = (tasks: readonly Pick<Task, 'estimated_minutes'>[]): number =>
  tasks.reduce((sum, task) => sum + estimateOf(task), 0)
