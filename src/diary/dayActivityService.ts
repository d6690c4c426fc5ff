import { addMilliseconds } from 'date-fns'
import { dayMs } from '@/dates/milliseconds.ts'
import { dayKey, dayOfKey } from '@/dates/dates.ts'
import { runQuery } from '@/platform/index.ts'

/** What else happened in the application on a day. */
export type DayContext = {
  readonly tasks: readonly string[]
  readonly focusMinutes: number
  readonly sessions: number
  readonly habits: readonly string[]
  readonly steps: readonly string[]
}

export type DaySignal = { readonly focus: number; readonly tasks: number; readonly habits: number }
export type DaySignals = Readonly<Record<string, DaySignal>>

const startOf = (day: string): Date => dayOfKey(day) ?? new Date()
const titles = (rows: readonly { title: string }[]): string[] => rows.map(({ title }) => title)
const noSkip = "(kind IS NULL OR kind <> 'skip')"

export const dayActivityOperations = {
  async getDayContext(day: string): Promise<DayContext> {
    const window = [startOf(day).toISOString(), addMilliseconds(startOf(day), dayMs).toISOString()]
    type Titled = { title: string }
    const [tasks, [focus], habits, steps] = await Promise.all([
      runQuery<Titled>(
        `SELECT title FROM task_completions WHERE completed_at >= ? AND completed_at < ? ORDER BY completed_at`,
        window,
      ),
      runQuery<{ minutes: number; sessions: number }>(
        `SELECT COALESCE(SUM(duration_minutes), 0) AS minutes, COUNT(*) AS sessions FROM pomodoro_sessions
         WHERE type = 'focus' AND start_at >= ? AND start_at < ?`,
        window,
      ),
      runQuery<Titled>(
        `SELECT habits.title FROM habit_logs JOIN habits ON habits.id = habit_logs.habit_id
         WHERE ${noSkip} AND (day = ? OR (day IS NULL AND habit_logs.completed_at >= ? AND habit_logs.completed_at < ?))`,
        [day, ...window],
      ),
      runQuery<Titled>(
        `SELECT title FROM goal_steps WHERE done = 1 AND done_by IS NULL AND done_at >= ? AND done_at < ?`,
        window,
      ),
    ])
    return {
      tasks: titles(tasks),
      focusMinutes: Number(focus?.minutes) || 0,
      sessions: Number(focus?.sessions) || 0,
      habits: titles(habits),
      steps: titles(steps),
    }
  },

  /** Days without activity are absent. */
  async getSignals(fromDay: string): Promise<DaySignals> {
    const start = [startOf(fromDay).toISOString()]
    const [sessions, tasks, habits] = await Promise.all([
      runQuery<{ start_at: string; duration_minutes: number | null }>(
        "SELECT start_at, duration_minutes FROM pomodoro_sessions WHERE type = 'focus' AND start_at >= ?",
        start,
      ),
      runQuery<{ completed_at: string }>(
        'SELECT completed_at FROM task_completions WHERE completed_at >= ?',
        start,
      ),
      runQuery<{ day: string | null; completed_at: string }>(
        `SELECT day, completed_at FROM habit_logs WHERE ${noSkip} AND completed_at >= ?`,
        start,
      ),
    ])
    const signals: Record<string, DaySignal> = {}
    const add = (day: string, kind: keyof DaySignal, amount: number) => {
      const before = signals[day] ?? { focus: 0, tasks: 0, habits: 0 }
      signals[day] = { ...before, [kind]: before[kind] + amount }
    }
    for (const session of sessions)
      add(dayKey(new Date(session.start_at)), 'focus', Number(session.duration_minutes) || 0)
    for (const task of tasks) add(dayKey(new Date(task.completed_at)), 'tasks', 1)
    for (const log of habits) add(log.day ?? dayKey(new Date(log.completed_at)), 'habits', 1)
    return signals
  },
}
