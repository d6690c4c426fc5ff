import type { SqlValue } from '@bridge/appBridge.ts'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { type CapturedRows, restoreService } from '@/platform/restoreService.ts'
import { deleteStatement, insertRow, updateStatement } from '@/platform/writeRows.ts'
import type {
  DoneStep,
  Goal,
  GoalActivity,
  GoalActivityPayload,
  GoalActivityType,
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

async function update<Patch extends GoalPatch | PhasePatch | StepPatch>(
  table: keyof typeof writableColumns,
  id: string,
  fields: Patch,
): Promise<{ readonly id: string } & Patch> {
  const { sql, params } = buildUpdateStatement(table, id, fields)
  await runQuery(sql, params)
  return { id, ...fields }
}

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

/** The data of goals, milestones, steps and the logbook. A database error rejects unchanged. */
export const goalService = {
  /** Newest first, with the counters of their cards. */
  getAllGoals: (): Promise<GoalListRow[]> =>
    runQuery<GoalListRow>(
      `SELECT goals.*,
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

  async createGoal(fields: NewGoal) {
    const now = new Date().toISOString()
    const goal = {
      id: newId(),
      title: fields.title,
      description: fields.description || '',
      why: fields.why || '',
      emoji: fields.emoji || '🎯',
      color: fields.color || 'blue',
      start_date: fields.start_date || now,
      deadline: fields.deadline || null,
      category: fields.category || '',
      priority: fields.priority || 0,
      status: fields.status || 'active',
      created_at: now,
      updated_at: now,
    }
    await insertRow('goals', goal)
    return goal
  },

  updateGoal: <Patch extends GoalPatch>(id: string, fields: Patch) => update('goals', id, fields),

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

  async createPhase(fields: NewPhase) {
    const now = new Date().toISOString()
    const phase = {
      id: newId(),
      goal_id: fields.goal_id,
      title: fields.title,
      description: fields.description || '',
      start_date: fields.start_date || null,
      deadline: fields.deadline || null,
      status: 'pending',
      order_index: fields.order_index || 0,
      created_at: now,
      updated_at: now,
    }
    await insertRow('goal_phases', { ...phase, shared_id: await sharedIdOfGoal(fields.goal_id) })
    return phase
  },

  updatePhase: <Patch extends PhasePatch>(id: string, fields: Patch) => update('goal_phases', id, fields),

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

  /** What I can do next for active goals: steps that a partner holds are left out. */
  getOpenSteps: (): Promise<OpenGoalStep[]> =>
    runQuery<OpenGoalStep>(
      `SELECT s.*, g.title AS goal_title, g.emoji AS goal_emoji, g.color AS goal_color
      FROM goal_steps s
      JOIN goals g ON g.id = s.goal_id
      LEFT JOIN goal_phases p ON p.id = s.phase_id
      WHERE COALESCE(s.done, 0) = 0
        AND COALESCE(g.status, '') IN ('', 'active')
        AND (s.shared_id IS NULL OR COALESCE(s.assignee_id, '') = '')
      ORDER BY COALESCE(p.order_index, 0) ASC, s.order_index ASC, s.created_at ASC`,
    ),

  /** My own ticks only. */
  getStepsDoneSince: (since: string): Promise<DoneStep[]> =>
    runQuery<DoneStep>(
      'SELECT id, goal_id, done_at FROM goal_steps WHERE done = 1 AND done_by IS NULL AND done_at >= ?',
      [since],
    ),

  async createStep(fields: NewStep) {
    const now = new Date().toISOString()
    const sharedId = await sharedIdOfGoal(fields.goal_id)
    const step = {
      id: newId(),
      goal_id: fields.goal_id,
      phase_id: fields.phase_id || null,
      title: fields.title,
      done: 0,
      done_at: null,
      estimate_minutes: fields.estimate_minutes || 0,
      due_at: fields.due_at || null,
      assignee_id: fields.assignee_id ?? (sharedId ? '' : null),
      task_id: null,
      order_index: fields.order_index || 0,
      created_at: now,
      updated_at: now,
    }
    await insertRow('goal_steps', { ...step, shared_id: sharedId })
    return step
  },

  updateStep: <Patch extends StepPatch>(id: string, fields: Patch) => update('goal_steps', id, fields),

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

  restoreCaptured: (captured: CapturedRows): Promise<void> => restoreService.restoreRows(captured),

  async logActivity(
    goalId: string,
    type: GoalActivityType,
    payload: GoalActivityPayload = {},
  ): Promise<void> {
    await insertRow('goal_activity', {
      id: newId(),
      goal_id: goalId,
      actor_id: null,
      type,
      payload: JSON.stringify(payload),
      created_at: new Date().toISOString(),
      shared_id: await sharedIdOfGoal(goalId),
    })
  },

  /** Newest first. */
  async getActivity(goalId: string, limit: number = 50): Promise<GoalActivity[]> {
    const rows = await runQuery<Omit<GoalActivity, 'payload'> & { readonly payload: string | null }>(
      'SELECT * FROM goal_activity WHERE goal_id = ? ORDER BY created_at DESC LIMIT ?',
      [goalId, limit],
    )
    return rows.map((row) => ({ ...row, payload: readPayload(row.payload) }))
  },
}

export type CreatedGoal = Awaited<ReturnType<typeof goalService.createGoal>>
export type CreatedPhase = Awaited<ReturnType<typeof goalService.createPhase>>
export type CreatedStep = Awaited<ReturnType<typeof goalService.createStep>>
