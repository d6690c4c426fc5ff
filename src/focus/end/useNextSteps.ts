import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { defaultMinutesForTask } from '../dial/dialMath.ts'
import { sessionMinutes } from '@/timer/timerSnapshot.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import type { SessionType } from '@/timer/timerTypes.ts'

/** What can follow the end of a session. */
export function useNextSteps() {
  const timer = useTimer()
  const { settings } = useSettings()
  const tasks = useTasks((value) => value.tasks)
  const { linkedTask } = timer
  const task = linkedTask && (tasks.find(({ id }) => id === linkedTask.id) ?? linkedTask)
  const focusMinutes = defaultMinutesForTask(task, sessionMinutes('focus', settings.timer))

  return {
    focusMinutes,
    shortBreak: sessionMinutes('shortBreak', settings.timer),
    startNext(type: SessionType, minutes: number): void {
      timer.setLastSession(null)
      timer.setSessionType(type)
      timer.startTimer(minutes)
    },
    doneForNow(): void {
      timer.setLastSession(null)
      timer.setSessionType('focus')
      timer.setDuration(focusMinutes)
      timer.setMode('setup')
    },
  }
}
