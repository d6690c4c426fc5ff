import { dayKey, startOfLastWeek } from '@/dates/dates.ts'
import type { CueName } from '@/sound/cues.ts'
import { keepSame } from '@/platform/keepSame.ts'
import type { CapturedRows } from '@/platform/restoreService.ts'
import { removeWithUndo } from '@/store/takeBack.ts'
import {
  isInTodayFocus,
  isTaskDone,
  nextStatus,
  type NewTask,
  type Task,
  type TaskCompletion,
  type TaskFields,
  type TaskStatus,
} from './task.ts'
import { taskService } from './taskService.ts'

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
  readonly addTask: (fields: NewTask) => Promise<Task>
  readonly updateTask: (id: string, fields: TaskFields) => Promise<true>
  readonly deleteTask: (id: string) => Promise<true>
  readonly deleteTaskWithUndo: (id: string) => Promise<true>
  readonly toggleTaskStatus: (id: string, current: string) => Promise<true>
  readonly updateTaskStatus: (id: string, status: TaskStatus) => Promise<true>
  readonly updateTaskPriority: (id: string, priority: number) => Promise<true>
  readonly setTodayFocus: (ids: readonly string[] | null | undefined, on: boolean) => Promise<true>
}

/** What the store needs of the window it lives in. */
export type TasksStoreLinks = {
  /** Completed tasks go away after this many hours; null keeps them. */
  readonly autoDeleteHours: number | null
  readonly playCue: (name: CueName) => void
  readonly celebrateCategory: (name: string) => void
  readonly showError: (message: string) => void
  readonly onLoaded?: (tasks: readonly Task[]) => void
}

export type TasksStore = TasksOperations & {
  readonly connect: (links: TasksStoreLinks) => void
  readonly getState: () => TasksState
  readonly subscribe: (listener: () => void) => () => void
}

/** A change that is shown and not yet on disk. Null fields stand for a deletion. */
type Draft = { readonly ids: ReadonlySet<string>; readonly fields: TaskFields | null }

const hourMs = 3_600_000
const saveFailed = 'Could not save the task. Restart the app if this keeps happening.'
const deleteFailed = 'Could not delete the task. Restart the app if this keeps happening.'

const withDraft = (tasks: readonly Task[], { ids, fields }: Draft): readonly Task[] =>
  fields === null
    ? tasks.filter((task) => !ids.has(task.id))
    : tasks.map((task) => (ids.has(task.id) ? { ...task, ...fields } : task))

/** The last open focus task of several has a cue of its own. */
function completionCue(tasks: readonly Task[], task: Task, now: Date): CueName {
  const focus = tasks.filter((entry) => isInTodayFocus(entry, now))
  const closesFocus =
    isInTodayFocus(task, now) &&
    focus.length >= 2 &&
    focus.every((entry) => entry.id === task.id || isTaskDone(entry))
  return closesFocus ? 'focusAllDone' : 'taskDone'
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

const unconnected: TasksStoreLinks = {
  autoDeleteHours: null,
  playCue: () => undefined,
  celebrateCategory: () => undefined,
  showError: () => undefined,
}

/** A toast has told the failure, so a caller that does not wait for the answer needs no handler. */
function told<T>(outcome: Promise<T>): Promise<T> {
  outcome.catch(() => undefined)
  return outcome
}

export function createTasksStore(now: () => Date = () => new Date()): TasksStore {
  let links = unconnected
  const listeners = new Set<() => void>()
  let state: TasksState = { tasks: [], completions: [], loading: true, error: null }
  /** The rows as they are on disk; `state.tasks` is these with the drafts laid over them. */
  let saved: readonly Task[] = []
  let drafts: readonly Draft[] = []
  /** Counts finished writes: a list that was read before one of them is out of date. */
  let writes = 0
  /** `writes` at the time of the last list. */
  let readAt = 0
  let load: Promise<void> | null = null
  const queues = new Map<string, Promise<unknown>>()

  function publish(change: Partial<TasksState> = {}): void {
    const next = { ...state, ...change, tasks: keepSame(state.tasks, drafts.reduce(withDraft, saved)) }
    const keys = Object.keys(next) as (keyof TasksState)[]
    if (keys.every((key) => next[key] === state[key])) return
    state = next
    for (const listener of listeners) listener()
  }

  const findTask = (id: string) => state.tasks.find((task) => task.id === id)

  async function withoutExpired(rows: readonly Task[]): Promise<readonly Task[]> {
    const hours = links.autoDeleteHours
    if (hours === null) return rows
    const latestStart = now().getTime() - hours * hourMs
    const expired = rows.filter(
      (row) =>
        isTaskDone(row) &&
        row.updated_at &&
        Date.parse(row.updated_at) <= latestStart &&
        // Being changed right now, perhaps reopened.
        !drafts.some((draft) => draft.ids.has(row.id)),
    )
    if (expired.length === 0) return rows
    try {
      await taskService.deleteDone(expired.map((row) => row.id))
      const removed = new Set(expired)
      return rows.filter((row) => !removed.has(row))
    } catch {
      // They stay in the list until the next load tries again.
      return rows
    }
  }

  async function loadTasks(): Promise<void> {
    try {
      let rows: readonly Task[]
      do {
        readAt = writes
        rows = await withoutExpired(await taskService.getAll())
      } while (readAt !== writes)
      saved = rows
      publish({ error: null, loading: false })
      links.onLoaded?.(saved)
    } catch (error) {
      publish({ error, loading: false })
    }
    try {
      const since = startOfLastWeek(now()).toISOString()
      const seen = writes
      const completions: unknown = await taskService.getCompletionsSince(since)
      if (seen === writes && Array.isArray(completions)) {
        publish({ completions: keepSame(state.completions, completions as TaskCompletion[]) })
      }
    } catch {
      // Statistics keep what they have.
    }
  }

  /** Callers that come while a load runs share it, and read once more when it missed a write. */
  function refreshTasks(): Promise<void> {
    if (load) return load.then(() => (readAt === writes ? undefined : refreshTasks()))
    load = loadTasks().finally(() => {
      load = null
    })
    return load
  }

  /** Changes of one task reach the disk in the order in which they were made. */
  function inOrder<T>(ids: readonly string[], work: () => Promise<T>): Promise<T> {
    const earlier = ids.flatMap((id) => queues.get(id) ?? [])
    const result = earlier.length === 0 ? work() : Promise.allSettled(earlier).then(work)
    for (const id of ids) queues.set(id, result)
    const leave = () => {
      for (const id of ids) if (queues.get(id) === result) queues.delete(id)
    }
    result.then(leave, leave)
    return result
  }

  function change(
    ids: readonly string[],
    fields: TaskFields | null,
    write: () => Promise<unknown>,
    after?: (before: readonly Task[]) => Promise<void>,
  ): Promise<true> {
    const draft: Draft = { ids: new Set(ids), fields }
    drafts = [...drafts, draft]
    publish()
    const outcome = inOrder(ids, async (): Promise<true> => {
      let before = saved
      try {
        await write()
        before = saved
        saved = withDraft(saved, draft)
        writes += 1
      } catch (error) {
        links.showError(fields === null ? deleteFailed : saveFailed)
        // Some rows of several may have been written.
        void refreshTasks()
        throw error
      } finally {
        drafts = drafts.filter((entry) => entry !== draft)
        publish()
      }
      await after?.(before)
      void refreshTasks()
      return true
    })
    return told(outcome)
  }

  /**
   * What follows once a new status is on disk. The shown list decides the celebrations; the row that was replaced
   * decides the history, since an earlier change that was shown may have failed.
   */
  function statusConsequences(
    id: string,
    status: TaskStatus | undefined,
  ): ((before: readonly Task[]) => Promise<void>) | undefined {
    const tasks = state.tasks
    const task = findTask(id)
    if (!task || !status) return undefined
    return async (before) => {
      const replaced = before.find((entry) => entry.id === id)
      if (!replaced || replaced.status === status) return
      if (status === 'completed') {
        const category = clearedCategory(tasks, task)
        if (category) links.celebrateCategory(category)
        links.playCue(completionCue(tasks, task, now()))
      }
      try {
        if (status === 'completed') {
          const completion = await taskService.logCompletion(task, { wasFocus: isInTodayFocus(task, now()) })
          publish({ completions: [completion, ...state.completions] })
        } else if (isTaskDone(replaced)) {
          await taskService.removeLatestCompletion(id)
          const latest = state.completions.find((entry) => entry.task_id === id)
          publish({ completions: state.completions.filter((entry) => entry !== latest) })
        }
        writes += 1
      } catch {
        // The task keeps its status; only the history misses a line.
      }
    }
  }

  const setStatus = (id: string, status: TaskStatus): Promise<true> =>
    change([id], { status }, () => taskService.updateStatus(id, status), statusConsequences(id, status))

  const deleteTask = (id: string): Promise<true> => change([id], null, () => taskService.delete(id))

  async function deleteTaskWithUndo(id: string): Promise<true> {
    let captured: CapturedRows = []
    return removeWithUndo({
      message: 'Task deleted.',
      remove: () =>
        // Captured in its turn: a change that is still on its way must come back as well.
        change([id], null, async () => {
          captured = await taskService.capture(id)
          await taskService.delete(id)
        }),
      restore: async () => {
        await taskService.restore(captured)
        writes += 1
        await refreshTasks()
      },
    })
  }

  return {
    connect(next) {
      links = next
    },
    getState: () => state,
    subscribe(listener) {
      listeners.add(listener)
      return () => listeners.delete(listener)
    },
    refreshTasks,

    async addTask(fields) {
      const task = await taskService.create(fields)
      writes += 1
      saved = [task, ...saved]
      publish()
      void refreshTasks()
      return task
    },

    updateTask: (id, fields) =>
      change([id], fields, () => taskService.update(id, fields), statusConsequences(id, fields.status)),

    deleteTask,

    deleteTaskWithUndo: (id) => told(deleteTaskWithUndo(id)),

    toggleTaskStatus(id, current) {
      // A second click on a row that has not been redrawn yet still names the old status.
      const shown = findTask(id)
      if (shown && shown.status !== current && queues.has(id)) return Promise.resolve(true)
      return setStatus(id, nextStatus(current))
    },
    updateTaskStatus: setStatus,
    updateTaskPriority: (id, priority) =>
      change([id], { priority }, () => taskService.updatePriority(id, priority)),

    setTodayFocus(ids, on) {
      if (!ids || ids.length === 0) return Promise.resolve(true)
      const day = on ? dayKey(now()) : null
      return change(ids, { focus_date: day, is_today_focus: on ? 1 : 0 }, () =>
        taskService.setFocusDay(ids, day),
      )
    },
  }
}
