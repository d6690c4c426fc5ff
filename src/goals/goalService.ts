import type { SqlValue, Statement } from '@bridge/appBridge.ts'
import { runQuery, runTogether } from '@/platform/index.ts'
import { type CapturedRows, restoreService } from '@/store/restoreService.ts'
import { deleteStatement, insertStatement, updateStatement } from '@/platform/writeRows.ts'
import { longestShortCover } from './covers/coverPresets.ts'
import type {
  DoneStep,
  Goal,
  GoalActivity,
  GoalActivityPayload,
  GoalListRow,
  GoalPatch,
  GoalPhase,
  GoalStep,
  MilestoneSummary,
  NewGoal,
  NewPhase,
  NewStep,
  OpenGoalStep,
  PhasePatch,
  StepPatch,
} from './goal.ts'
import {
  doneFields,
  newGoal,
  newLogRow,
  newPhase,
  newStep,
  type CreatedGoal,
  type LogLine,
} from './newRows.ts'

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

const success = { success: true } as const

export function buildUpdateStatement(
  table: keyof typeof writableColumns,
  id: string,
  fields: Readonly<Record<string, SqlValue | undefined>>,
) {
  return updateStatement(table, writableColumns[table], id, fields)
}

/**
 * The logbook tells of a change in the same write. A line that cannot be written fails nothing: the change is then
 * written without it.
 */
async function writeAndLog(
  changes: readonly Statement[],
  goalId: string,
  lines: readonly LogLine[],
): Promise<void> {
  const sharedId = await sharedIdOfGoal(goalId)
  const logged = lines.map((line) => insertStatement('goal_activity', newLogRow(goalId, line, sharedId)))
  try {
    await runTogether([...changes, ...logged])
  } catch (error) {
    await runTogether(changes)
    console.warn('Logbook line not written:', error)
  }
}

type GoalLine = LogLine & { readonly goalId: string }

async function update<Patch extends GoalPatch | PhasePatch | StepPatch>(
  table: keyof typeof writableColumns,
  id: string,
  fields: Patch,
  line?: GoalLine,
): Promise<{ readonly id: string } & Patch> {
  const change = buildUpdateStatement(table, id, fields)
  await (line ? writeAndLog([change], line.goalId, [line]) : runTogether([change]))
  return { id, ...fields }
}

/** Positions as in the list, all or none. */
const writeOrder = (table: 'goal_phases' | 'goal_steps', rows: readonly { readonly id: string }[]) =>
  runTogether(rows.map(({ id }, index) => buildUpdateStatement(table, id, { order_index: index })))

/** A title cannot be NULL, so an orphan ends the whole write. */
const refuseOrphan = (table: string, id: SqlValue | undefined): Statement => ({
  sql: `UPDATE ${table} SET title = NULL WHERE id = ? AND ${
    table === 'goal_steps'
      ? 'phase_id NOT IN (SELECT id FROM goal_phases)'
      : 'goal_id NOT IN (SELECT id FROM goals)'
  }`,
  params: [id ?? null],
})

/** The shared goal that new rows of this goal belong to; null for a personal goal. */
export async function sharedIdOfGoal(goalId: string): Promise<string | null> {
  const [goal] = await runQuery<Pick<Goal, 'shared_id'>>('SELECT shared_id FROM goals WHERE id = ?', [goalId])
  return goal?.shared_id || null
}

function readPayload(text: string | null): GoalActivityPayload {
  try {
    const payload: unknown = JSON.parse(text || '{}')
    return typeof payload === 'object' && payload !== null && !Array.isArray(payload) ? payload : {}
  } catch {
    return {}
  }
}

/** What I can do next for active goals: steps that a partner holds are left out. */
const openSteps = `FROM goal_steps s
  JOIN goals g ON g.id = s.goal_id
  LEFT JOIN goal_phases p ON p.id = s.phase_id
  WHERE COALESCE(s.done, 0) = 0
    AND COALESCE(g.status, '') IN ('', 'active')
    AND (s.shared_id IS NULL OR COALESCE(s.assignee_id, '') = '')`
const stepOrder = 'COALESCE(p.order_index, 0), s.order_index, s.created_at'

/** As `coverMark` makes it. Ten pictures in every answer would cost more than all the rest of the page. */
const coverOrMark = `CASE WHEN length(goals.cover) > ${longestShortCover}
  THEN 'picture:' || length(goals.cover) || ' ' || substr(goals.cover, -60) ELSE goals.cover END`

/** The data of goals, milestones, steps and the logbook. A database error rejects unchanged. */
export const goalService = {
  /** Newest first, with the counters of their cards. An uploaded cover is there by its mark. */
  getAllGoals: (): Promise<GoalListRow[]> =>
    runQuery<GoalListRow>(
      `SELECT goals.*, ${coverOrMark} AS cover,
        COALESCE(phases.total, 0) AS total_phases, COALESCE(phases.completed, 0) AS completed_phases,
        COALESCE(steps.total, 0) AS total_steps, COALESCE(steps.done, 0) AS done_steps,
        activity.latest AS last_activity_at
      FROM goals
      LEFT JOIN (SELECT goal_id, COUNT(*) AS total, SUM(status = 'completed') AS completed
        FROM goal_phases GROUP BY goal_id) AS phases ON phases.goal_id = goals.id
      LEFT JOIN (SELECT goal_id, COUNT(*) AS total, SUM(done = 1) AS done
        FROM goal_steps GROUP BY goal_id) AS steps ON steps.goal_id = goals.id
      LEFT JOIN (SELECT goal_id, MAX(created_at) AS latest
        FROM goal_activity GROUP BY goal_id) AS activity ON activity.goal_id = goals.id
      ORDER BY goals.created_at DESC`,
    ),

  async createGoal(fields: NewGoal): Promise<CreatedGoal> {
    const goal = newGoal(fields)
    await runTogether([insertStatement('goals', goal)])
    return goal
  },

  /** The goal, its first milestones and their lines of the logbook: all or nothing. */
  async startGoal(fields: NewGoal, milestoneTitles: readonly string[] = []): Promise<CreatedGoal> {
    const goal = newGoal(fields)
    const phases = milestoneTitles.map((title, order_index) =>
      newPhase({ goal_id: goal.id, title, order_index }, null),
    )
    await writeAndLog(
      [insertStatement('goals', goal), ...phases.map((phase) => insertStatement('goal_phases', phase))],
      goal.id,
      [
        { type: 'goal_created', payload: { title: goal.title } },
        ...phases.map(({ title }): LogLine => ({ type: 'milestone_added', payload: { title } })),
      ],
    )
    return goal
  },

  async getCover(id: string): Promise<string | null> {
    const [goal] = await runQuery<Pick<Goal, 'cover'>>('SELECT cover FROM goals WHERE id = ?', [id])
    return goal?.cover ?? null
  },

  updateGoal: <Patch extends GoalPatch>(id: string, fields: Patch, line?: LogLine) =>
    update('goals', id, fields, line && { ...line, goalId: id }),

  /** Tasks made from its steps and habits that serve it stay. */
  async deleteGoal(id: string): Promise<typeof success> {
    await runTogether([
      deleteStatement('goal_steps', 'goal_id', id),
      deleteStatement('goal_activity', 'goal_id', id),
      deleteStatement('goal_phases', 'goal_id', id),
      deleteStatement('goals', 'id', id),
    ])
    return success
  },

  getPhasesByGoalId: (goalId: string): Promise<GoalPhase[]> =>
    runQuery<GoalPhase>('SELECT * FROM goal_phases WHERE goal_id = ? ORDER BY order_index ASC', [goalId]),

  getAllPhases: (): Promise<MilestoneSummary[]> =>
    runQuery<MilestoneSummary>(
      'SELECT id, goal_id, title, deadline, status, order_index FROM goal_phases ORDER BY order_index ASC',
    ),

  async createPhase(fields: NewPhase): Promise<GoalPhase> {
    const phase = newPhase(fields, await sharedIdOfGoal(fields.goal_id))
    await runTogether([insertStatement('goal_phases', phase)])
    return phase
  },

  /** With its line of the logbook. */
  addPhase: (phase: GoalPhase): Promise<void> =>
    writeAndLog([insertStatement('goal_phases', phase)], phase.goal_id, [
      { type: 'milestone_added', payload: { title: phase.title } },
    ]),

  updatePhase: <Patch extends PhasePatch>(id: string, fields: Patch, line?: GoalLine) =>
    update('goal_phases', id, fields, line),

  orderPhases: (phases: readonly Pick<GoalPhase, 'id'>[]) => writeOrder('goal_phases', phases),

  /** Its steps go with it. */
  async deletePhase(id: string): Promise<typeof success> {
    await runTogether([
      deleteStatement('goal_steps', 'phase_id', id),
      deleteStatement('goal_phases', 'id', id),
    ])
    return success
  },

  getStepsByGoalId: (goalId: string): Promise<GoalStep[]> =>
    runQuery<GoalStep>(
      'SELECT * FROM goal_steps WHERE goal_id = ? ORDER BY order_index ASC, created_at ASC',
      [goalId],
    ),

  getOpenSteps: (): Promise<OpenGoalStep[]> =>
    runQuery<OpenGoalStep>(
      `SELECT s.*, g.title AS goal_title, g.emoji AS goal_emoji, g.color AS goal_color
      ${openSteps} ORDER BY ${stepOrder}`,
    ),

  /** The first open steps of each goal, so that the second stands ready when the first is ticked. */
  getNextSteps: (): Promise<OpenGoalStep[]> =>
    runQuery<OpenGoalStep>(
      `SELECT * FROM (
        SELECT s.*, g.title AS goal_title, g.emoji AS goal_emoji, g.color AS goal_color,
          ROW_NUMBER() OVER (PARTITION BY s.goal_id ORDER BY ${stepOrder}) AS place
        ${openSteps})
      WHERE place <= 2 ORDER BY place`,
    ),

  /** My own ticks only. */
  getStepsDoneSince: (since: string): Promise<DoneStep[]> =>
    runQuery<DoneStep>(
      'SELECT id, goal_id, done_at FROM goal_steps WHERE done = 1 AND done_by IS NULL AND done_at >= ?',
      [since],
    ),

  async createStep(fields: NewStep): Promise<GoalStep> {
    const step = newStep(fields, await sharedIdOfGoal(fields.goal_id))
    await runTogether([insertStatement('goal_steps', step)])
    return step
  },

  /** Rejects when the milestone, shown a moment ago, could not be written. */
  addStep: (step: GoalStep): Promise<void> =>
    runTogether([insertStatement('goal_steps', step), refuseOrphan('goal_steps', step.id)]),

  updateStep: <Patch extends StepPatch>(id: string, fields: Patch, line?: GoalLine) =>
    update('goal_steps', id, fields, line),

  /** Whoever ticks on this PC is me. */
  async setStepDone(step: Pick<GoalStep, 'id' | 'goal_id' | 'title'>, done: boolean): Promise<void> {
    const line: GoalLine = { goalId: step.goal_id, type: 'step_done', payload: { title: step.title } }
    await goalService.updateStep(step.id, doneFields(done), done ? line : undefined)
  },

  orderSteps: (steps: readonly Pick<GoalStep, 'id'>[]) => writeOrder('goal_steps', steps),

  async deleteStep(id: string): Promise<typeof success> {
    await runQuery('DELETE FROM goal_steps WHERE id = ?', [id])
    return success
  },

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

  async logActivity(goalId: string, type: LogLine['type'], payload?: GoalActivityPayload): Promise<void> {
    const line = newLogRow(goalId, { type, payload: payload ?? {} }, await sharedIdOfGoal(goalId))
    await runTogether([insertStatement('goal_activity', line)])
  },

  /** Newest first. */
  async getActivity(goalId: string, limit: number = 50): Promise<GoalActivity[]> {
    const rows = await runQuery<Omit<GoalActivity, 'payload'> & { readonly payload: string | null }>(
      'SELECT * FROM goal_activity WHERE goal_id = ? ORDER BY created_at DESC, rowid DESC LIMIT ?',
      [goalId, limit],
    )
    return rows.map((row) => ({ ...row, payload: readPayload(row.payload) }))
  },
}
