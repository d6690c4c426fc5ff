import { describeQuickAdd, parseQuickAdd, type QuickAddResult } from '@/dates/quickAdd.ts'
import { atMinutes } from '@/dates/dates.ts'

export type TaskCapture = {
  readonly title: string
  readonly due: Date | null
  /** Minutes; 0 for none. */
  readonly estimate: number
  readonly parsed: QuickAddResult
}

/** A day without a time is due at the end of the working afternoon. */
const defaultDueMinutes = 17 * 60

/** What one line of text says about a new task. Tasks have no repetition, so that part goes unused. */
export function parseTaskCapture(text: string, now: Date = new Date()): TaskCapture {
  const parsed = parseQuickAdd(text, now)
  return {
    title: parsed.title || text.trim(),
    due: parsed.start ?? (parsed.date && atMinutes(parsed.date, defaultDueMinutes)),
    estimate: parsed.duration ?? 0,
    parsed,
  }
}

/** The due date found in the text, in words; null without one. */
export function describeCapture(text: string, now: Date = new Date()): string | null {
  if (text.trim() === '') return null
  try {
    const parsed = parseQuickAdd(text, now)
    return parsed.date && describeQuickAdd(parsed, now).replace(/ · all day$/, '')
  } catch {
    // Runs while the bar is drawn: an odd text may cost its hint, never the page.
    return null
  }
}
