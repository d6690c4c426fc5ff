import type { Goal } from '@/goals/goal.ts'
import type { Task } from '@/tasks/task.ts'
import type { OpenStep } from './calendarService.ts'
import type { CalendarItem } from './dayModel.ts'
import type { CalendarDragPayload } from './dragPayload.ts'

export type CalendarSidebarProps = {
  readonly lateTasks: readonly Task[]
  readonly openTasks: readonly Task[]
  readonly openSteps: readonly OpenStep[]
  readonly nextUp: readonly CalendarItem[]
  readonly nearestGoal: Goal | null
  readonly showPlanPrompt: boolean
  readonly onPlanWeek: () => void
  readonly onDismissPrompt: () => void
  readonly onFindTime: (payload: CalendarDragPayload) => void
  readonly onItemClick: (item: CalendarItem, rect: DOMRect) => void
}

/** The page gives it a column of its own, as high as the grid; it scrolls inside. */
export function CalendarSidebar(_props: CalendarSidebarProps) {
  return null
}
