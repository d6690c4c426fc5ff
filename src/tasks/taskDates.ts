import { addDays, format, isSameDay, startOfDay } from 'date-fns'
import { hourMs } from '@/dates/milliseconds.ts'
import { atMinutes, formatTimeOfDay, minutesOfDay } from '@/dates/dates.ts'
import { type DayChoice, laterToday } from '@/dates/duePresets.ts'
import { dayKey, dueDateOf, type Task, type TaskFields } from './task.ts'

export { type DayChoice, duePreset } from '@/dates/duePresets.ts'

export type DueTone = 'past' | 'soon' | 'normal'
export type DueLabel = { readonly text: string; readonly tone: DueTone }

/** Moves a due time to another day: its time of day stays, and a task without one gets 09:00. */
export function rescheduleDate(kind: DayChoice, task: Pick<Task, 'due_at'>, now: Date = new Date()): string {
  const due = dueDateOf(task)
  const onDay = (days: number) => atMinutes(addDays(now, days), due ? minutesOfDay(due) : 9 * 60)
  switch (kind) {
    case 'today':
      return (due && onDay(0) > now ? onDay(0) : laterToday(now)).toISOString()
    case 'tomorrow':
      return onDay(1).toISOString()
    case 'next-week':
      return onDay(7).toISOString()
    default:
      throw new Error(`Unknown reschedule kind: ${String(kind)}`)
  }
}

/**
 * A task that is moved to tomorrow: what was due by today is due tomorrow, a later deadline stands, and the task is on
 * tomorrow's list if it was on one or if nothing else says that it has moved.
 */
export function movedToTomorrow(
  task: Pick<Task, 'due_at' | 'focus_date'>,
  now: Date = new Date(),
): Pick<TaskFields, 'due_at' | 'focus_date' | 'is_today_focus'> {
  const due = dueDateOf(task)
  const tomorrow = addDays(startOfDay(now), 1)
  const dueMoves = due !== null && due < tomorrow
  return {
    ...(dueMoves && { due_at: rescheduleDate('tomorrow', task, now) }),
    ...((task.focus_date || !dueMoves) && { focus_date: dayKey(tomorrow), is_today_focus: 1 }),
  }
}

export function dueLabel(task: Pick<Task, 'due_at'>, now: Date = new Date()): DueLabel | null {
  const due = dueDateOf(task)
  if (!due) return null
  const today = isSameDay(due, now)
  if (due < now)
    return { text: `Was due ${today ? formatTimeOfDay(due) : format(due, 'MMM d')}`, tone: 'past' }
  if (today) {
    const soon = due.getTime() - now.getTime() <= 2 * hourMs
    return { text: `Due ${formatTimeOfDay(due)}`, tone: soon ? 'soon' : 'normal' }
  }
  if (isSameDay(due, addDays(now, 1))) return { text: `Due tomorrow ${formatTimeOfDay(due)}`, tone: 'normal' }
  return { text: `Due ${format(due, 'EEE, MMM d')}`, tone: 'normal' }
}
