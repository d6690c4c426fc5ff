import type { Roads } from '@/goals/goalLists.ts'
import type { SendStepRequest, SentStep } from '@/goals/sendStepToTasks.ts'
import type { TakeBacks } from '@/store/takeBack.ts'
import type { TasksOperations } from '@/tasks/createTasksStore.ts'
import type { Task } from '@/tasks/task.ts'
import type { Confirm } from '@/ui/dialogs/confirm.tsx'
import type { ShowToast } from '@/ui/toasts/toastSink.ts'
import type { CalendarStore } from './calendarStore.ts'
import type { EditorInitial } from './editor/ItemEditor.tsx'
import type { WeekToPlan } from './planning/WeekPlanner.tsx'

/**
 * What the calendar's operations read of the page and its stores, and what they may set there. One object for the whole
 * visit, always as the page stands now.
 */
export type CalendarVisit = Pick<
  TasksOperations,
  'addTask' | 'updateTask' | 'updateTaskStatus' | 'deleteTask'
> & {
  readonly tasks: () => readonly Task[]
  readonly calendar: CalendarStore
  readonly goals: () => Roads
  readonly takeBacks: TakeBacks
  readonly workStart: string
  readonly workEnd: string
  readonly sendStepToTasks: (request: SendStepRequest) => Promise<SentStep>
  readonly showToast: ShowToast
  readonly confirm: Confirm
  readonly goTo: (path: string, state?: unknown) => void
  /** Turns to the day unless it is in view. */
  readonly showDay: (day: Date) => void
  /** Scrolls to the time unless it is in view. */
  readonly showTime: (start: Date) => void
  readonly openEditor: (initial: EditorInitial) => void
  readonly openPlanner: (week: WeekToPlan) => void
  readonly setPlannedWeek: (weekKey: string) => void
}
