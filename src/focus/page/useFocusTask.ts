import { useTasks } from '@/tasks/tasksStore.tsx'
import type { Task } from '@/tasks/task.ts'
import { defaultMinutesForTask } from '../dial/dialMath.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import type { LinkedTask } from '@/timer/timerTypes.ts'

/** The linked task as it is now, else as it was when it was linked. */
export function useFocusTask(): Task | LinkedTask | null {
  const { linkedTask } = useTimer()
  const { tasks } = useTasks()
  return linkedTask && (tasks.find(({ id }) => id === linkedTask.id) ?? linkedTask)
}

/** Links a task; its estimate becomes the length of a focus session that has yet to start. */
export function useLinkTask(): (task: Task) => void {
  const { sessionType, duration, setLinkedTask, setDuration } = useTimer()
  return (task) => {
    setLinkedTask({
      id: task.id,
      title: task.title,
      description: task.description ?? '',
      category: task.category ?? '',
      estimated_minutes: Number(task.estimated_minutes) || 0,
    })
    if (sessionType === 'focus') setDuration(defaultMinutesForTask(task, duration))
  }
}
