import { dayAfter } from '@/dates/livedDay.ts'
import { isTaskDone } from '@/tasks/task.ts'
import type { TasksValue } from '@/tasks/tasksStore.tsx'
import { cleanEveningPicks, type EveningRoutineState } from './eveningRoutine.ts'

export type PlannedTasks = Pick<TasksValue, 'tasks' | 'addTask' | 'updateTask'>

/**
 * Makes the lines the focus tasks of the day after that evening. A line keeps the task of its place, so a changed line renames its task, and
 * what a shorter list leaves over stays as a task without a day. `onTask` hears the tasks so far: with them a second
 * try after a failure takes up where the first one stopped.
 */
export async function planTomorrow(
  state: EveningRoutineState,
  lines: readonly string[],
  { tasks, addTask, updateTask }: PlannedTasks,
  onTask: (taskIds: readonly string[]) => void = () => {},
): Promise<EveningRoutineState> {
  const titles = cleanEveningPicks(lines)
  const tomorrow = dayAfter(state.day)
  const openTask = (id: string | undefined) => tasks.find((task) => task.id === id && !isTaskDone(task))

  const taskIds = [...state.taskIds]
  for (const [slot, title] of titles.entries()) {
    const task = openTask(taskIds[slot])
    if (!task) {
      const made = await addTask({ title, category: 'Inbox', priority: 1, focus_date: tomorrow })
      taskIds[slot] = made.id
      onTask([...taskIds])
    } else if (task.title !== title || task.focus_date !== tomorrow) {
      await updateTask(task.id, { title, focus_date: tomorrow })
    }
  }
  for (const id of taskIds.slice(titles.length)) {
    if (openTask(id)?.focus_date === tomorrow) await updateTask(id, { focus_date: null })
  }
  return { ...state, forDay: tomorrow, taskIds: taskIds.slice(0, titles.length), titles }
}
