import { isSameDay } from 'date-fns'
import { describeQuickAdd, parseQuickAdd, type QuickAddResult } from '@/dates/quickAdd.ts'
import { atMinutes } from '@/dates/dates.ts'
import { laterToday } from '@/dates/duePresets.ts'

export type TaskCapture = {
  readonly title: string
  readonly due: Date | null
  /** Minutes; 0 for none. */
  readonly estimate: number
  readonly parsed: QuickAddResult
}

/** A day without a time is due at the end of the working afternoon. */
const defaultDueMinutes = 17 * 60

/** Tasks don't repeat: the words of a repetition stay in the title. */
const parseTask = (text: string, now: Date): QuickAddResult => parseQuickAdd(text, now, { repeats: false })

/** "Call mum today", typed in the evening, is not overdue at once. */
function dueOnDay(day: Date, now: Date): Date {
  const due = atMinutes(day, defaultDueMinutes)
  return isSameDay(day, now) && due <= now ? laterToday(now) : due
}

/** What one line of text says about a new task. */
export function parseTaskCapture(text: string, now: Date = new Date()): TaskCapture {
  const parsed = parseTask(text, now)
  return {
    title: parsed.title || text.trim(),
    due: parsed.start ?? (parsed.date && dueOnDay(parsed.date, now)),
    estimate: parsed.duration ?? 0,
    parsed,
  }
}

/** The due date found in the text, in words; null without one. */
export function describeCapture(text: string, now: Date = new Date()): string | null {
  if (text.trim() === '') return null
  try {
    const parsed = parseTask(text, now)
    return parsed.date && describeQuickAdd(parsed, now).replace(/ · all day$/, '')
  } catch {
    // Runs while the bar is drawn: an odd text may cost its hint, never the page.
    return null
  }
}
