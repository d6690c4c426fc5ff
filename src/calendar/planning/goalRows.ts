import type { MilestoneSummary } from '@/goals/goal.ts'
import { goalService } from '@/goals/goalService.ts'
import { createRowStore, type RowStore } from '@/store/rowStore.ts'
import { calendarService, type CalendarStep, type OpenStep } from '../calendarService.ts'

type GoalRows = {
  readonly milestones: readonly MilestoneSummary[]
  readonly datedSteps: readonly CalendarStep[]
  /** Steps that can still be planned. */
  readonly openSteps: readonly OpenStep[]
}
export type GoalRowsStore = RowStore<GoalRows>

/** What the calendar shows of the goals. */
export const goalRows: GoalRowsStore = createRowStore<GoalRows>({
  tables: ['goals', 'goal_phases', 'goal_steps'],
  async read() {
    const [milestones, datedSteps, openSteps] = await Promise.all([
      goalService.getAllPhases(),
      calendarService.getDatedSteps(),
      calendarService.getOpenSteps(),
    ])
    return { milestones, datedSteps, openSteps }
  },
  empty: { milestones: [], datedSteps: [], openSteps: [] },
})
