import { useCallback, useLayoutEffect, useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { useGoals } from '@/goals/goalsStore.tsx'
import { useSendStepToTasks } from '@/goals/sendStepToTasks.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { CalendarDesk } from './calendarDesk.ts'
import { calendarRows } from './calendarRows.ts'
import { createItemActions } from './itemCard/describeItem.ts'
import { createEventChanges } from './eventChanges.ts'
import { createPlanning } from './planning/planning.ts'

type PagePart = Pick<
  CalendarDesk,
  'shownDays' | 'workStart' | 'workEnd' | 'setAnchor' | 'openEditor' | 'openPlanner' | 'setPlannedWeek'
>

function createOperations() {
  let desk: CalendarDesk
  const now = () => desk
  const planning = createPlanning(now)
  const changes = createEventChanges(now, planning)
  return {
    connect(next: CalendarDesk) {
      desk = next
    },
    operations: { ...planning, ...changes, ...createItemActions(now, planning, changes) },
  }
}

/** The calendar's operations. They stay the same objects, so that a drawing never renews a day because of them. */
export function useCalendarOperations(page: PagePart) {
  const { tasks, addTask, updateTask, updateTaskStatus } = useTasks()
  const { refreshGoals, getStepsDoneSince } = useGoals()
  const sendStepToTasks = useSendStepToTasks()
  const confirm = useConfirm()
  const toast = useToast()
  const navigate = useNavigate()
  const goTo = useCallback((path: string, state?: unknown) => void navigate(path, { state }), [navigate])

  const desk: CalendarDesk = {
    ...page,
    tasks,
    addTask,
    updateTask,
    updateTaskStatus,
    refreshGoals,
    getStepsDoneSince,
    sendStepToTasks,
    confirm,
    goTo,
    rows: calendarRows,
    showToast: (...args) => toast?.showToast(...args) ?? '',
  }
  const [{ connect, operations }] = useState(createOperations)
  useLayoutEffect(() => connect(desk))
  return operations
}
