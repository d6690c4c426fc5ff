import type { Statement } from '@bridge/appBridge.ts'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { restoreService, type CapturedRows, type CaptureSpec } from '@/store/restoreService.ts'
import {
  deleteStatement,
  insertStatement,
  putStatement,
  unasked,
  updateStatement,
} from '@/platform/writeRows.ts'
import {
  dayKey,
  isInTodayFocus,
  nextStatus,
  type NewTask,
  type Task,
  type TaskCompletion,
  type TaskFields,
  type TaskStatus,
} from './task.ts'

const updatableColumns = [
  'title',
  'description',
  'category',
  'priority',
  'is_today_focus',
  'focus_date',
  'status',
  'due_at',
  'estimated_minutes',
  'planned_start',
  'planned_minutes',
] as const satisfies readonly (keyof TaskFields)[]

const done = { success: true } as const
const isoNow = () => new Date().toISOString()
const updateOf = (id: string, fields: TaskFields): Statement => {
  if (!updatableColumns.some((column) => fields[column] !== undefined)) {
    throw new Error('taskService was given no column of a task to update')
  }
  return updateStatement('tasks', updatableColumns, id, fields)
}

/** A finished task leaves one line a day in the history, however many PCs have finished it. */
const lineId = (taskId: string, at: Date): string => `done:${taskId}:${dayKey(at)}`

export const completionOf = (task: Task, wasFocus: boolean, at: Date = new Date()): TaskCompletion => ({
  id: lineId(task.id, at),
  task_id: task.id,
  title: task.title,
  category: task.category || 'General',
  priority: task.priority ?? 0,
  estimated_minutes: task.estimated_minutes ?? 0,
  was_focus: wasFocus ? 1 : 0,
  completed_at: at.toISOString(),
})

const withoutLatestCompletion = (taskId: string): Statement => ({
  sql: `DELETE FROM task_completions WHERE id =
    (SELECT id FROM task_completions WHERE task_id = ? ORDER BY completed_at DESC LIMIT 1)`,
  params: [taskId],
})

/** Another PC may have tidied the task away meanwhile: its links count as changed with it, and come back with it. */
const keepLinks = (taskId: string): Statement => ({
  sql: `UPDATE note_links SET target_id = target_id WHERE target_type = 'task' AND target_id = ?`,
  params: [taskId],
})

const openStepOf = 'task_id = ? AND COALESCE(done, 0) = 0'

/** The goal step that was made into a task is done with it, at the same time, and the goal's logbook tells of it. */
export const tickStep = ({
  task_id,
  completed_at,
}: Pick<TaskCompletion, 'task_id' | 'completed_at'>): readonly Statement[] => [
  {
    sql: `INSERT OR IGNORE INTO goal_activity (id, goal_id, type, payload, created_at, shared_id)
      SELECT ?, goal_id, 'step_done', json_object('title', title), ?, NULLIF(shared_id, '')
      FROM goal_steps WHERE ${openStepOf} LIMIT 1`,
    params: [`done:${task_id}:${completed_at}`, completed_at, task_id],
  },
  {
    sql: `UPDATE goal_steps SET done = 1, done_at = ?, done_by = NULL WHERE ${openStepOf}`,
    params: [completed_at, task_id],
  },
]

/** It is open again with its task, unless it was ticked before that or by somebody else. */
const untickStep = (taskId: string): Statement => ({
  sql: `UPDATE goal_steps SET done = 0, done_at = NULL WHERE task_id = ? AND done = 1 AND done_by IS NULL
    AND done_at >= (SELECT max(completed_at) FROM task_completions WHERE task_id = ?)`,
  params: [taskId, taskId],
})

/** What a new status does beside the task itself. */
function consequences(
  before: Task,
  status: TaskStatus | undefined,
  completion: TaskCompletion,
): readonly Statement[] {
  if (!status || status === before.status) return []
  if (status === 'completed') return [putStatement('task_completions', completion), ...tickStep(completion)]
  return before.status === 'completed'
    ? [untickStep(before.id), withoutLatestCompletion(before.id), keepLinks(before.id)]
    : []
}

/** Goal steps that wait for this task. One that was finished is still to be ticked for it. */
const waitingSteps = `task_id = ? AND COALESCE(done, 0) = 0
  AND task_id NOT IN (SELECT task_id FROM task_completions WHERE task_id IS NOT NULL)`

const setTaskOfStep = 'UPDATE goal_steps SET task_id = ? WHERE'

const linksOf = (id: string): CaptureSpec => ['note_links', `target_type = 'task' AND target_id = ?`, [id]]

/** The pages' only writer of `tasks` and `task_completions`. Nothing is caught: callers see the database's error. */
export const taskService = {
  async get(id: string): Promise<Task | undefined> {
    const [task] = await runQuery<Task>('SELECT * FROM tasks WHERE id = ?', [id])
    return task
  },

  /** Newest first. */
  getAll: (): Promise<Task[]> => runQuery<Task>('SELECT * FROM tasks ORDER BY created_at DESC'),

  newTask(fields: NewTask): Task {
    const now = isoNow()
    return {
      id: newId(),
      title: fields.title,
      description: fields.description ?? '',
      category: fields.category || 'General',
      priority: fields.priority ?? 0,
      is_today_focus: fields.is_today_focus ? 1 : 0,
      focus_date: fields.focus_date ?? null,
      status: 'pending',
      due_at: fields.due_at ?? null,
      estimated_minutes: fields.estimated_minutes ?? 0,
      planned_start: fields.planned_start ?? null,
      planned_minutes: fields.planned_minutes ?? null,
      created_at: now,
      updated_at: now,
    }
  },

  add: (task: Task, alongside: readonly Statement[] = []): Promise<void> =>
    runTogether([insertStatement('tasks', task), ...alongside]),

  async create(fields: NewTask): Promise<Task> {
    const task = taskService.newTask(fields)
    await taskService.add(task)
    return task
  },

  async update<F extends TaskFields>(id: string, fields: F): Promise<{ id: string } & F> {
    await runTogether([updateOf(id, fields)])
    return { id, ...fields }
  },

  /** All of them or none. */
  updateAll: (ids: readonly string[], fields: TaskFields): Promise<void> =>
    runTogether(ids.map((id) => updateOf(id, fields))),

  /** The new fields together with what a new status does to the history and to a goal's step. */
  async updateWithHistory(before: Task, fields: TaskFields, completion: TaskCompletion): Promise<void> {
    await runTogether([updateOf(before.id, fields), ...consequences(before, fields.status, completion)])
  },

  /** The task that was made of a goal's step, while it is there. */
  async ofStep(stepId: string): Promise<Task | undefined> {
    const [task] = await runQuery<Task>(
      'SELECT * FROM tasks WHERE id = (SELECT task_id FROM goal_steps WHERE id = ?)',
      [stepId],
    )
    return task
  },

  /** Finishes a task or opens it again, for a write that does more than that. */
  statusChange: (before: Task, status: TaskStatus, at: Date): readonly Statement[] => [
    updateOf(before.id, { status }),
    ...consequences(before, status, completionOf(before, isInTodayFocus(before), at)),
  ],

  /** A goal step that was sent to the tasks can then be sent again. */
  async delete(id: string): Promise<typeof done> {
    await runTogether([
      unasked({ sql: `${setTaskOfStep} ${waitingSteps}`, params: [null, id] }),
      { sql: `DELETE FROM note_links WHERE target_type = 'task' AND target_id = ?`, params: [id] },
      deleteStatement('tasks', 'id', id),
    ])
    return done
  },

  /**
   * What may be tidied: it was finished by then, and stands in the history. What does not was finished by somebody else,
   * in a goal that only one of my PCs may know, and they may open it again.
   */
  async finishedBefore(time: string): Promise<readonly string[]> {
    const tasks = await runQuery<Pick<Task, 'id'>>(
      `SELECT id FROM tasks WHERE status = 'completed' AND updated_at <= ?
         AND id IN (SELECT task_id FROM task_completions)`,
      [time],
    )
    return tasks.map(({ id }) => id)
  },

  /** The tidying of finished tasks, in two statements for any number of them. */
  async deleteDone(ids: readonly string[]): Promise<typeof done> {
    const list = JSON.stringify(ids)
    await runTogether([
      unasked({
        sql: `DELETE FROM tasks WHERE status = 'completed' AND id IN (SELECT value FROM json_each(?))`,
        params: [list],
      }),
      unasked({
        sql: `DELETE FROM note_links WHERE target_type = 'task' AND target_id IN (SELECT value FROM json_each(?))
          AND target_id NOT IN (SELECT id FROM tasks)`,
        params: [list],
      }),
    ])
    return done
  },

  /** Older versions have ids without the day: of what was noted by both, theirs goes. */
  async dropDoubles(completions: readonly TaskCompletion[]): Promise<void> {
    const ids = new Set(completions.map(({ id }) => id))
    const doubles = completions.filter(({ id, task_id, completed_at }) => {
      const own = lineId(task_id, new Date(completed_at))
      return id !== own && ids.has(own)
    })
    if (doubles.length > 0)
      await runTogether(doubles.map(({ id }) => unasked(deleteStatement('task_completions', 'id', id))))
  },

  capture: (id: string): Promise<CapturedRows> =>
    restoreService.captureRows([
      ['tasks', 'id = ?', [id]],
      ['subtasks', 'task_id = ?', [id]],
      linksOf(id),
      ['goal_steps', waitingSteps, [id]],
    ]),

  restore(captured: CapturedRows): Promise<void> {
    const steps = captured.flatMap(({ table, rows }) => (table === 'goal_steps' ? rows : []))
    return restoreService.restoreRows(
      captured.filter(({ table }) => table !== 'goal_steps'),
      // Only the link comes back: the step itself may have changed or gone since.
      steps.map((step) =>
        unasked({
          sql: `${setTaskOfStep} id = ?`,
          params: [step.task_id!, step.id!],
        }),
      ),
    )
  },

  /** Goes on from the status that the caller believes the task has. */
  toggleStatus: (id: string, current: string): Promise<TaskStatus> =>
    taskService.updateStatus(id, nextStatus(current)),

  async updateStatus(id: string, status: TaskStatus): Promise<TaskStatus> {
    await runTogether([updateOf(id, { status })])
    return status
  },

  async updatePriority(id: string, priority: number): Promise<number> {
    await runTogether([updateOf(id, { priority })])
    return priority
  },

  /** Puts the tasks into the focus list of a day, or takes them out of it. */
  async setFocusDay(ids: readonly string[], day: string | null = null): Promise<typeof done> {
    await taskService.updateAll(ids, { focus_date: day, is_today_focus: day ? 1 : 0 })
    return done
  },

  async logCompletion(task: Task, options: { readonly wasFocus?: boolean } = {}): Promise<TaskCompletion> {
    const completion = completionOf(task, options.wasFocus ?? false)
    await runTogether([putStatement('task_completions', completion)])
    return completion
  },

  async removeLatestCompletion(taskId: string): Promise<typeof done> {
    await runTogether([withoutLatestCompletion(taskId)])
    return done
  },

  /** Newest first. */
  getCompletionsSince: (since: string): Promise<TaskCompletion[]> =>
    runQuery<TaskCompletion>(
      'SELECT * FROM task_completions WHERE completed_at >= ? ORDER BY completed_at DESC',
      [since],
    ),
}
