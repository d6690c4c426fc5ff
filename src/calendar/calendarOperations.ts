import { useCallback, useLayoutEffect, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { useGoalsNow } from '@/goals/goalsStore.tsx'
import { useSendStepToTasks } from '@/goals/sendStepToTasks.ts'
import { createTakeBacks } from '@/store/takeBack.ts'
import { useTasksNow } from '@/tasks/tasksStore.tsx'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { CalendarVisit } from './calendarVisit.ts'
import { calendarStore } from './calendarStore.ts'
import { createEditing } from './editor/saveItem.ts'
import { createItemActions } from './itemCard/describeItem.ts'
import { createRemovals } from './itemCard/removeItem.ts'
import { createPlanning } from './planning/planning.ts'
import { createWeekPlan } from './planning/weekPlan.ts'
import { createQuickAdd } from './quickAdd/quickAddCalendar.ts'
import { createMoves } from './timeGrid/moveItem.ts'

/** Everything that writes or leads to another screen. */
export function createOperations(visit: CalendarVisit) {
  const planning = createPlanning(visit)
  const editing = createEditing(visit)
  const removals = createRemovals(visit)
  return {
    ...planning,
    ...createWeekPlan(visit, planning),
    ...createMoves(visit, planning),
    ...editing,
    ...createQuickAdd(visit, editing),
    ...removals,
    ...createItemActions(visit, planning, editing, removals),
    takeBackLast: visit.takeBacks.takeBackLast,
  }
}

export type CalendarOperations = ReturnType<typeof createOperations>

type PagePart = Pick<
  CalendarVisit,
  'workStart' | 'workEnd' | 'showDay' | 'showTime' | 'openEditor' | 'openPlanner' | 'setPlannedWeek'
>

/** They stay the same objects, so that a drawing never renews a day because of them. */
export function useCalendarOperations(page: PagePart) {
  const readTasks = useTasksNow()
  const readGoals = useGoalsNow()
  const sendStepToTasks = useSendStepToTasks()
  const confirm = useConfirm()
  const toast = useToast()
  const navigate = useNavigate()
  const goTo = useCallback((path: string, state?: unknown) => void navigate(path, { state }), [navigate])

  const now = {
    ...page,
    sendStepToTasks,
    confirm,
    goTo,
    showToast: toast!.showToast,
  }
  const [{ visit, operations }] = useState(() => {
    const { addTask, updateTask, updateTaskStatus, deleteTask } = readTasks()
    const whole = {
      ...now,
      addTask,
      updateTask,
      updateTaskStatus,
      deleteTask,
      tasks: () => readTasks().tasks,
      goals: readGoals,
      calendar: calendarStore,
      takeBacks: createTakeBacks(),
    }
    return { visit: whole, operations: createOperations(whole) }
  })
  useLayoutEffect(() => void Object.assign(visit, now))
  return operations
}
