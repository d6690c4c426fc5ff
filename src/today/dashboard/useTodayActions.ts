import { useNavigate } from 'react-router-dom'
import { countLabel, dayKey } from '@/dates/dates.ts'
import { useTimer } from '@/timer/timerStore.tsx'
import type { GoalStep } from '@/goals/goal.ts'
import { useSendStepToTasks } from '@/goals/sendStepToTasks.ts'
import type { HabitWithStats } from '@/habits/habit.ts'
import { useHabitActions } from '@/habits/page/useHabitActions.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import { focusStartRequest } from '@/tasks/item/focusStart.ts'
import { useTaskActions } from '@/tasks/item/useTaskActions.ts'
import { isTaskDone, type Task } from '@/tasks/task.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { carryOverTasks, takeUpAgain, type GoalToday } from '../dayCycle.ts'

/** What is unfinished when a day closes: the tasks that move to the next one, and those that go back to the list. */
export type LeftOver = {
  readonly day: string
  readonly keep: readonly string[]
  readonly drop: readonly string[]
  readonly onTakenBack: () => void
}

/** What the cards of the Today page set going. */
export function useTodayActions() {
  const navigate = useNavigate()
  const showToast = useToast()?.showToast
  const { tasks, addTask, updateTaskStatus, setTodayFocus } = useTasks()
  const isTimerOn = useTimer(({ isActive, mode }) => isActive && mode === 'running')
  const { addToToday } = useTaskActions()
  const { onCheck, onClear } = useHabitActions()
  const sendStep = useSendStepToTasks()
  const sending = useInFlight()

  const startFocus = () => void navigate('/focus', { state: { autoStart: true, timestamp: Date.now() } })

  async function addStepToToday({ goal }: GoalToday, step: GoalStep): Promise<void> {
    const linked = tasks.find((task) => task.id === step.task_id && !isTaskDone(task))
    try {
      if (linked) await setTodayFocus([linked.id], true)
      else
        await sendStep({
          step,
          goalTitle: goal.title,
          goalEmoji: goal.emoji,
          extra: { focus_date: dayKey(), is_today_focus: 1 },
        })
      showToast?.('Added to today.', 'success')
    } catch {
      // The task list itself tells of a task that it could not change.
      if (!linked) showToast?.('Could not add that step. Try again.', 'error')
    }
  }

  return {
    addTask,
    finishTask: (task: Task) => updateTaskStatus(task.id, 'completed'),
    pickTask: (task: Task) => void addToToday(task),
    startTask: (task: Task) => void navigate('/focus', { state: focusStartRequest(task) }),
    startFocus,
    openFocus: () => (isTimerOn ? void navigate('/focus') : startFocus()),
    toggleHabit: (habit: HabitWithStats) => void (habit.completedToday ? onClear : onCheck)(habit),
    isSending: sending.isBusy,
    doStepToday: (row: GoalToday, step: GoalStep) =>
      void sending.run(() => addStepToToday(row, step), step.id),
    async carryOver({ day, keep, drop, onTakenBack }: LeftOver): Promise<boolean> {
      try {
        return await changeWithUndo({
          message:
            keep.length > 0
              ? `Moved ${countLabel(keep.length, 'task')} to tomorrow.`
              : `Moved ${countLabel(drop.length, 'task')} back to the list.`,
          type: 'success',
          change: () => carryOverTasks(keep, drop, day),
          async restore() {
            await takeUpAgain([...keep, ...drop], day)
            onTakenBack()
          },
        })
      } catch {
        showToast?.('Could not move your tasks. Try again.', 'error')
        return false
      }
    },
  }
}

export type TodayActions = ReturnType<typeof useTodayActions>
