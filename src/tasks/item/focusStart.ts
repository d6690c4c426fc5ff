import type { Task } from '../task.ts'

/** The route state with which any screen opens the focus timer. The timer acts on each timestamp once. */
export type FocusStartRequest = {
  readonly autoStart: true
  readonly taskId: string
  readonly taskTitle: string
  /** Milliseconds. */
  readonly timestamp: number
}

export const focusStartRequest = (task: Pick<Task, 'id' | 'title'>): FocusStartRequest => ({
  autoStart: true,
  taskId: task.id,
  taskTitle: task.title,
  timestamp: Date.now(),
})
