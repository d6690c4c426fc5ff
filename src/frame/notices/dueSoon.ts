import { parseDateValue } from '@/dates/dates.ts'
import { isTaskDone, type Task } from '@/tasks/task.ts'
import type { DueSoonTask } from './bellMessage.ts'

const minutesPast = 60

/** Open tasks from an hour overdue to `ahead` minutes before their time, in the order of the list. */
export function dueSoonTasks(tasks: readonly Task[], now: Date, ahead: number): DueSoonTask[] {
  return tasks.flatMap((task) => {
    if (!task.due_at || isTaskDone(task)) return []
    const due = parseDateValue(task.due_at)
    if (!due) return []
    const minutes = Math.trunc((due.getTime() - now.getTime()) / 60_000)
    const isSoon = minutes >= -minutesPast && minutes <= (ahead || 60)
    return isSoon ? [{ ...task, type: 'task' as const, timestamp: task.due_at }] : []
  })
}
