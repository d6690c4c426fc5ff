import { onSocialApplied } from '@/platform/index.ts'
import { createFeature, type FeatureStore } from '@/store/feature.tsx'
import { createRowStore } from '@/store/rowStore.ts'
import { createStore } from 'zustand/vanilla'
import type {
  DoneStep,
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
import { type CreatedGoal, type CreatedPhase, type CreatedStep, goalService } from './goalService.ts'

type LogLine = { readonly type: GoalActivityType; readonly payload?: GoalActivityPayload }

export type GoalsValue = {
  /** Newest first. A new list after every reload. */
  readonly goals: readonly GoalListRow[]
  /** True until the first load has ended. */
  readonly loading: boolean
  /** Rises when Grove has written goals on this PC: reload what you show of one goal. */
  readonly dataVersion: number
  addGoal(fields: NewGoal): Promise<CreatedGoal>
  updateGoal(id: string, fields: GoalPatch, activity?: LogLine): Promise<{ readonly id: string } & GoalPatch>
  deleteGoal(id: string): Promise<void>
  getGoalPhases(goalId: string): Promise<readonly GoalPhase[]>
  getAllMilestones(): Promise<readonly MilestoneSummary[]>
  addPhase(fields: NewPhase): Promise<CreatedPhase>
  updatePhase(
    id: string,
    fields: PhasePatch,
    activity?: LogLine & { readonly goalId: string },
  ): Promise<{ readonly id: string } & PhasePatch>
  deletePhase(id: string): Promise<void>
  reorderPhases(phases: readonly Pick<GoalPhase, 'id'>[]): Promise<void>
  getGoalSteps(goalId: string): Promise<readonly GoalStep[]>
  addStep(fields: NewStep): Promise<CreatedStep>
  updateStep(id: string, fields: StepPatch): Promise<{ readonly id: string } & StepPatch>
  setStepDone(step: Pick<GoalStep, 'id' | 'goal_id' | 'title'>, done: boolean): Promise<void>
  deleteStep(id: string): Promise<void>
  reorderSteps(steps: readonly Pick<GoalStep, 'id'>[]): Promise<void>
  getOpenSteps(): Promise<readonly OpenGoalStep[]>
  getStepsDoneSince(since: string): Promise<readonly DoneStep[]>
  getActivity(goalId: string): Promise<readonly GoalActivity[]>
  logActivity(goalId: string, type: GoalActivityType, payload?: GoalActivityPayload): Promise<void>
  refreshGoals(): Promise<void>
}

type Rows = { readonly goals: readonly GoalListRow[] }

async function listOrEmpty<T>(work: Promise<readonly T[]>): Promise<readonly T[]> {
  try {
    return await work
  } catch {
    return []
  }
}

/** A logbook line never fails the change that it tells of. */
async function logActivity(
  goalId: string,
  type: GoalActivityType,
  payload?: GoalActivityPayload,
): Promise<void> {
  try {
    await goalService.logActivity(goalId, type, payload)
  } catch (error) {
    console.warn('Logbook line not written:', error)
  }
}

const inOrder =
  (write: (id: string, fields: { order_index: number }) => Promise<unknown>) =>
  async (rows: readonly { readonly id: string }[]): Promise<void> => {
    await Promise.all(rows.map(({ id }, index) => write(id, { order_index: index })))
  }

/** What needs no list: milestones, steps and the logbook of one goal. */
const rowOperations = {
  getGoalPhases: (goalId: string) => listOrEmpty(goalService.getPhasesByGoalId(goalId)),
  getAllMilestones: () => listOrEmpty(goalService.getAllPhases()),
  async addPhase(fields: NewPhase) {
    const phase = await goalService.createPhase(fields)
    await logActivity(fields.goal_id, 'milestone_added', { title: phase.title })
    return phase
  },
  async updatePhase(id: string, fields: PhasePatch, activity?: LogLine & { readonly goalId: string }) {
    const answer = await goalService.updatePhase(id, fields)
    if (activity) await logActivity(activity.goalId, activity.type, activity.payload)
    return answer
  },
  async deletePhase(id: string) {
    await goalService.deletePhase(id)
  },
  reorderPhases: inOrder(goalService.updatePhase),
  getGoalSteps: (goalId: string) => listOrEmpty(goalService.getStepsByGoalId(goalId)),
  addStep: goalService.createStep,
  updateStep: (id: string, fields: StepPatch) => goalService.updateStep(id, fields),
  async setStepDone(step: Pick<GoalStep, 'id' | 'goal_id' | 'title'>, done: boolean) {
    await goalService.updateStep(step.id, {
      done: done ? 1 : 0,
      done_at: done ? new Date().toISOString() : null,
      done_by: null,
    })
    if (done) await logActivity(step.goal_id, 'step_done', { title: step.title })
  },
  async deleteStep(id: string) {
    await goalService.deleteStep(id)
  },
  reorderSteps: inOrder(goalService.updateStep),
  getOpenSteps: () => listOrEmpty(goalService.getOpenSteps()),
  getStepsDoneSince: (since: string) => listOrEmpty(goalService.getStepsDoneSince(since)),
  getActivity: (goalId: string) => listOrEmpty(goalService.getActivity(goalId)),
  logActivity,
}

function createGoalsStore(): FeatureStore<GoalsValue> {
  const store = createRowStore<Rows>({
    tables: ['goals', 'goal_phases', 'goal_steps', 'goal_activity'],
    read: async () => ({ goals: await goalService.getAllGoals() }),
    empty: { goals: [] },
  })
  const shown = () => ({ goals: store.rows().goals, loading: store.state.getState().loading })

  const value = createStore<GoalsValue>(() => ({
    ...shown(),
    dataVersion: 0,
    ...rowOperations,
    refreshGoals: store.reload,
    async addGoal(fields) {
      const goal = await goalService.createGoal(fields)
      await logActivity(goal.id, 'goal_created', { title: goal.title })
      await store.reload()
      return goal
    },
    async updateGoal(id, fields, activity) {
      const answer = await store.change(
        ({ goals }) => ({ goals: goals.map((goal) => (goal.id === id ? { ...goal, ...fields } : goal)) }),
        () => goalService.updateGoal(id, fields),
      )
      if (activity) await logActivity(id, activity.type, activity.payload)
      await store.reload()
      return answer
    },
    async deleteGoal(id) {
      await store.change(
        ({ goals }) => ({ goals: goals.filter((goal) => goal.id !== id) }),
        () => goalService.deleteGoal(id),
      )
    },
  }))
  store.state.subscribe(() => value.setState(shown()))

  return {
    value,
    open() {
      const close = store.open()
      const stopListening = onSocialApplied((tables) => {
        if (!Array.isArray(tables) || !tables.some((table) => String(table).startsWith('goal'))) return
        void store.reload()
        value.setState({ dataVersion: value.getState().dataVersion + 1 })
      })
      return () => {
        close()
        stopListening()
      }
    },
  }
}

/** The goals of the main window. */
export const [GoalsProvider, useGoals] = createFeature(createGoalsStore)
