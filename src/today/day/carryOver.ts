import { addDays } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import { taskService } from '@/tasks/taskService.ts'

/** Moves the kept tasks to tomorrow's focus and takes the others out of any. The caller reloads its task list. */
export async function carryOverTasks(keep: readonly string[], drop: readonly string[] = []): Promise<void> {
  if (keep.length > 0) await taskService.setFocusDay(keep, dayKey(addDays(new Date(), 1)))
  if (drop.length > 0) await taskService.setFocusDay(drop, null)
}
