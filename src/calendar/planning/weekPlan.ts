import { differenceInMinutes, subDays } from 'date-fns'
import { countLabel } from '@/dates/dates.ts'
import { stepsDoneSince } from '@/goals/goalLists.ts'
import type { CalendarVisit } from '../calendarVisit.ts'
import { calendarService } from '../calendarService.ts'
import {
  busyIntervals,
  lateTasks,
  openTasks,
  placeRocks,
  planWeekKey,
  startOfPlanWeek,
  stepsToPlan,
  weekPlanCandidates,
  type BigRock,
  type RockPlacement,
} from './planLists.ts'
import type { Planning } from './planning.ts'

/** What the week planner asks of the calendar. */
export const createWeekPlan = (visit: CalendarVisit, { resolvePlanPayload, planAt }: Planning) => ({
  async openWeekPlanner() {
    const now = new Date()
    const weekStart = startOfPlanWeek(now)
    const from = subDays(weekStart, 7).toISOString()
    const to = weekStart.toISOString()
    try {
      const [completions, sessions] = await Promise.all([
        calendarService.getCompletionsBetween(from, to),
        calendarService.getFocusSessions(from, to),
      ])
      const tasks = visit.tasks()
      const goals = visit.goals()
      visit.openPlanner({
        isComingWeek: weekStart > now,
        lookBack: {
          tasksDone: completions.length,
          focusMinutes: sessions.reduce((sum, session) => sum + (Number(session.duration_minutes) || 0), 0),
          stepsDone: stepsDoneSince(goals.steps, from).filter((step) => step.done_at! < to).length,
        },
        candidates: weekPlanCandidates(stepsToPlan(goals), lateTasks(tasks), openTasks(tasks)),
      })
    } catch {
      visit.showToast('Could not open the week plan. Try again.', 'error')
    }
  },

  placeAll(rocks: readonly BigRock[]): RockPlacement[] {
    const { calendar, workStart, workEnd } = visit
    const { events, rest } = calendar.rows()
    const now = new Date()
    const weekStart = startOfPlanWeek(now)
    const from = weekStart > now ? weekStart : now
    return placeRocks({
      rocks,
      busy: busyIntervals({ tasks: visit.tasks(), events, now: from }),
      rest,
      workStart,
      workEnd,
      now: from,
    })
  },

  async applyWeekPlan(placements: readonly RockPlacement[]): Promise<void> {
    // One after another, so that the lists are read and written in the order of the picks.
    for (const { rock, slot } of placements) {
      const found = slot && resolvePlanPayload(rock)
      if (!found) continue
      const minutes = differenceInMinutes(slot.end, slot.start)
      if (!(await planAt(found, slot.start, minutes, { quiet: true })))
        throw new Error('The week plan was not written completely.')
    }
    visit.setPlannedWeek(planWeekKey())
    visit.showToast(
      `${countLabel(placements.length, 'big rock')} on your calendar. The rest fits around them.`,
      'success',
    )
  },
})
