import { createStore } from 'zustand/vanilla'
import type { Statement } from '@bridge/appBridge.ts'
import { hourMs } from '@/dates/milliseconds.ts'
import { dayKey, startOfLastWeek } from '@/dates/dates.ts'
import { keepTime } from '@/dates/keepTime.ts'
import type { CueName } from '@/sound/cues.ts'
import { removeRows, withFields, withoutRows, withRow } from '@/store/drafts.ts'
import type { FeatureStore } from '@/store/feature.tsx'
import { mayTidy } from '@/store/housekeeping.ts'
import { createRowStore, type Draft } from '@/store/rowStore.ts'
import { succeeds } from '@/store/succeeds.ts'
import { changeWithUndo, type TakeBacks } from '@/store/takeBack.ts'
import { unhide } from './categories/categoryList.ts'
import {
  isInTodayFocus,
  isTaskDone,
  nextStatus,
  truncateText,
  type NewTask,
  type Task,
  type TaskCompletion,
  type TaskFields,
  type TaskStatus,
} from './task.ts'
import { completionOf, taskService } from './taskService.ts'

export type TasksState = {
  /** Newest first. */
  readonly tasks: readonly Task[]
  /** Since Monday of last week, newest first. */
  readonly completions: readonly TaskCompletion[]
  /** Until the first load has ended, well or badly. */
  readonly loading: boolean
  /** Of the last load that failed. */
  readonly error: unknown
}

/**
 * A change shows at once and resolves when it is on disk. One that fails is put back, told in a toast, and rejects, so
 * that the screen can leave out what it would have said or done next. Only `addTask` leaves the words to its caller,
 * which still holds what was typed.
 */
export type TasksOperations = {
  readonly refreshTasks: () => Promise<void>
  /** `alongside` names what is written with it: all of it, or nothing. */
  readonly addTask: (fields: NewTask, alongside?: (task: Task) => readonly Statement[]) => Promise<Task>
  readonly updateTask: (id: string, fields: TaskFields) => Promise<true>
  /** The same for several tasks: all of them or none. Not for a status, which has a history. */
  readonly updateTasks: (ids: readonly string[], fields: Omit<TaskFields, 'status'>) => Promise<true>
  readonly deleteTask: (id: string) => Promise<true>
  readonly deleteTaskWithUndo: (id: string) => Promise<true>
  readonly toggleTaskStatus: (id: string, current: string) => Promise<true>
  /** Whatever screen finishes a task, the toast that says so has an Undo, and the screen's Ctrl+Z takes it back as well. */
  readonly updateTaskStatus: (id: string, status: TaskStatus, takeBacks?: TakeBacks) => Promise<true>
  readonly updateTaskPriority: (id: string, priority: number) => Promise<true>
  readonly setTodayFocus: (ids: readonly string[] | null | undefined, on: boolean) => Promise<true>
}

export type TasksValue = TasksState & TasksOperations

/** What the store needs of the window it lives in. */
export type TasksStoreLinks = {
  /** Completed tasks go away after this many hours; null keeps them. */
  readonly autoDeleteHours: number | null
  readonly playCue: (name: CueName) => void
  readonly celebrateCategory: (name: string) => void
  readonly showError: (message: string) => void
  readonly onLoaded?: (tasks: readonly Task[]) => void
}

export type TasksStore = FeatureStore<TasksValue> & { readonly connect: (links: TasksStoreLinks) => void }

type Rows = Pick<TasksState, 'tasks' | 'completions'>

const saveFailed = 'Could not save the task. Restart the app if this keeps happening.'
const deleteFailed = 'Could not delete the task. Restart the app if this keeps happening.'

/** The last open focus task of several has a cue of its own. */
function completionCue(tasks: readonly Task[], task: Task, now: Date): CueName {
  if (!isInTodayFocus(task, now)) return 'taskDone'
  const focus = tasks.filter((entry) => isInTodayFocus(entry, now))
  const closesFocus = focus.length >= 2 && focus.every((entry) => entry.id === task.id || isTaskDone(entry))
  return closesFocus ? 'focusAllDone' : 'taskDone'
}

function doneMessage(tasks: readonly Task[], task: Task, now: Date): string {
  const done = `Done: ${truncateText(task.title, 32)}.`
  if (!isInTodayFocus(task, now)) return done
  const left = tasks.filter(
    (entry) => entry.id !== task.id && isInTodayFocus(entry, now) && !isTaskDone(entry),
  ).length
  return left > 0 ? `${done} ${left} to go.` : "That's everything you picked for today."
}

/** The category that has no open task left once this one is done. */
function clearedCategory(tasks: readonly Task[], task: Task): string | null {
  const { category } = task
  if (!category || category === 'General' || isTaskDone(task)) return null
  const others = tasks.some(
    (entry) => entry.category === category && entry.id !== task.id && !isTaskDone(entry),
  )
  return others ? null : category
}

/** Completing adds a line to the history, reopening takes the latest one back. */
const withHistory =
  (id: string, status: TaskStatus | undefined, completion: TaskCompletion): Draft<Rows> =>
  (rows) => {
    const before = rows.tasks.find((task) => task.id === id)
    if (!before || !status || before.status === status) return rows
    if (status === 'completed') return { ...rows, completions: [completion, ...rows.completions] }
    if (!isTaskDone(before)) return rows
    const latest = rows.completions.find((entry) => entry.task_id === id)
    return { ...rows, completions: rows.completions.filter((entry) => entry !== latest) }
  }

const unconnected: TasksStoreLinks = {
  autoDeleteHours: null,
  playCue: () => undefined,
  celebrateCategory: () => undefined,
  showError: () => undefined,
}

export function createTasksStore(now: () => Date = () => new Date()): TasksStore {
  let links = unconnected
  const store = createRowStore<Rows>({
    tables: ['tasks', 'task_completions'],
    async read() {
      const [tasks, completions] = await Promise.all([
        taskService.getAll(),
        taskService.getCompletionsSince(startOfLastWeek(now()).toISOString()),
      ])
      return { tasks, completions }
    },
    empty: { tasks: [], completions: [] },
  })
  const findTask = (id: string) => store.rows().tasks.find((task) => task.id === id)

  async function change(
    draft: Draft<Rows>,
    write: (saved: Rows) => Promise<unknown>,
    complaint = saveFailed,
  ): Promise<true> {
    try {
      await store.change(draft, write)
      return true
    } catch (error) {
      links.showError(complaint)
      throw error
    }
  }

  /** A toast has told the failure, so a caller that does not wait for the answer needs no handler. */
  function told<T>(outcome: Promise<T>): Promise<T> {
    outcome.catch(() => undefined)
    return outcome
  }

  function celebrate(tasks: readonly Task[], task: Task): void {
    const category = clearedCategory(tasks, task)
    if (category) links.celebrateCategory(category)
    links.playCue(completionCue(tasks, task, now()))
  }

  /**
   * The shown list decides the celebrations; the row that is replaced decides the history, since an earlier change that
   * was shown may have failed, and a task that an Undo has just brought back may not be shown yet.
   */
  async function updateTask(id: string, fields: TaskFields): Promise<true> {
    const { tasks } = store.rows()
    const task = findTask(id)
    if (fields.status === undefined)
      return change(withFields('tasks', [id], fields), () => taskService.update(id, fields))

    const lineOf = (entry: Task) => completionOf(entry, isInTodayFocus(entry, now()))
    const completion = task && lineOf(task)
    const changed = withFields('tasks', [id], { ...fields, updated_at: now().toISOString() })
    let isNewlyDone = false
    await change(
      (rows) => changed(completion ? withHistory(id, fields.status, completion)(rows) : rows),
      async (saved) => {
        const before = saved.tasks.find((entry) => entry.id === id) ?? (await taskService.get(id)) ?? task
        if (!before) return
        await taskService.updateWithHistory(before, fields, completion ?? lineOf(before))
        isNewlyDone = fields.status === 'completed' && !isTaskDone(before)
      },
    )
    if (isNewlyDone && task) celebrate(tasks, task)
    return true
  }

  async function changeStatus(id: string, status: TaskStatus, takeBacks?: TakeBacks): Promise<true> {
    const { tasks } = store.rows()
    const task = findTask(id)
    if (!task || task.status === status) return updateTask(id, { status })
    return changeWithUndo({
      message: status === 'completed' ? doneMessage(tasks, task, now()) : undefined,
      type: 'success',
      isOneOfMany: true,
      takeBacks,
      change: () => updateTask(id, { status }),
      restore: () => updateTask(id, { status: task.status }),
    })
  }
  const setStatus: TasksOperations['updateTaskStatus'] = (...change) => told(changeStatus(...change))

  const updateTasks: TasksOperations['updateTasks'] = (ids, fields) =>
    told(change(withFields('tasks', ids, fields), () => taskService.updateAll(ids, fields)))

  const deleteTask = (id: string): Promise<true> =>
    change(withoutRows('tasks', [id]), () => taskService.delete(id), deleteFailed)

  const deleteTaskWithUndo = (id: string): Promise<true> =>
    removeRows<Rows>(
      { change: (draft, write) => change(draft, write, deleteFailed), reload: store.reload },
      {
        draft: withoutRows('tasks', [id]),
        capture: () => taskService.capture(id),
        remove: () => taskService.delete(id),
        restore: taskService.restore,
        message: 'Task deleted.',
      },
    )

  /** Finished tasks leave the list after their time; those that cannot be removed wait for the next turn. */
  async function tidy(): Promise<void> {
    if (!(await mayTidy())) return
    await succeeds(taskService.dropDoubles(store.rows().completions))
    const hours = links.autoDeleteHours
    if (hours === null) return
    const latest = new Date(now().getTime() - hours * hourMs).toISOString()
    const expired = await taskService.finishedBefore(latest).catch(() => [])
    if (expired.length > 0)
      await succeeds(store.change(withoutRows('tasks', expired), () => taskService.deleteDone(expired)))
  }

  async function refreshTasks(): Promise<void> {
    await store.reload()
    await tidy()
    if (store.state.getState().error === null) links.onLoaded?.(store.rows().tasks)
  }

  const state = (): TasksState => {
    const { rows, loading, error } = store.state.getState()
    return { ...rows, loading, error }
  }
  const value = createStore<TasksValue>(() => ({
    ...state(),
    refreshTasks,
    async addTask(fields, alongside) {
      const task = taskService.newTask(fields)
      await store.change(withRow('tasks', task), () => taskService.add(task, alongside?.(task)))
      if (task.category) unhide(task.category)
      return task
    },
    updateTask: (id, fields) => told(updateTask(id, fields)),
    updateTasks,
    deleteTask: (id) => told(deleteTask(id)),
    deleteTaskWithUndo: (id) => told(deleteTaskWithUndo(id)),
    toggleTaskStatus(id, current) {
      // A second click on a row that has not been redrawn yet still names the old status.
      const shown = findTask(id)
      return shown && shown.status !== current ? Promise.resolve(true) : setStatus(id, nextStatus(current))
    },
    updateTaskStatus: setStatus,
    updateTaskPriority: (id, priority) => told(updateTask(id, { priority })),
    setTodayFocus(ids, on) {
      if (!ids || ids.length === 0) return Promise.resolve(true)
      return updateTasks(ids, { focus_date: on ? dayKey(now()) : null, is_today_focus: on ? 1 : 0 })
    },
  }))
  store.state.subscribe(() => value.setState(state()))

  return {
    value,
    connect(next) {
      links = next
      void tidy()
    },
    open() {
      const close = store.open()
      void refreshTasks()
      const stopClock = keepTime(() => void tidy())
      return () => {
        close()
        stopClock()
      }
    },
  }
}
