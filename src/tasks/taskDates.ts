import { addDays, format, isSameDay } from 'date-fns'
import { atMinutes, formatTimeOfDay, minutesOfDay, parseDateValue } from '@/dates/dates.ts'
import type { Task } from './task.ts'

export type DayChoice = 'today' | 'tomorrow' | 'next-week'
export type DueTone = 'past' | 'soon' | 'normal'
export type DueLabel = { readonly text: string; readonly tone: DueTone }

const hourMs = 3_600_000

/** 14:37 gives 16:00; late in the evening, the last minute of today. */
function laterToday(now: Date): Date {
  const later = atMinutes(now, (now.getHours() + 2) * 60)
  return isSameDay(later, now) ? later : atMinutes(now, 23 * 60 + 59)
}

/** Moves a due time to another day: its time of day stays, and a task without one gets 09:00. */
export function rescheduleDate(kind: DayChoice, task: Pick<Task, 'due_at'>, now: Date = new Date()): string {
  const due = parseDateValue(task.due_at)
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

/** A fresh due time: at the end of the working day. */
export function duePreset(kind: DayChoice, now: Date = new Date()): Date {
  switch (kind) {
    case 'today': {
      const evening = atMinutes(now, 18 * 60)
      return evening.getTime() - now.getTime() >= hourMs ? evening : laterToday(now)
    }
    case 'tomorrow':
      return atMinutes(addDays(now, 1), 17 * 60)
    case 'next-week':
      return atMinutes(addDays(now, 7), 17 * 60)
    default:
      throw new Error(`Unknown due kind: ${String(kind)}`)
  }
}

export function dueLabel(task: Pick<Task, 'due_at'>, now: Date = new Date()): DueLabel | null {
  const due = parseDateValue(task.due_at)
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
