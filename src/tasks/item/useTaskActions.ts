import { useMemo } from 'react'
import { useNavigate } from 'react-router-dom'
import { addDays } from 'date-fns'
import { countLabel } from '@/dates/dates.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import type { ToastAction } from '@/ui/toasts/toastSink.ts'
import { focusStartRequest } from './focusStart.ts'
import { isSaved } from '@/store/isSaved.ts'
import { dayKey, isInTodayFocus, isTaskDone, truncateText, type Task, type TaskFields } from '../task.ts'
import { rescheduleDate } from '../taskRules.ts'
import { useTasks } from '../tasksStore.tsx'
import { useLatest } from '@/ui/page/useLatest.ts'

const short = (task: Task): string => truncateText(task.title, 32)
const idsOf = (tasks: readonly Task[]): string[] => tasks.map((task) => task.id)

export type TaskActions = ReturnType<typeof useTaskActions>

/** What the page does with tasks and says about it. Every change can be taken back from its toast. */
export function useTaskActions() {
  const store = useTasks()
  const latestTasks = useLatest(store.tasks)
  const navigate = useNavigate()
  const toast = useToast()
  const { updateTask, updateTaskStatus, setTodayFocus } = store

  return useMemo(() => {
    const say = (message: string, undo?: () => Promise<unknown>, type: 'success' | 'info' = 'success') => {
      const action: ToastAction | null = undo ? { label: 'Undo', onClick: () => void isSaved(undo()) } : null
      toast?.showToast(message, type, { action })
    }
    /** Only what was changed: the rest may have been edited since. */
    const putBack = (task: Task, changed: TaskFields) => () =>
      updateTask(
        task.id,
        Object.fromEntries(Object.keys(changed).map((field) => [field, task[field as keyof TaskFields]])),
      )

    return {
      async completeFocusTask(task: Task): Promise<void> {
        if (!(await isSaved(updateTaskStatus(task.id, 'completed')))) return
        const now = new Date()
        const left = latestTasks.current.filter(
          (entry) => entry.id !== task.id && isInTodayFocus(entry, now) && !isTaskDone(entry),
        ).length
        say(
          left > 0 ? `Done: ${short(task)}. ${left} to go.` : "That's everything you picked for today.",
          () => updateTaskStatus(task.id, task.status),
        )
      },

      /** The timer must find the task in progress, so it opens after the write. */
      async startFocusOnTask(task: Task): Promise<void> {
        if (task.status === 'pending' && !(await isSaved(updateTaskStatus(task.id, 'progress')))) return
        await navigate('/focus', { state: focusStartRequest(task) })
      },

      async removeFromToday(task: Task): Promise<void> {
        if (!(await isSaved(setTodayFocus([task.id], false)))) return
        say(
          `Moved out of today. It's still in ${task.category || 'its category'}.`,
          () => setTodayFocus([task.id], true),
          'info',
        )
      },

      async addToToday(task: Task): Promise<void> {
        if (await isSaved(setTodayFocus([task.id], true))) say('Added to today')
      },

      async addPickedToToday(ids: readonly string[]): Promise<boolean> {
        if (!(await isSaved(setTodayFocus(ids, true)))) return false
        say(`Added ${countLabel(ids.length, 'task')} to today`)
        return true
      },

      async addCarryOverToToday(tasks: readonly Task[]): Promise<void> {
        if (!(await isSaved(setTodayFocus(idsOf(tasks), true)))) return
        say(tasks.length === 1 ? 'Added it back to today' : `Added ${tasks.length} tasks back to today`)
      },

      async dropCarryOver(tasks: readonly Task[]): Promise<void> {
        await isSaved(setTodayFocus(idsOf(tasks), false))
      },

      async setTaskDue(task: Task, due: string | null): Promise<boolean> {
        if (!(await isSaved(updateTask(task.id, { due_at: due })))) return false
        say(due === null ? 'Date removed' : `New date set for ${short(task)}`, putBack(task, { due_at: due }))
        return true
      },

      /** Whichever of the two days the task has moves on; the other stays empty. */
      async moveToTomorrow(task: Task): Promise<void> {
        const now = new Date()
        const fields: TaskFields = {
          ...(task.due_at && { due_at: rescheduleDate('tomorrow', task, now) }),
          ...(task.focus_date && { focus_date: dayKey(addDays(now, 1)), is_today_focus: 1 }),
        }
        if (!(await isSaved(updateTask(task.id, fields)))) return
        say(`Moved to tomorrow: ${short(task)}`, putBack(task, fields))
      },
    }
  }, [latestTasks, navigate, toast, updateTask, updateTaskStatus, setTodayFocus])
}
