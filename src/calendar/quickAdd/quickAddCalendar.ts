import { addMinutes, format, startOfDay } from 'date-fns'
import { atMinutes } from '@/dates/dates.ts'
import type { CalendarVisit } from '../calendarVisit.ts'
import { defaultPlanMinutes } from '@/dates/planOptions.ts'
import { addEvent } from '../calendarWrites.ts'
import { addInboxTask, type Editing } from '../editor/saveItem.ts'
import { endOfDueDay } from '../planning/planning.ts'
import { describeQuickAdd, parseQuickAdd, type QuickAddResult } from '@/dates/quickAdd.ts'

export type QuickAddKind = 'event' | 'task'

/** A task doesn't repeat: what its text says of that stays in the title. */
export const readEntry = (text: string, kind: QuickAddKind, now: Date = new Date()): QuickAddResult =>
  parseQuickAdd(text, now, { repeats: kind === 'event' })

/** What Enter will make of the text. A task is planned for less than an event. */
export function describeEntry(result: QuickAddResult, kind: QuickAddKind, now?: Date): string {
  if (kind === 'task')
    return describeQuickAdd({ ...result, duration: result.duration ?? defaultPlanMinutes }, now)
  return result.date ? describeQuickAdd(result, now) : 'Enter asks for a date'
}

async function addTask(visit: CalendarVisit, result: QuickAddResult): Promise<boolean> {
  const { title, date, start, duration } = result
  const written = await addInboxTask(visit, {
    title,
    planned_start: start?.toISOString() ?? null,
    planned_minutes: start ? (duration ?? defaultPlanMinutes) : null,
    estimated_minutes: duration ?? 0,
    due_at: date && !start ? endOfDueDay(date) : null,
  })
  if (!written) return false
  const message = start
    ? `Task planned: ${describeEntry(result, 'task')}`
    : date
      ? `Task due ${format(date, 'EEE MMM d')}. Plan it from "To plan".`
      : 'Task added to "To plan".'
  visit.showToast(message, 'success')
  if (start) {
    visit.showDay(start)
    visit.showTime(start)
  }
  return true
}

async function addDatedEvent(visit: CalendarVisit, result: QuickAddResult, date: Date): Promise<boolean> {
  const { title, start, duration, repeat } = result
  const from = start ?? date
  const end = start ? addMinutes(start, duration ?? 60) : atMinutes(date, 23 * 60 + 59)
  const times = { start_at: from.toISOString(), end_at: end.toISOString(), all_day: !start }
  const adding = addEvent(visit, { title, ...times, repeat })
  visit.showDay(from)
  if (start) visit.showTime(start)
  const written = await adding
  if (written) visit.showToast(`Event added: ${title} · ${describeQuickAdd(result)}`, 'success')
  return written
}

/** Writes what was typed in one line. False when it was not added; at once for a text that names nothing. */
export const createQuickAdd = (visit: CalendarVisit, { openItemEditor }: Editing) => ({
  quickAddCalendar(text: string, kind: QuickAddKind): Promise<boolean> | boolean {
    const result = readEntry(text, kind)
    const { title, date, duration } = result
    if (!title) return false
    if (kind === 'task') return addTask(visit, result)
    if (date) return addDatedEvent(visit, result, date)
    const start = atMinutes(startOfDay(new Date()), 9 * 60)
    openItemEditor(start, addMinutes(start, duration ?? 60), { kind: 'event', title })
    return true
  },
})
