/*
 * Writes a dropped block back to the task or event behind it. The kind decides the path: tasks go
 * through planning or `updateTask`, events through `updateEvent`, and other kinds give false with
 * nothing written.
 */
import { addMinutes, differenceInMinutes } from 'date-fns'
import type { CalendarVisit } from '../calendarVisit.ts'
import { updateEvent, updateTask } from '../calendarWrites.ts'
import type { CalendarItem } from '../days/calendarItem.ts'
import { plannedMinutes } from '../days/freeSlot.ts'
import type { Planning } from '../planning/planning.ts'

/** What a block's drag to another place or length writes. */
export const createMoves = (visit: CalendarVisit, { planTaskAt }: Planning) => ({
  async moveCalendarItem(item: CalendarItem, start: Date): Promise<boolean> {
    if (item.kind === 'task') return planTaskAt(item.ref, start, plannedMinutes(item.ref))
    if (item.kind !== 'event') return false
    // A move keeps the length: 10:00 to 10:45 moved to 14:00 ends at 14:45.
    const end = addMinutes(start, differenceInMinutes(item.end, item.start))
    return updateEvent(visit, item.ref, { start_at: start.toISOString(), end_at: end.toISOString() })
  },

  async resizeCalendarItem(item: CalendarItem, minutes: number): Promise<boolean> {
    // An unchanged length counts as done without a write.
    if (minutes === differenceInMinutes(item.end, item.start)) return true
    if (item.kind === 'task') {
      // The old length goes along with the new one.
      const { id, planned_minutes } = item.ref
      return updateTask(visit, id, { planned_minutes: minutes }, { planned_minutes })
    }
    if (item.kind !== 'event') return false
    return updateEvent(visit, item.ref, { end_at: addMinutes(item.start, minutes).toISOString() })
  },
})
