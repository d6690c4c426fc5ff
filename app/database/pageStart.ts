import type { DayRows, PageStart } from '@bridge/pageStart.ts'
import type { DatabaseManager } from './DatabaseManager.ts'
import { localDay } from './localDay.ts'
import { waitingPageValues } from './pageValues.ts'

/**
 * By night the page also tells of the day before. Times are compared as the texts that they are stored as, most of them
 * in UTC, so there is one more day on either side. What the page draws of it is decided by its own rules.
 */
function dayRows(store: DatabaseManager, now: Date): DayRows {
  const dayAt = (days: number) =>
    localDay(new Date(now.getFullYear(), now.getMonth(), now.getDate() + days, 12).toISOString())!
  const [from, today, to] = [dayAt(-2), dayAt(0), dayAt(2)]
  return {
    today,
    tasks: store._all(
      `SELECT * FROM tasks
        WHERE (focus_date >= ? AND focus_date < ?)
          OR (status IS NOT 'completed'
            AND ((due_at >= ? AND due_at < ?) OR (planned_start >= ? AND planned_start < ?)))
          OR id = (SELECT id FROM tasks WHERE status IS NOT 'completed' LIMIT 1)
        ORDER BY created_at DESC`,
      [from, to, from, to, from, to],
    ),
    completions: store._all(
      'SELECT * FROM task_completions WHERE completed_at >= ? ORDER BY completed_at DESC',
      [from],
    ),
    events: store._all(
      `SELECT * FROM events
        WHERE start_at < ? AND (start_at >= ? OR end_at >= ? OR repeat <> '')
        ORDER BY start_at ASC`,
      [to, from, from],
    ),
  }
}

const isFirstStart = (store: DatabaseManager): boolean =>
  store._all("SELECT 1 FROM app_meta WHERE key = 'onboarding'").length === 0

/** Never fails: a page that is given nothing asks. */
export function pageStart(store: DatabaseManager, now = new Date()): PageStart {
  const { trouble } = store
  try {
    if (!trouble)
      return {
        trouble,
        isFirstStart: isFirstStart(store),
        day: dayRows(store, now),
        restored: waitingPageValues(store),
      }
  } catch (error) {
    console.error('The page starts without the rows of the day:', error)
  }
  return { trouble, isFirstStart: false, day: null, restored: null }
}
