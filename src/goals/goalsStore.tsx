import { onSocialApplied } from '@/platform/index.ts'
import { createFeature, type FeatureStore } from '@/store/feature.tsx'
import { withFields, withoutRows } from '@/store/drafts.ts'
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
import { goalService, sharedIdOfGoal } from './goalService.ts'
import { newPhase, type CreatedGoal, type LogLine } from './newRows.ts'
import { tellNotSaved } from './saving.ts'

export type GoalsValue = {
  /** Newest first. A new list after every reload. */
  readonly goals: readonly GoalListRow[]
  /** True until the first load has ended. */
  readonly loading: boolean
  /** Rises when Grove has written goals on this PC: reload what you show of one goal. */
  readonly dataVersion: number
  addGoal(fields: NewGoal, milestoneTitles?: readonly string[]): Promise<CreatedGoal>
  updateGoal(id: string, fields: GoalPatch, activity?: LogLine): Promise<{ readonly id: string } & GoalPatch>
  deleteGoal(id: string): Promise<void>
  getGoalPhases(goalId: string): Promise<readonly GoalPhase[]>
  getAllMilestones(): Promise<readonly MilestoneSummary[]>
  addPhase(fields: NewPhase): Promise<GoalPhase>
  updatePhase(
    id: string,
    fields: PhasePatch,
    activity?: LogLine & { readonly goalId: string },
  ): Promise<{ readonly id: string } & PhasePatch>
  deletePhase(id: string): Promise<void>
  reorderPhases(phases: readonly Pick<GoalPhase, 'id'>[]): Promise<void>
  getGoalSteps(goalId: string): Promise<readonly GoalStep[]>
  addStep(fields: NewStep): Promise<GoalStep>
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

/** What needs no list: milestones, steps and the logbook of one goal. */
const rowOperations = {
  getGoalPhases: (goalId: string) => listOrEmpty(goalService.getPhasesByGoalId(goalId)),
  getAllMilestones: () => listOrEmpty(goalService.getAllPhases()),
  async addPhase(fields: NewPhase) {
    const phase = newPhase(fields, await sharedIdOfGoal(fields.goal_id))
    await goalService.addPhase(phase)
    return phase
  },
  updatePhase: (id: string, fields: PhasePatch, activity?: LogLine & { readonly goalId: string }) =>
    goalService.updatePhase(id, fields, activity),
  async deletePhase(id: string) {
    await goalService.deletePhase(id)
  },
  reorderPhases: goalService.orderPhases,
  getGoalSteps: (goalId: string) => listOrEmpty(goalService.getStepsByGoalId(goalId)),
  addStep: goalService.createStep,
  updateStep: (id: string, fields: StepPatch) => goalService.updateStep(id, fields),
  setStepDone: goalService.setStepDone,
  async deleteStep(id: string) {
    await goalService.deleteStep(id)
  },
  reorderSteps: goalService.orderSteps,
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
    onFailed: tellNotSaved,
  })
  const shown = () => ({ goals: store.rows().goals, loading: store.state.getState().loading })

  const value = createStore<GoalsValue>(() => ({
    ...shown(),
    dataVersion: 0,
    ...rowOperations,
    refreshGoals: store.reload,
    async addGoal(fields, milestoneTitles) {
      const goal = await goalService.startGoal(fields, milestoneTitles)
      await store.reload()
      return goal
    },
    updateGoal: (id, fields, activity) =>
      store.change(withFields('goals', [id], fields), () => goalService.updateGoal(id, fields, activity)),
    async deleteGoal(id) {
      await store.change(withoutRows('goals', [id]), () => goalService.deleteGoal(id))
    },
  }))
  store.state.subscribe(() => value.setState(shown()))

  return {
    value,
    open() {
      const close = store.open()
      const stopListening = onSocialApplied((tables) => {
        if (!Array.isArray(tables) || !tables.some((table) => String(table).startsWith('goal'))) return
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
