/*
 * Holds the goals with their milestones, steps and logbook lines, and offers every change of them
 * as an operation. Most operations pair a draft, which alters the rows in memory at once, with a
 * write through goalService; the row store runs both and reports a failure. A second store carries
 * what components read: it copies the rows after every change and adds the list rows worked out
 * from them. Adding a goal is the exception: it writes first, reloads, and lets a failure reach
 * the caller.
 */
import { createStore } from 'zustand/vanilla'
import { countLabel } from '@/dates/dates.ts'
import { keepSame } from '@/store/keepSame.ts'
import { removeRows, withFields, withoutRows } from '@/store/drafts.ts'
import { createFeature, type FeatureStore } from '@/store/feature.tsx'
import { succeeds } from '@/store/succeeds.ts'
import { createRowStore, type Draft } from '@/store/rowStore.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import type { TaskStatus } from '@/tasks/task.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { changedFields } from './changedFields.ts'
import type {
  GoalListRow,
  GoalPatch,
  GoalPhase,
  GoalRows,
  GoalStep,
  LogLine,
  MilestoneFields,
  NewGoal,
  PhasePatch,
  StepPatch,
} from './goal.ts'
import { goalListRows } from './goalLists.ts'
import { goalService } from './goalService.ts'
import { doneFields, newGoal, newPhase, newStep } from './newRows.ts'

/**
 * The rows as they are read, except goals, which are replaced by list rows with figures worked out
 * from milestones and steps.
 */
type GoalsState = Omit<GoalRows, 'goals'> & {
  /** Newest first. */
  readonly goals: readonly GoalListRow[]
  /** Until the first load has ended, well or badly. */
  readonly loading: boolean
  /** Of the last load, when it failed. */
  readonly error: unknown
}

/**
 * A change shows at once. It answers true when it is on disk, and false when it had to be put back, which the user has
 * been told.
 */
type GoalsOperations = {
  readonly refreshGoals: () => Promise<void>
  /** Answers the new goal's id. Rejects when nothing was saved, and leaves the words to who holds what was typed. */
  readonly addGoal: (fields: NewGoal, milestoneTitles?: readonly string[]) => Promise<string>
  /**
   * The lines go into the logbook along with the change.
   */
  readonly updateGoal: (id: string, fields: GoalPatch, ...lines: readonly LogLine[]) => Promise<boolean>
  readonly deleteGoal: (id: string) => Promise<boolean>

  /** Answers the new milestone, or null. */
  readonly addMilestone: (goalId: string, fields: MilestoneFields) => Promise<GoalPhase | null>
  /**
   * Expects the milestone as it was when the form opened, since what differs from it decides what
   * is written.
   */
  readonly editMilestone: (milestone: GoalPhase, fields: MilestoneFields) => Promise<boolean>
  /** One place earlier (-1) or later (1). */
  readonly moveMilestone: (milestone: GoalPhase, by: -1 | 1) => Promise<boolean>
  /**
   * An empty note is stored as null and left out of the logbook line.
   */
  readonly finishMilestone: (milestone: GoalPhase, note: string) => Promise<boolean>
  readonly reopenMilestone: (milestone: GoalPhase) => Promise<boolean>
  readonly deleteMilestone: (id: string) => Promise<boolean>

  readonly addStep: (milestone: GoalPhase, title: string) => Promise<boolean>
  readonly tickStep: (step: GoalStep, done: boolean) => Promise<boolean>
  /** Ticks it where it then goes out of sight, and offers it back. */
  readonly completeStep: (step: GoalStep) => Promise<boolean>
  readonly editStep: (id: string, fields: StepPatch) => Promise<boolean>
  /** Takes the steps of one milestone in their new order. */
  readonly orderSteps: (steps: readonly GoalStep[]) => Promise<boolean>
  readonly deleteStep: (id: string) => Promise<boolean>
}

export type GoalsValue = GoalsState & GoalsOperations

/**
 * When the id is already in the list the same rows come back, so the row cannot show twice.
 */
const added =
  <Name extends 'milestones' | 'steps'>(list: Name, row: GoalRows[Name][number]): Draft<GoalRows> =>
  (rows) =>
    rows[list].some(({ id }) => id === row.id) ? rows : { ...rows, [list]: [...rows[list], row] }

/** The named rows take the order of their ids; all others stay in front of them. */
const ordered =
  <Name extends 'milestones' | 'steps'>(list: Name, ids: readonly string[]): Draft<GoalRows> =>
  (rows) => {
    const known = new Map<string, GoalRows[Name][number]>(rows[list].map((row) => [row.id, row]))
    // The place in ids becomes the order_index. An id without a row is skipped but uses up its
    // number: for b, x, a with x unknown, b gets 0 and a gets 2.
    const moved = ids.flatMap((id, order_index) => {
      const row = known.get(id)
      return row ? [{ ...row, order_index }] : []
    })
    // The moved rows go behind those of all other goals too. That does not matter to readers who
    // filter by goal or milestone, as only the order within one counts there.
    return { ...rows, [list]: [...rows[list].filter(({ id }) => !ids.includes(id)), ...moved] }
  }

/**
 * Takes the steps out together with the milestone, so that none is left pointing to it. Steps of
 * other milestones stay.
 */
const withoutMilestone =
  (id: string): Draft<GoalRows> =>
  (rows) => ({
    ...rows,
    milestones: rows.milestones.filter((milestone) => milestone.id !== id),
    steps: rows.steps.filter((step) => step.phase_id !== id),
  })

/** After the last one, also when some before it are gone. */
const nextIndex = (rows: readonly { readonly order_index: number }[]): number =>
  Math.max(rows.length, ...rows.map((row) => row.order_index + 1))

/**
 * Runs for changes made through the row store. With no sink set, the console line is all that
 * remains.
 */
function tellNotSaved(error: unknown): void {
  console.error('A change of a goal was not saved:', error)
  toastSink()?.('Could not save that. Please try again.', 'error')
}

export function createGoalsStore(): FeatureStore<GoalsValue> {
  const store = createRowStore<GoalRows>({
    tables: ['goals', 'goal_phases', 'goal_steps', 'goal_activity'],
    read: goalService.getRows,
    empty: { goals: [], milestones: [], steps: [], activity: [] },
    onFailed: tellNotSaved,
  })
  // Turns the outcome into true or false, so callers need no catch. The user has been told through
  // onFailed by then.
  const save = (draft: Draft<GoalRows>, write: () => Promise<unknown>) => succeeds(store.change(draft, write))
  // Read at the moment of the call, so changes not yet written count too.
  const milestonesOf = (goalId: string) => store.rows().milestones.filter((row) => row.goal_id === goalId)
  const stepsOf = (milestoneId: string) => store.rows().steps.filter((step) => step.phase_id === milestoneId)

  // The same fields go into the draft and the write, so what shows early is what gets stored.
  const changeMilestone = (milestone: GoalPhase, fields: PhasePatch, ...lines: readonly LogLine[]) =>
    save(withFields('milestones', [milestone.id], fields), () =>
      goalService.updatePhase(milestone, fields, ...lines),
    )
  // Answers the promise of the write itself and not a boolean, because completeStep needs the task
  // status it resolves with. That status comes back as openStatus when the step is opened again.
  const tick = (step: GoalStep, done: boolean, openStatus?: TaskStatus) =>
    store.change(withFields('steps', [step.id], doneFields(done)), () =>
      goalService.setStepDone(step, done, openStatus),
    )

  // The last list, kept for keepSame to compare with. A goal that did not change keeps its object,
  // so readers comparing by identity see no change.
  let goals: readonly GoalListRow[] = []
  const state = (): GoalsState => {
    const { rows, loading, error } = store.state.getState()
    goals = keepSame(goals, goalListRows(rows))
    return { ...rows, goals, loading, error }
  }

  const value = createStore<GoalsValue>(() => ({
    ...state(),
    refreshGoals: store.reload,

    // Does not go through save, so a rejected write reaches the caller and no toast is shown here.
    async addGoal(fields, milestoneTitles = []) {
      const goal = newGoal(fields)
      // The milestones are numbered from 0 in the order given. Their shared id is null, as a goal
      // just made is not shared yet.
      const milestones = milestoneTitles.map((title, order_index) =>
        newPhase({ goal_id: goal.id, title, order_index }, null),
      )
      await goalService.addGoal(goal, milestones)
      // Awaited before the id is answered, so the caller can look the goal up in the store.
      await store.reload()
      return goal.id
    },
    updateGoal: (id, fields, ...lines) =>
      save(withFields('goals', [id], fields), () => goalService.updateGoal(id, fields, ...lines)),
    deleteGoal: (id) => save(withoutRows('goals', [id]), () => goalService.deleteGoal(id)),

    async addMilestone(goalId, fields) {
      // Gives null for a goal that is not in the store as well as for one without a shared id.
      const sharedId = store.rows().goals.find(({ id }) => id === goalId)?.shared_id || null
      // One past the highest index, or 0 for the first milestone. The count alone could repeat an
      // index after a delete.
      const order_index = nextIndex(milestonesOf(goalId))
      const milestone = newPhase({ ...fields, goal_id: goalId, order_index }, sharedId)
      const isAdded = await save(added('milestones', milestone), () => goalService.addPhase(milestone))
      return isAdded ? milestone : null
    },
    editMilestone: (opened, fields) => changeMilestone(opened, changedFields(opened, fields)),
    // Uses only the ids of the milestone passed in; its place is looked up in the current rows.
    async moveMilestone({ id, goal_id }, by) {
      const ids = milestonesOf(goal_id).map((milestone) => milestone.id)
      const from = ids.indexOf(id)
      const neighbour = ids[from + by]
      // Beyond either end there is no neighbour, and nothing is written. The test of from is
      // needed as well: for an unknown id it is -1, and moving by 1 would find the first milestone
      // as neighbour.
      if (from < 0 || neighbour === undefined) return false
      // Swaps the two: for A, B, C, moving B by -1 gives B, A, C. The whole list of ids is then
      // saved, which renumbers the goal's milestones from 0.
      ids[from] = neighbour
      ids[from + by] = id
      return save(ordered('milestones', ids), () => goalService.orderPhases(ids))
    },
    finishMilestone: (milestone, note) =>
      changeMilestone(
        milestone,
        { status: 'completed', completion_comment: note || null },
        { type: 'milestone_done', payload: { title: milestone.title, ...(note && { note }) } },
      ),
    reopenMilestone: (milestone) =>
      changeMilestone(milestone, { status: 'pending', completion_comment: null }),
    deleteMilestone(id) {
      // Counted while the steps are still in the rows; the draft takes them out at once.
      const { length } = stepsOf(id)
      return succeeds(
        removeRows(store, {
          draft: withoutMilestone(id),
          // What is captured is what Undo hands to restoreCaptured, so it must cover the milestone
          // and its steps.
          capture: () => goalService.capturePhase(id),
          remove: () => goalService.deletePhase(id),
          restore: goalService.restoreCaptured,
          message:
            length > 0 ? `Milestone deleted, with ${countLabel(length, 'step')}.` : 'Milestone deleted.',
        }),
      )
    },

    // The goal and shared id come from the milestone passed in, the index from the steps now in
    // the store.
    addStep({ id, goal_id, shared_id }, title) {
      const order_index = nextIndex(stepsOf(id))
      const step = newStep({ goal_id, phase_id: id, title, order_index }, shared_id || null)
      return save(added('steps', step), () => goalService.addStep(step))
    },
    tickStep: (step, done) => succeeds(tick(step, done)),
    completeStep(step) {
      // Shared by the two functions below: change fills it once the tick is written, and restore
      // gives it back so the task can return to its earlier status.
      let taskBefore: TaskStatus | undefined
      return succeeds(
        changeWithUndo({
          message: `Done: ${step.title}`,
          type: 'success',
          change: async () => {
            taskBefore = await tick(step, true)
          },
          restore: () => tick(step, false, taskBefore),
        }),
      )
    },
    editStep: (id, fields) =>
      save(withFields('steps', [id], fields), () => goalService.updateStep(id, fields)),
    orderSteps(steps) {
      // Draft and write get the same ids, and so number the steps alike.
      const ids = steps.map(({ id }) => id)
      return save(ordered('steps', ids), () => goalService.orderSteps(ids))
    },
    deleteStep: (id) =>
      succeeds(
        removeRows(store, {
          draft: withoutRows('steps', [id]),
          capture: () => goalService.captureStep(id),
          remove: () => goalService.deleteStep(id),
          restore: goalService.restoreCaptured,
          message: 'Step deleted.',
        }),
      ),
  }))
  // setState merges, so this replaces the rows and figures and leaves the operations in place.
  store.state.subscribe(() => value.setState(state()))

  // Nothing is loaded yet at this point; open is handed on for createFeature to use.
  return { value, open: store.open }
}

/** The goals of the main window. */
export const [GoalsProvider, useGoals, useGoalsNow] = createFeature(createGoalsStore)
