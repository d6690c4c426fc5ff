import type { SqlValue, Statement } from '@bridge/appBridge.ts'
import { isRecord } from '@bridge/isRecord.ts'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { type CapturedRows, restoreService } from '@/store/restoreService.ts'
import {
  deleteStatement,
  insertStatement,
  refuseGone,
  unasked,
  updateStatement,
} from '@/platform/writeRows.ts'
import { onceForEach } from '@/store/onceForEach.ts'
import { createTableMirror } from '@/store/tableMirror.ts'
import { isTaskDone, type TaskStatus } from '@/tasks/task.ts'
import { taskService, tickStep } from '@/tasks/taskService.ts'
import { isCoverDataUrl, longestShortCover } from './covers/coverPresets.ts'
import type {
  Goal,
  GoalActivity,
  GoalActivityPayload,
  GoalPatch,
  GoalPhase,
  GoalRows,
  GoalStep,
  LogLine,
  PhasePatch,
  StepPatch,
} from './goal.ts'
import { doneFields, type CreatedGoal } from './newRows.ts'

const writableColumns = {
  goals: [
    'title',
    'description',
    'category',
    'priority',
    'deadline',
    'status',
    'why',
    'emoji',
    'color',
    'start_date',
    'achieved_at',
    'cover',
    'cover_pos',
  ] satisfies readonly (keyof GoalPatch)[],
  goal_phases: [
    'title',
    'description',
    'start_date',
    'deadline',
    'status',
    'order_index',
    'completion_comment',
  ] satisfies readonly (keyof PhasePatch)[],
  goal_steps: [
    'phase_id',
    'title',
    'done',
    'done_at',
    'estimate_minutes',
    'due_at',
    'assignee_id',
    'task_id',
    'order_index',
    'done_by',
  ] satisfies readonly (keyof StepPatch)[],
} as const

const stamps = ['id', 'created_at', 'updated_at', 'shared_id'] as const

/** As `coverMark` makes it. Ten pictures in every answer would cost more than all the rest of the page. */
const coverOrMark = `CASE WHEN length(cover) > ${longestShortCover}
  THEN 'picture:' || length(cover) || ' ' || substr(cover, -60) ELSE cover END`

type StoredLine = Omit<GoalActivity, 'payload'> & { readonly payload: string | null }

/** Two people who move a row at once give it one stamp, and one of them takes over the other's place. */
const placed = { unstamped: ['order_index'] } as const

const tables = {
  goals: createTableMirror<Goal>(
    'goals',
    [...stamps, ...writableColumns.goals.filter((column) => column !== 'cover')],
    { computed: { cover: coverOrMark } },
  ),
  milestones: createTableMirror<GoalPhase>(
    'goal_phases',
    [...stamps, 'goal_id', ...writableColumns.goal_phases],
    placed,
  ),
  steps: createTableMirror<GoalStep>(
    'goal_steps',
    [...stamps, 'goal_id', ...writableColumns.goal_steps],
    placed,
  ),
  activity: createTableMirror<StoredLine>('goal_activity', [
    'id',
    'goal_id',
    'actor_id',
    'type',
    'payload',
    'created_at',
    'shared_id',
  ]),
}

function readPayload(text: string | null): GoalActivityPayload {
  try {
    const payload: unknown = JSON.parse(text || '{}')
    return isRecord(payload) ? payload : {}
  } catch {
    return {}
  }
}

const lineOf = onceForEach((line: StoredLine): GoalActivity => ({
  ...line,
  payload: readPayload(line.payload),
}))

type Created = { readonly created_at: string | null }
const byTime = (a: Created, b: Created): number => {
  const [first, second] = [a.created_at ?? '', b.created_at ?? '']
  return first === second ? 0 : first < second ? -1 : 1
}
type Placed = Created & { readonly id: string; readonly order_index: number | null }
/** After changes on two PCs two rows can have one position. They then stand alike on both. */
const byPlace = (a: Placed, b: Placed): number =>
  (a.order_index ?? 0) - (b.order_index ?? 0) || byTime(a, b) || (a.id < b.id ? -1 : 1)

/** Each sorts a list once, as long as it stays the same. */
const inOrder = {
  goals: onceForEach((rows: readonly Goal[]) => rows.toSorted((a, b) => byTime(b, a))),
  milestones: onceForEach((rows: readonly GoalPhase[]) => rows.toSorted(byPlace)),
  steps: onceForEach((rows: readonly GoalStep[]) => rows.toSorted(byPlace)),
  // Of two lines of one moment the later written one is the newer.
  activity: onceForEach((rows: readonly StoredLine[]) =>
    rows
      .map(lineOf)
      .reverse()
      .sort((a, b) => byTime(b, a)),
  ),
}

/**
 * A step may have been added on one PC while another deleted its milestone. It stands under the goal's last one, or
 * nobody would see it again.
 */
function withHome(steps: readonly GoalStep[], milestones: readonly GoalPhase[]): readonly GoalStep[] {
  const known = new Set(milestones.map(({ id }) => id))
  const isLost = ({ phase_id }: GoalStep) => phase_id !== null && !known.has(phase_id)
  if (!steps.some(isLost)) return steps
  const last = new Map(milestones.map(({ goal_id, id }) => [goal_id, id]))
  return steps.map((step) =>
    isLost(step) ? { ...step, phase_id: last.get(step.goal_id) ?? step.phase_id } : step,
  )
}

/** Whether the change of a shared goal touches nothing that its other members see. */
const isMineAlone = (goal: Goal, fields: GoalPatch): boolean =>
  Object.entries(fields).every(
    ([name, value]) =>
      ['category', 'priority', 'cover_pos'].includes(name) ||
      (name === 'cover' && isCoverDataUrl(value)) ||
      (value || null) === (goal[name as keyof GoalPatch] || null),
  )

const buildUpdateStatement = (
  table: keyof typeof writableColumns,
  id: string,
  fields: Readonly<Record<string, SqlValue | undefined>>,
): Statement => updateStatement(table, writableColumns[table], id, fields)

/** On a shared step the link is mine alone, and must not win over what a partner has done to the step. */
export const linkToTask = (step: Pick<GoalStep, 'id' | 'shared_id'>, task_id: string): Statement => {
  const link = buildUpdateStatement('goal_steps', step.id, { task_id })
  return step.shared_id ? unasked(link) : link
}

const logStatement = (goalId: string, { type, payload = {} }: LogLine): Statement => ({
  sql: `INSERT INTO goal_activity (id, goal_id, type, payload, created_at, shared_id)
    VALUES (?, ?, ?, ?, ?, (SELECT NULLIF(shared_id, '') FROM goals WHERE id = ?))`,
  params: [newId(), goalId, type, JSON.stringify(payload), new Date().toISOString(), goalId],
})

/**
 * The logbook tells of a change in the same write. A line that cannot be written fails nothing: the change is then
 * written without it.
 */
async function writeAndLog(
  changes: readonly Statement[],
  goalId: string,
  ...lines: readonly LogLine[]
): Promise<void> {
  if (lines.length === 0) return runTogether(changes)
  try {
    await runTogether([...changes, ...lines.map((line) => logStatement(goalId, line))])
  } catch (error) {
    await runTogether(changes)
    console.warn('Logbook line not written:', error)
  }
}

/**
 * Positions as in the list, all or none. A row travels whole, and whoever moves one has not asked to take back what was
 * ticked, renamed or deleted elsewhere meanwhile.
 */
const writeOrder = (table: 'goal_phases' | 'goal_steps', ids: readonly string[]) =>
  runTogether(
    ids.map((id, position) =>
      unasked({
        sql: `UPDATE ${table} SET order_index = ? WHERE id = ? AND order_index IS NOT ?`,
        params: [position, id, position],
      }),
    ),
  )

/** A title cannot be NULL, so an orphan ends the whole write. */
const refuseOrphan = (table: string, id: SqlValue | undefined): Statement => ({
  sql: `UPDATE ${table} SET title = NULL WHERE id = ? AND ${
    table === 'goal_steps'
      ? 'phase_id NOT IN (SELECT id FROM goal_phases)'
      : 'goal_id NOT IN (SELECT id FROM goals)'
  }`,
  params: [id ?? null],
})

/** The data of goals, milestones, steps and the logbook. A database error rejects unchanged. */
export const goalService = {
  /** Everything. Only what has changed since the last time is read from the disk. */
  async getRows(): Promise<GoalRows> {
    const [goals, milestones, steps, activity] = await Promise.all([
      tables.goals.read(),
      tables.milestones.read(),
      tables.steps.read(),
      tables.activity.read(),
    ])
    return {
      goals: inOrder.goals(goals),
      milestones: inOrder.milestones(milestones),
      steps: withHome(inOrder.steps(steps), inOrder.milestones(milestones)),
      activity: inOrder.activity(activity),
    }
  },

  async getCover(id: string): Promise<string | null> {
    const [goal] = await runQuery<Pick<Goal, 'cover'>>('SELECT cover FROM goals WHERE id = ?', [id])
    return goal?.cover ?? null
  },

  /** The goal, its first milestones and their lines of the logbook: all or nothing. */
  addGoal: (goal: CreatedGoal, milestones: readonly GoalPhase[]): Promise<void> =>
    writeAndLog(
      [insertStatement('goals', goal), ...milestones.map((phase) => insertStatement('goal_phases', phase))],
      goal.id,
      { type: 'goal_created', payload: { title: goal.title } },
      ...milestones.map(({ title }): LogLine => ({ type: 'milestone_added', payload: { title } })),
    ),

  /** The ids that a goal has got since, by being shared or becoming a copy. It may still be on its way to this PC. */
  laterIds: async (id: string): Promise<readonly string[]> =>
    (
      await runQuery<{ id: string }>(
        `SELECT id FROM (WITH RECURSIVE later (id) AS (SELECT ? UNION
           SELECT substr(value, 1, instr(value, ' ') - 1) FROM later JOIN app_meta ON key = 'goal_move:' || later.id)
         SELECT id FROM later) WHERE id <> ?`,
        [id, id],
      )
    ).map((later) => later.id),

  /** My own picture or area must not win over what a partner has done to the goal. */
  async updateGoal(id: string, fields: GoalPatch, ...lines: readonly LogLine[]): Promise<void> {
    const [shared] = await runQuery<Goal>('SELECT * FROM goals WHERE id = ? AND shared_id IS NOT NULL', [id])
    const change = buildUpdateStatement('goals', id, fields)
    await writeAndLog(
      [refuseGone('goals', id), shared && isMineAlone(shared, fields) ? unasked(change) : change],
      id,
      ...lines,
    )
  },

  /** Tasks made from its steps and habits that serve it stay. */
  deleteGoal: (id: string): Promise<void> =>
    runTogether([
      deleteStatement('goal_steps', 'goal_id', id),
      deleteStatement('goal_activity', 'goal_id', id),
      deleteStatement('goal_phases', 'goal_id', id),
      deleteStatement('goals', 'id', id),
    ]),

  addPhase: (phase: GoalPhase): Promise<void> =>
    writeAndLog(
      [insertStatement('goal_phases', phase), refuseOrphan('goal_phases', phase.id)],
      phase.goal_id,
      { type: 'milestone_added', payload: { title: phase.title } },
    ),

  updatePhase: (
    { id, goal_id }: Pick<GoalPhase, 'id' | 'goal_id'>,
    fields: PhasePatch,
    ...lines: readonly LogLine[]
  ): Promise<void> =>
    writeAndLog(
      [refuseGone('goal_phases', id), buildUpdateStatement('goal_phases', id, fields)],
      goal_id,
      ...lines,
    ),

  orderPhases: (ids: readonly string[]) => writeOrder('goal_phases', ids),

  /** Its steps go with it. */
  deletePhase: (id: string): Promise<void> =>
    runTogether([deleteStatement('goal_steps', 'phase_id', id), deleteStatement('goal_phases', 'id', id)]),

  /** Rejects when the milestone, shown a moment ago, could not be written. */
  addStep: (step: GoalStep): Promise<void> =>
    runTogether([insertStatement('goal_steps', step), refuseOrphan('goal_steps', step.id)]),

  updateStep: (id: string, fields: StepPatch): Promise<void> =>
    runTogether([refuseGone('goal_steps', id), buildUpdateStatement('goal_steps', id, fields)]),

  /**
   * Whoever ticks on this PC is me. The task that was made of the step follows it, and a step opened again gives it back
   * with the status that it had, which is the answer of the tick. Without its task it can be sent again.
   */
  async setStepDone(
    { id, goal_id, title }: Pick<GoalStep, 'id' | 'goal_id' | 'title'>,
    done: boolean,
    openStatus: TaskStatus = 'pending',
  ): Promise<TaskStatus | undefined> {
    const now = new Date()
    const task = await taskService.ofStep(id)
    const follows = task && isTaskDone(task) !== done
    await writeAndLog(
      [
        buildUpdateStatement('goal_steps', id, {
          ...doneFields(done, now),
          ...(!done && !task && { task_id: null }),
        }),
        ...(follows ? taskService.statusChange(task, done ? 'completed' : openStatus, now) : []),
      ],
      goal_id,
      ...(done ? [{ type: 'step_done', payload: { title } } as const] : []),
    )
    return follows ? task.status : undefined
  },

  /**
   * Ticks the steps whose tasks were finished where nothing knew of the step: on another PC, which has no link from a
   * shared step to the task, or by an older version. Not one that was ticked since and is open again: somebody has
   * unticked it, perhaps on another PC.
   */
  async tickFinished(): Promise<void> {
    const finished = await runQuery<{ task_id: string; completed_at: string; shared_id: string | null }>(
      `SELECT task_id, completed_at, shared_id FROM (
         SELECT step.*, COALESCE((SELECT max(completed_at) FROM task_completions WHERE task_id = step.task_id),
           task.updated_at) AS completed_at
         FROM goal_steps AS step LEFT JOIN tasks AS task ON task.id = step.task_id
         WHERE step.task_id IS NOT NULL AND COALESCE(step.done, 0) = 0 AND COALESCE(task.status, 'completed') = 'completed'
       ) AS step WHERE completed_at IS NOT NULL AND NOT EXISTS (
         SELECT 1 FROM goal_activity WHERE goal_id = step.goal_id AND type = 'step_done'
           AND payload = json_object('title', step.title) AND created_at BETWEEN completed_at AND step.updated_at)`,
    )
    for (const { shared_id, ...completion } of finished) {
      const ticks = tickStep(completion)
      // To a partner it is this user's deed like any other.
      await runTogether(shared_id ? ticks : ticks.map(unasked))
    }
  },

  orderSteps: (ids: readonly string[]) => writeOrder('goal_steps', ids),

  deleteStep: (id: string): Promise<void> => runTogether([deleteStatement('goal_steps', 'id', id)]),

  /** The milestone first, then its steps. */
  capturePhase: (id: string): Promise<CapturedRows> =>
    restoreService.captureRows([
      ['goal_phases', 'id = ?', [id]],
      ['goal_steps', 'phase_id = ?', [id]],
    ]),

  captureStep: (id: string): Promise<CapturedRows> =>
    restoreService.captureRows([['goal_steps', 'id = ?', [id]]]),

  /** Rejects for what would hang in the air: a step or milestone comes back after what it belongs to. */
  restoreCaptured: (captured: CapturedRows): Promise<void> =>
    restoreService.restoreRows(
      captured,
      captured.flatMap(({ table, rows }) => rows.map(({ id }) => refuseOrphan(table, id))),
    ),

  logActivity: (goalId: string, line: LogLine): Promise<void> => runTogether([logStatement(goalId, line)]),
}
