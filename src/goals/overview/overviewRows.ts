import { isSaved } from '@/store/isSaved.ts'
import { startOfMondayWeek } from '@/dates/dates.ts'
import { createRowStore, type Draft } from '@/store/rowStore.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import type { DoneStep, MilestoneSummary, OpenGoalStep } from '../goal.ts'
import { goalService } from '../goalService.ts'
import { tellNotSaved } from '../saving.ts'

/** What the goals page shows besides the goals. */
export type OverviewRows = {
  /** Of every active goal the next step and the one after it. */
  readonly nextSteps: readonly OpenGoalStep[]
  /** By me, since Monday. */
  readonly doneThisWeek: readonly DoneStep[]
  readonly milestones: readonly MilestoneSummary[]
}

/** Lives as long as the window, so that the page opens with what it showed last. */
export const overview = createRowStore<OverviewRows>({
  tables: ['goals', 'goal_phases', 'goal_steps'],
  async read() {
    const [nextSteps, doneThisWeek, milestones] = await Promise.all([
      goalService.getNextSteps(),
      goalService.getStepsDoneSince(startOfMondayWeek(new Date()).toISOString()),
      goalService.getAllPhases(),
    ])
    return { nextSteps, doneThisWeek, milestones }
  },
  empty: { nextSteps: [], doneThisWeek: [], milestones: [] },
  onFailed: tellNotSaved,
})

const ticked =
  ({ id, goal_id }: OpenGoalStep): Draft<OverviewRows> =>
  ({ nextSteps, doneThisWeek, milestones }) => ({
    nextSteps: nextSteps.filter((step) => step.id !== id),
    doneThisWeek: doneThisWeek.some((step) => step.id === id)
      ? doneThisWeek
      : [...doneThisWeek, { id, goal_id, done_at: new Date().toISOString() }],
    milestones,
  })

export const completeStep = (step: OpenGoalStep): Promise<boolean> =>
  isSaved(
    changeWithUndo({
      message: `Done: ${step.title}`,
      type: 'success',
      change: () => overview.change(ticked(step), () => goalService.setStepDone(step, true)),
      restore: () => goalService.setStepDone(step, false),
    }),
  )
