import { startOfDay } from 'date-fns'
import { useEffect, useState } from 'react'
import { useChanges } from '@/store/useChanges.ts'
import { focusSessionLog } from '@/timer/focusSessionService.ts'
import { useTimer } from '@/timer/timerStore.tsx'

/** What the log says about the linked task and about today. The last numbers stay when it can't be read. */
export function useFocusNumbers(today: Date) {
  const { linkedTask, lastSession, mode } = useTimer()
  const changes = useChanges('pomodoro_sessions')
  const taskId = linkedTask?.id ?? null
  const dayStart = startOfDay(today).toISOString()
  const [taskMinutes, setTaskMinutes] = useState<{
    readonly taskId: string | null
    readonly minutes: number
  }>()
  const [sessionsToday, setSessionsToday] = useState(0)

  useEffect(() => {
    let isWanted = true
    void focusSessionLog.minutesForTask(taskId).then(
      (minutes) => isWanted && setTaskMinutes({ taskId, minutes }),
      () => undefined,
    )
    void focusSessionLog.since(dayStart).then(
      (sessions) => isWanted && setSessionsToday(sessions.filter(({ interrupted }) => !interrupted).length),
      () => undefined,
    )
    return () => {
      isWanted = false
    }
  }, [taskId, lastSession, mode, dayStart, changes])

  // Another task's minutes are no "last number" of this one.
  return { taskMinutes: taskMinutes?.taskId === taskId ? taskMinutes.minutes : 0, sessionsToday }
}
