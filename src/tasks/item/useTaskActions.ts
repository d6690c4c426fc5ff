import { useMemo } from 'react'
import { useNavigate } from 'react-router-dom'
import { countLabel } from '@/dates/dates.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { focusStartRequest } from './focusStart.ts'
import { succeeds } from '@/store/succeeds.ts'
import { changeWithUndo, type ChangeWithUndoOptions } from '@/store/takeBack.ts'
import { truncateText, type Task, type TaskFields } from '../task.ts'
import { movedToTomorrow } from '../taskRules.ts'
import { useTasks } from '../tasksStore.tsx'

const short = (task: Task): string => truncateText(task.title, 32)
const idsOf = (tasks: readonly Task[]): string[] => tasks.map((task) => task.id)

export type TaskActions = ReturnType<typeof useTaskActions>

/** What the page does with tasks and says about it. Every change can be taken back from its toast. */
export function useTaskActions() {
  const store = useTasks()
  const navigate = useNavigate()
  const toast = useToast()
  const { updateTask, updateTaskStatus, setTodayFocus } = store

  return useMemo(() => {
    const say = (message: string) => toast?.showToast(message, 'success')
    const change = (options: ChangeWithUndoOptions) =>
      succeeds(changeWithUndo({ type: 'success', ...options }))
    const changeFields = (task: Task, fields: TaskFields, message: string) => {
      // Only what was changed: the rest may have been edited since.
      const before = Object.keys(fields).map((field) => [field, task[field as keyof TaskFields]])
      return change({
        message,
        change: () => updateTask(task.id, fields),
        restore: () => updateTask(task.id, Object.fromEntries(before)),
      })
    }

    return {
      completeFocusTask: (task: Task) => succeeds(updateTaskStatus(task.id, 'completed')),

      /** The timer must find the task in progress, so it opens after the write. */
      async startFocusOnTask(task: Task): Promise<void> {
        if (task.status === 'pending' && !(await succeeds(updateTaskStatus(task.id, 'progress')))) return
        await navigate('/focus', { state: focusStartRequest(task) })
      },

      removeFromToday: (task: Task) =>
        change({
          message: `Moved out of today. It's still in ${task.category || 'its category'}.`,
          type: 'info',
          change: () => setTodayFocus([task.id], false),
          restore: () => setTodayFocus([task.id], true),
        }),

      addToToday: (task: Task) =>
        change({
          message: 'Added to today',
          change: () => setTodayFocus([task.id], true),
          restore: () =>
            updateTask(task.id, { focus_date: task.focus_date, is_today_focus: task.is_today_focus }),
        }),

      async addPickedToToday(ids: readonly string[]): Promise<boolean> {
        if (!(await succeeds(setTodayFocus(ids, true)))) return false
        say(`Added ${countLabel(ids.length, 'task')} to today`)
        return true
      },

      async addCarryOverToToday(tasks: readonly Task[]): Promise<void> {
        if (!(await succeeds(setTodayFocus(idsOf(tasks), true)))) return
        say(tasks.length === 1 ? 'Added it back to today' : `Added ${tasks.length} tasks back to today`)
      },

      async dropCarryOver(tasks: readonly Task[]): Promise<void> {
        await succeeds(setTodayFocus(idsOf(tasks), false))
      },

      setTaskDue: (task: Task, due: string | null) =>
        changeFields(
          task,
          { due_at: due },
          due === null ? 'Date removed' : `New date set for ${short(task)}`,
        ),

      moveToTomorrow: (task: Task) =>
        changeFields(task, movedToTomorrow(task), `Moved to tomorrow: ${short(task)}`),
    }
  }, [navigate, toast, updateTask, updateTaskStatus, setTodayFocus])
}
