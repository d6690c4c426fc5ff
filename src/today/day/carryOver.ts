import { dayAfter, livedDay } from '@/dates/livedDay.ts'
import { taskService } from '@/tasks/taskService.ts'

/** Moves the kept tasks into the focus of the day after `day`, and takes the others out of any. */
export async function carryOverTasks(
  keep: readonly string[],
  drop: readonly string[] = [],
  day: string = livedDay(),
): Promise<void> {
  if (keep.length > 0) await taskService.setFocusDay(keep, dayAfter(day))
  if (drop.length > 0) await taskService.setFocusDay(drop, null)
}
