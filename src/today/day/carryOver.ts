import { dayAfter, livedDay } from '@/dates/livedDay.ts'
import { taskService } from '@/tasks/taskService.ts'
import { isDayClosed, reopenDay } from '@/wellness/evening/dayClosing.ts'

/** Moves the kept tasks into the focus of the day after `day`, and takes the others out of any. */
export async function carryOverTasks(
  keep: readonly string[],
  drop: readonly string[] = [],
  day: string = livedDay(),
): Promise<void> {
  if (keep.length > 0) await taskService.setFocusDay(keep, dayAfter(day))
  if (drop.length > 0) await taskService.setFocusDay(drop, null)
}

/** Takes that back. Who has these tasks on the list of `day` again has not closed it. */
export async function takeUpAgain(ids: readonly string[], day: string): Promise<void> {
  await taskService.setFocusDay(ids, day)
  if (isDayClosed(day)) reopenDay()
}
