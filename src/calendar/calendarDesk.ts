import type { SendStepRequest } from '@/goals/sendStepToTasks.ts'
import type { Task } from '@/tasks/task.ts'
import type { TasksOperations } from '@/tasks/createTasksStore.ts'
import type { Confirm } from '@/ui/dialogs/confirm.tsx'
import type { ShowToast } from '@/ui/toasts/toastSink.ts'
import type { CalendarRowsStore, RowsDraft } from './calendarRows.ts'
import type { EditorInitial } from './editor/ItemEditor.tsx'
import type { LookBack } from './planning/WeekPlanner.tsx'

/** What the calendar's operations read of the page and its stores, and what they may set there. */
export type CalendarDesk = Pick<TasksOperations, 'addTask' | 'updateTask' | 'updateTaskStatus'> & {
  readonly tasks: readonly Task[]
  readonly rows: CalendarRowsStore
  readonly shownDays: readonly Date[]
  readonly workStart: string
  readonly workEnd: string
  readonly sendStepToTasks: (request: SendStepRequest) => Promise<unknown>
  readonly refreshGoals: () => Promise<void>
  readonly getStepsDoneSince: (since: string) => Promise<readonly { readonly done_at: string | null }[]>
  readonly showToast: ShowToast
  readonly confirm: Confirm
  readonly goTo: (path: string, state?: unknown) => void
  readonly setAnchor: (day: Date) => void
  readonly openEditor: (initial: EditorInitial) => void
  readonly openPlanner: (lookBack: LookBack) => void
  readonly setPlannedWeek: (weekKey: string) => void
}

/** The desk as it stands now: operations outlive the drawing that called them. */
export type DeskNow = () => CalendarDesk

const notSaved = 'Could not save that to your calendar. Nothing was changed.'

/** True when it is on disk. A failure is put back and told, and answers false. */
export async function changeRows(
  desk: CalendarDesk,
  draft: RowsDraft,
  write: () => Promise<unknown>,
  onRetry?: () => void,
): Promise<boolean> {
  try {
    await desk.rows.change(draft, write)
    return true
  } catch {
    desk.showToast(notSaved, 'error', onRetry && { action: { label: 'Open again', onClick: onRetry } })
    return false
  }
}

/** For work whose failure has been told by the one who did it. */
export const succeeded = (work: Promise<unknown>): Promise<boolean> =>
  work.then(
    () => true,
    () => false,
  )

/** Turns to the day unless it is in view. */
export function showDay({ shownDays, setAnchor }: CalendarDesk, date: Date): void {
  if (!shownDays.some((day) => day.toDateString() === date.toDateString())) setAnchor(date)
}
