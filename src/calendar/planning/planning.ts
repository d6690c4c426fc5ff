import {
  addMinutes,
  differenceInCalendarDays,
  differenceInMinutes,
  format,
  startOfDay,
  subDays,
} from 'date-fns'
import { atMinutes, formatTimeRange, parseDateValue, startOfCalendarWeek } from '@/dates/dates.ts'
import type { Task, TaskFields } from '@/tasks/task.ts'
import { succeeded, showDay, type DeskNow } from '../calendarDesk.ts'
import { defaultPlanMinutes } from '../calendarOptions.ts'
import { calendarService, type OpenStep } from '../calendarService.ts'
import type { CalendarDragPayload } from '../dragPayload.ts'
import { findFreeSlot, plannedMinutes } from '../days/freeSlot.ts'
import { busyIntervals, placeRocks, planWeekKey, type BigRock, type RockPlacement } from './planLists.ts'

type Quiet = { readonly quiet?: boolean }
type Resolved = { readonly task: Task } | { readonly step: OpenStep }

/** The last minute of a day: when something due that day is due. */
export const endOfDueDay = (day: Date): string => atMinutes(startOfDay(day), 23 * 60 + 59).toISOString()

/** Gives tasks and goal steps their time. Every operation answers whether it was written. */
export function createPlanning(now: DeskNow) {
  /** A step that is being sent must not become a second task. */
  const sending = new Set<string>()

  async function planTaskAt(task: Task, start: Date, minutes?: number, { quiet }: Quiet = {}) {
    const { updateTask, showToast } = now()
    const before: TaskFields = {
      planned_start: task.planned_start || null,
      planned_minutes: task.planned_minutes || null,
      due_at: task.due_at || null,
    }
    const length = minutes || plannedMinutes(task)
    const due = parseDateValue(task.due_at)
    const written = await succeeded(
      updateTask(task.id, {
        planned_start: start.toISOString(),
        planned_minutes: length,
        ...(due && due < startOfDay(new Date()) ? { due_at: endOfDueDay(start) } : {}),
      }),
    )
    if (written && !quiet) {
      const range = formatTimeRange(start, addMinutes(start, length))
      showToast(`Planned: ${format(start, 'EEE MMM d')}, ${range}`, 'success', {
        action: { label: 'Undo', onClick: () => void succeeded(updateTask(task.id, before)) },
      })
    }
    return written
  }

  async function planStepAt(step: OpenStep, start: Date, minutes?: number, { quiet }: Quiet = {}) {
    const desk = now()
    if (sending.has(step.id)) return false
    sending.add(step.id)
    const length = minutes || step.estimate_minutes || defaultPlanMinutes
    try {
      await desk.sendStepToTasks({
        step,
        goalTitle: step.goal_title,
        goalEmoji: step.goal_emoji,
        phaseTitle: step.phase_title,
        extra: {
          planned_start: start.toISOString(),
          planned_minutes: length,
          estimated_minutes: step.estimate_minutes || length,
        },
      })
      await Promise.all([desk.rows.reload(), desk.refreshGoals()])
    } catch {
      desk.showToast('Could not plan that step. Try again.', 'error')
      return false
    } finally {
      sending.delete(step.id)
    }
    if (!quiet) {
      const range = formatTimeRange(start, addMinutes(start, length))
      desk.showToast(`Sent to Tasks and planned: ${format(start, 'EEE')} ${range}`, 'success')
    }
    return true
  }

  function resolvePlanPayload({ type, id }: CalendarDragPayload): Resolved | null {
    const { tasks, rows } = now()
    if (type === 'task') {
      const task = tasks.find((entry) => entry.id === id)
      return task ? { task } : null
    }
    const step = rows.getState().openSteps.find((entry) => entry.id === id)
    return step ? { step } : null
  }

  const planAt = (found: Resolved, start: Date, minutes?: number, options?: Quiet) =>
    'task' in found
      ? planTaskAt(found.task, start, minutes, options)
      : planStepAt(found.step, start, minutes, options)

  const busyUntil = (days: number) => {
    const { tasks, rows } = now()
    return busyIntervals({ tasks, events: rows.getState().events, days })
  }

  async function findTimeFor(payload: CalendarDragPayload, { day }: { readonly day?: Date } = {}) {
    const found = resolvePlanPayload(payload)
    if (!found) return false
    const desk = now()
    const { workStart, workEnd } = desk
    const time = new Date()
    const daysAhead = day ? differenceInCalendarDays(day, time) : 0
    const minutes =
      'task' in found ? plannedMinutes(found.task) : found.step.estimate_minutes || defaultPlanMinutes
    // A day that has passed has no free time, whatever its hours looked like.
    const slot =
      daysAhead < 0
        ? null
        : findFreeSlot({
            minutes,
            busy: busyUntil(day ? daysAhead + 2 : 14),
            rest: desk.rows.getState().rest,
            workStart,
            workEnd,
            from: day && daysAhead > 0 ? startOfDay(day) : time,
            days: day ? 1 : 14,
          })
    if (!slot) {
      desk.showToast(
        day
          ? 'No free slot that day. Try another day or drag it to a time.'
          : 'No free slot in the next two weeks.',
        'info',
      )
      return false
    }
    const written = planAt(found, slot.start, minutes)
    showDay(desk, slot.start)
    return written
  }

  return {
    planTaskAt,
    planStepAt,
    resolvePlanPayload,
    findTimeFor,

    async dropOnCalendar(payload: CalendarDragPayload, start: Date, { fitInDay = false } = {}) {
      if (fitInDay) return findTimeFor(payload, { day: start })
      const found = resolvePlanPayload(payload)
      return found ? planAt(found, start) : false
    },

    async openWeekPlanner() {
      const { showToast, getStepsDoneSince, openPlanner } = now()
      const weekStart = startOfCalendarWeek(new Date())
      const from = subDays(weekStart, 7).toISOString()
      const to = weekStart.toISOString()
      try {
        const [completions, sessions, steps] = await Promise.all([
          calendarService.getCompletionsBetween(from, to),
          calendarService.getFocusSessions(from, to),
          getStepsDoneSince(from),
        ])
        openPlanner({
          tasksDone: completions.length,
          focusMinutes: sessions.reduce((sum, session) => sum + (Number(session.duration_minutes) || 0), 0),
          stepsDone: steps.filter((step) => step.done_at !== null && step.done_at < to).length,
        })
      } catch {
        showToast('Could not open the week plan. Try again.', 'error')
      }
    },

    placeAll(rocks: readonly BigRock[]): RockPlacement[] {
      const { rows, workStart, workEnd } = now()
      return placeRocks({ rocks, busy: busyUntil(14), rest: rows.getState().rest, workStart, workEnd })
    },

    async applyWeekPlan(placements: readonly RockPlacement[]): Promise<void> {
      // One after another, so that the lists are read and written in the order of the picks.
      for (const { rock, slot } of placements) {
        const found = slot && resolvePlanPayload(rock)
        if (!found) continue
        const written = await planAt(found, slot.start, differenceInMinutes(slot.end, slot.start), {
          quiet: true,
        })
        if (!written) throw new Error('The week plan was not written completely.')
      }
      const { setPlannedWeek, showToast } = now()
      setPlannedWeek(planWeekKey())
      const count = placements.length
      showToast(
        `${count} big rock${count === 1 ? '' : 's'} on your calendar. The rest fits around them.`,
        'success',
      )
    },
  }
}
export type Planning = ReturnType<typeof createPlanning>
