import type { MenuItem } from '@/ui/menus/ActionMenu.tsx'
import {
  CalendarClock,
  CalendarPlus,
  CheckCircle2,
  Circle,
  Pin,
  PinOff,
  Play,
  Trash2,
} from '@/ui/icons/icons.tsx'
import { isInTodayFocus, isTaskDone, taskPriority, type Task } from '../task.ts'
import { useTasks } from '../tasksStore.tsx'
import type { TaskActions } from './useTaskActions.ts'

const priorityOptions = [
  { value: taskPriority.HIGH, label: 'High', color: 'var(--danger)' },
  { value: taskPriority.MEDIUM, label: 'Medium', color: '#e0a23a' },
  { value: taskPriority.LOW, label: 'Low', color: '#43b86b' },
]

export type TaskMenu = (task: Task, now: Date) => readonly MenuItem[]

export function useTaskMenu(actions: TaskActions, openReschedule: (task: Task) => void): TaskMenu {
  const { updateTaskStatus, updateTaskPriority, deleteTaskWithUndo } = useTasks()
  return (task, now) => {
    const done = isTaskDone(task)
    const picked = isInTodayFocus(task, now)
    return [
      { label: 'Start focus', icon: Play, hidden: done, onSelect: () => actions.startFocusOnTask(task) },
      picked
        ? { label: 'Remove from today', icon: PinOff, onSelect: () => actions.removeFromToday(task) }
        : {
            label: "Add to Today's Focus",
            icon: Pin,
            hidden: done,
            onSelect: () => actions.addToToday(task),
          },
      done
        ? { label: 'Mark not done', icon: Circle, onSelect: () => updateTaskStatus(task.id, 'pending') }
        : {
            label: 'Mark complete',
            icon: CheckCircle2,
            onSelect: () => updateTaskStatus(task.id, 'completed'),
          },
      {
        label: 'Move to tomorrow',
        icon: CalendarPlus,
        hidden: done || (!task.due_at && !task.focus_date),
        onSelect: () => actions.moveToTomorrow(task),
      },
      {
        label: 'Reschedule…',
        icon: CalendarClock,
        hidden: done || !task.due_at,
        onSelect: () => openReschedule(task),
      },
      {
        type: 'segmented',
        label: 'Priority',
        options: priorityOptions,
        value: task.priority ?? 0,
        onChange: (value) => updateTaskPriority(task.id, Number(value)),
      },
      'divider',
      { label: 'Delete task', icon: Trash2, danger: true, onSelect: () => deleteTaskWithUndo(task.id) },
    ]
  }
}
