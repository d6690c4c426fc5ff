import { isSaved } from '@/store/isSaved.ts'
import { countLabel } from '@/dates/dates.ts'
import { removeRows, withFields, withoutRows } from '@/store/drafts.ts'
import { createRowStore, type Draft, type RowStore } from '@/store/rowStore.ts'
import type {
  GoalActivity,
  GoalPhase,
  GoalStep,
  MilestoneFields,
  NewPhase,
  PhasePatch,
  StepPatch,
} from '../goal.ts'
import { goalService } from '../goalService.ts'
import { doneFields, newPhase, newStep } from '../newRows.ts'
import { tellNotSaved } from '../saving.ts'

/** What the page of one goal shows besides the goal itself. */
export type GoalRows = {
  /** In their order. */
  readonly phases: readonly GoalPhase[]
  readonly steps: readonly GoalStep[]
  /** Newest first. */
  readonly activity: readonly GoalActivity[]
}

/**
 * A change shows at once. It answers true when it is on disk, and false when it had to be put back, which the user has
 * been told.
 */
export type OpenGoal = {
  readonly store: RowStore<GoalRows>
  /** Answers the new milestone, or null. */
  readonly addMilestone: (fields: MilestoneFields, sharedId: string | null) => Promise<GoalPhase | null>
  readonly editMilestone: (id: string, fields: MilestoneFields) => Promise<boolean>
  /** One place earlier (-1) or later (1). */
  readonly moveMilestone: (id: string, by: -1 | 1) => Promise<boolean>
  readonly finishMilestone: (phase: GoalPhase, note: string) => Promise<boolean>
  readonly reopenMilestone: (id: string) => Promise<boolean>
  readonly deleteMilestone: (id: string) => Promise<boolean>
  readonly addStep: (phase: GoalPhase, title: string) => Promise<boolean>
  readonly tickStep: (step: GoalStep, done: boolean) => Promise<boolean>
  readonly editStep: (id: string, fields: StepPatch) => Promise<boolean>
  /** Takes the steps of one milestone in their new order. */
  readonly orderSteps: (steps: readonly GoalStep[]) => Promise<boolean>
  readonly deleteStep: (id: string) => Promise<boolean>
}

const added =
  <Name extends 'phases' | 'steps'>(list: Name, row: GoalRows[Name][number]): Draft<GoalRows> =>
  (rows) =>
    rows[list].some(({ id }) => id === row.id) ? rows : { ...rows, [list]: [...rows[list], row] }

/** The rows of `ordered` take its order; all others stay in front of them. */
const ordered =
  <Name extends 'phases' | 'steps'>(list: Name, ids: readonly string[]): Draft<GoalRows> =>
  (rows) => {
    const known = new Map<string, GoalRows[Name][number]>(rows[list].map((row) => [row.id, row]))
    const moved = ids.flatMap((id, order_index) => {
      const row = known.get(id)
      return row ? [{ ...row, order_index }] : []
    })
    return { ...rows, [list]: [...rows[list].filter(({ id }) => !ids.includes(id)), ...moved] }
  }

/** After the last one, also when some before it are gone. */
const nextIndex = (rows: readonly { readonly order_index: number }[]): number =>
  Math.max(rows.length, ...rows.map((row) => row.order_index + 1))

function withoutPhase(id: string): Draft<GoalRows> {
  return ({ phases, steps, activity }) => ({
    phases: phases.filter((phase) => phase.id !== id),
    steps: steps.filter((step) => step.phase_id !== id),
    activity,
  })
}

export function createOpenGoal(goalId: string): OpenGoal {
  const store = createRowStore<GoalRows>({
    tables: ['goal_phases', 'goal_steps', 'goal_activity'],
    async read() {
      const [phases, steps, activity] = await Promise.all([
        goalService.getPhasesByGoalId(goalId),
        goalService.getStepsByGoalId(goalId),
        goalService.getActivity(goalId),
      ])
      return { phases, steps, activity }
    },
    empty: { phases: [], steps: [], activity: [] },
    onFailed: tellNotSaved,
  })
  const save = (draft: Draft<GoalRows>, write: () => Promise<unknown>) => isSaved(store.change(draft, write))

  return {
    store,

    async addMilestone(fields, sharedId) {
      const order_index = nextIndex(store.rows().phases)
      const phase = newPhase({ ...fields, goal_id: goalId, order_index } satisfies NewPhase, sharedId)
      return (await save(added('phases', phase), () => goalService.addPhase(phase))) ? phase : null
    },
    editMilestone: (id, fields) =>
      save(withFields('phases', [id], fields), () => goalService.updatePhase(id, fields)),
    async moveMilestone(id, by) {
      const ids = store.rows().phases.map((phase) => phase.id)
      const from = ids.indexOf(id)
      const neighbour = ids[from + by]
      if (from < 0 || neighbour === undefined) return false
      ids[from] = neighbour
      ids[from + by] = id
      return save(ordered('phases', ids), () => goalService.orderPhases(ids.map((each) => ({ id: each }))))
    },
    finishMilestone({ id, title }, note) {
      const fields: PhasePatch = { status: 'completed', completion_comment: note || null }
      const payload = note ? { title, note } : { title }
      return save(withFields('phases', [id], fields), () =>
        goalService.updatePhase(id, fields, { goalId, type: 'milestone_done', payload }),
      )
    },
    reopenMilestone(id) {
      const fields: PhasePatch = { status: 'pending', completion_comment: null }
      return save(withFields('phases', [id], fields), () => goalService.updatePhase(id, fields))
    },
    deleteMilestone(id) {
      const count = store.rows().steps.filter((step) => step.phase_id === id).length
      return isSaved(
        removeRows(store, {
          draft: withoutPhase(id),
          capture: () => goalService.capturePhase(id),
          remove: () => goalService.deletePhase(id),
          restore: goalService.restoreCaptured,
          message: count > 0 ? `Milestone deleted, with ${countLabel(count, 'step')}.` : 'Milestone deleted.',
        }),
      )
    },

    addStep({ id, shared_id }, title) {
      const order_index = nextIndex(store.rows().steps.filter((step) => step.phase_id === id))
      const step = newStep({ goal_id: goalId, phase_id: id, title, order_index }, shared_id || null)
      return save(added('steps', step), () => goalService.addStep(step))
    },
    tickStep: (step, done) =>
      save(withFields('steps', [step.id], doneFields(done)), () => goalService.setStepDone(step, done)),
    editStep: (id, fields) =>
      save(withFields('steps', [id], fields), () => goalService.updateStep(id, fields)),
    orderSteps: (steps) =>
      save(
        ordered(
          'steps',
          steps.map((step) => step.id),
        ),
        () => goalService.orderSteps(steps),
      ),
    deleteStep: (id) =>
      isSaved(
        removeRows(store, {
          draft: withoutRows('steps', [id]),
          capture: () => goalService.captureStep(id),
          remove: () => goalService.deleteStep(id),
          restore: goalService.restoreCaptured,
          message: 'Step deleted.',
        }),
      ),
  }
}
