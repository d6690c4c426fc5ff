import { useEffect, useRef } from 'react'
import { isTaskDone } from '@/tasks/task.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { useTimer, useTimerNow, type LinkedTask } from '@/timer/timerStore.tsx'

/**
 * The timer lets go of a task that is done or gone, whoever has finished it, and takes it up again when that is undone.
 * A focus session that has begun keeps its task to the end.
 */
export function useOpenTask(): void {
  const timerNow = useTimerNow()
  const isFocusing = useTimer(
    ({ mode, sessionType }) => sessionType === 'focus' && (mode === 'running' || mode === 'paused'),
  )
  const { tasks, isRead } = useTasks(({ tasks, loading, error }) => ({ tasks, isRead: !loading && !error }))
  const letGo = useRef<LinkedTask | null>(null)

  // Not when a task is linked: one that was made a moment ago may not be in the list yet.
  useEffect(() => {
    if (isFocusing) letGo.current = null
    if (isFocusing || !isRead) return
    const { linkedTask, setLinkedTask } = timerNow()
    const last = linkedTask ?? letGo.current
    if (!last) return
    const isOpen = tasks.some((task) => task.id === last.id && !isTaskDone(task))
    letGo.current = isOpen ? null : last
    if (isOpen !== Boolean(linkedTask)) setLinkedTask(isOpen ? last : null)
  }, [tasks, isRead, isFocusing, timerNow])
}
