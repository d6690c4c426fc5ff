import { addMinutes, differenceInCalendarDays, format, startOfDay } from 'date-fns'
import { atMinutes, formatTimeRange, parseDateValue } from '@/dates/dates.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import type { Task } from '@/tasks/task.ts'
import type { CalendarVisit } from '../calendarVisit.ts'
import { defaultPlanMinutes } from '@/dates/planOptions.ts'
import type { OpenStep } from '../calendarService.ts'
import { updateTask } from '../calendarWrites.ts'
import { findFreeSlot, plannedMinutes } from '../days/freeSlot.ts'
import type { CalendarDragPayload } from '../dragPayload.ts'
import { busyIntervals, stepsToPlan } from './planLists.ts'

type Quiet = { readonly quiet?: boolean }
type Resolved = { readonly task: Task } | { readonly step: OpenStep }

/** The last minute of a day: when something due that day is due. */
export const endOfDueDay = (day: Date): string => atMinutes(startOfDay(day), 23 * 60 + 59).toISOString()

/** Gives tasks and goal steps their time. Every operation answers whether it was written. */
export function createPlanning(visit: CalendarVisit) {
  /** A step that is being sent must not become a second task. */
  const sending = new Set<string>()

  function planTaskAt(task: Task, start: Date, minutes?: number, { quiet }: Quiet = {}): Promise<boolean> {
    const length = minutes || plannedMinutes(task)
    const due = parseDateValue(task.due_at)
    const isLate = due !== null && due < startOfDay(new Date())
    const range = formatTimeRange(start, addMinutes(start, length))
    return updateTask(
      visit,
      task.id,
      {
        planned_start: start.toISOString(),
        planned_minutes: length,
        ...(isLate && { due_at: endOfDueDay(start) }),
      },
      {
        planned_start: task.planned_start || null,
        planned_minutes: task.planned_minutes || null,
        ...(isLate && { due_at: task.due_at }),
      },
      quiet ? undefined : `Planned: ${format(start, 'EEE MMM d')}, ${range}`,
    )
  }

  async function planStepAt(step: OpenStep, start: Date, minutes?: number, { quiet }: Quiet = {}) {
    if (sending.has(step.id)) return false
    sending.add(step.id)
    const length = minutes || step.estimate_minutes || defaultPlanMinutes
    const range = formatTimeRange(start, addMinutes(start, length))
    let taskId = ''
    try {
      return await changeWithUndo({
        message: quiet ? undefined : `Sent to Tasks and planned: ${format(start, 'EEE')} ${range}`,
        type: 'success',
        takeBacks: visit.takeBacks,
        async change() {
          const { task } = await visit.sendStepToTasks({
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
          taskId = task.id
        },
        restore: () => visit.deleteTask(taskId),
      })
    } catch {
      visit.showToast('Could not plan that step. Try again.', 'error')
      return false
    } finally {
      sending.delete(step.id)
    }
  }

  function resolvePlanPayload({ type, id }: CalendarDragPayload): Resolved | null {
    if (type === 'task') {
      const task = visit.tasks().find((entry) => entry.id === id)
      return task ? { task } : null
    }
    const step = stepsToPlan(visit.goals()).find((entry) => entry.id === id)
    return step ? { step } : null
  }

  const planAt = (found: Resolved, start: Date, minutes?: number, options?: Quiet) =>
    'task' in found
      ? planTaskAt(found.task, start, minutes, options)
      : planStepAt(found.step, start, minutes, options)

  async function findTimeFor(payload: CalendarDragPayload, { day }: { readonly day?: Date } = {}) {
    const found = resolvePlanPayload(payload)
    if (!found) return false
    const { calendar, workStart, workEnd } = visit
    const { events, rest } = calendar.rows()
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
            busy: busyIntervals({ tasks: visit.tasks(), events, days: day ? daysAhead + 2 : 14 }),
            rest,
            workStart,
            workEnd,
            from: day && daysAhead > 0 ? startOfDay(day) : time,
            days: day ? 1 : 14,
          })
    if (!slot) {
      visit.showToast(
        day
          ? 'No free slot that day. Try another day or drag it to a time.'
          : 'No free slot in the next two weeks.',
        'info',
      )
      return false
    }
    const written = planAt(found, slot.start, minutes)
    visit.showDay(slot.start)
    visit.showTime(slot.start)
    return written
  }

  return {
    planTaskAt,
    resolvePlanPayload,
    planAt,
    findTimeFor,

    async dropOnCalendar(payload: CalendarDragPayload, start: Date, { fitInDay = false } = {}) {
      if (fitInDay) return findTimeFor(payload, { day: start })
      const found = resolvePlanPayload(payload)
      return found ? planAt(found, start) : false
    },
  }
}
export type Planning = ReturnType<typeof createPlanning>
