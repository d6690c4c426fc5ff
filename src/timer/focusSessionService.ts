import { newId, runQuery } from '@/platform/index.ts'
import { toLocalTime } from '@/store/localTime.ts'
import type { LoggedDay } from './focusHistory.ts'

/** A row of `pomodoro_sessions`. */
export type FocusSession = {
  readonly id: string
  readonly task_id: string | null
  readonly start_at: string
  readonly end_at: string | null
  readonly duration_minutes: number
  readonly interrupted: 0 | 1
  readonly type: string
}

export type SessionToRecord = {
  readonly minutes: number
  readonly id?: string | undefined
  readonly taskId?: string | null
  readonly startAt?: string | undefined
  readonly endAt?: string | undefined
  readonly interrupted?: boolean
  readonly type?: string
}

const endTime = 'COALESCE(end_at, start_at)'

export const focusSessionLog = {
  /** Without times the session ended now. One that is there already, known by its id, stays as it is. */
  async record({
    minutes,
    id = newId(),
    taskId = null,
    startAt,
    endAt,
    interrupted = false,
    type = 'focus',
  }: SessionToRecord): Promise<FocusSession> {
    const now = Date.now()
    const session: FocusSession = {
      id,
      task_id: taskId,
      start_at: startAt ?? new Date(now - minutes * 60_000).toISOString(),
      end_at: endAt ?? new Date(now).toISOString(),
      duration_minutes: Math.max(0, Math.round(minutes)),
      interrupted: interrupted ? 1 : 0,
      type,
    }
    await runQuery(
      `INSERT INTO pomodoro_sessions (id, task_id, start_at, end_at, duration_minutes, interrupted, type)
       VALUES (?, ?, ?, ?, ?, ?, ?) ON CONFLICT (id) DO NOTHING`,
      [
        session.id,
        session.task_id,
        session.start_at,
        session.end_at,
        session.duration_minutes,
        session.interrupted,
        session.type,
      ],
    )
    return session
  },

  /** Focused minutes of one task. */
  async minutesForTask(taskId: string | null | undefined): Promise<number> {
    if (!taskId) return 0
    const rows = await runQuery<{ minutes: number | null }>(
      "SELECT SUM(duration_minutes) AS minutes FROM pomodoro_sessions WHERE task_id = ? AND type = 'focus'",
      [taskId],
    )
    return Number(rows[0]?.minutes) || 0
  },

  /** Of the sessions that ran to their end, by the day on which they ended; from all PCs of the user. */
  minutesByDay(): Promise<LoggedDay[]> {
    const local = `${endTime}, ${toLocalTime(endTime)}`
    return runQuery<LoggedDay>(
      `SELECT date(${local}) AS date, SUM(duration_minutes) AS minutes,
         SUM(iif(time(${local}) < '12', duration_minutes, 0)) AS morning
       FROM pomodoro_sessions WHERE type = 'focus' AND interrupted IS NOT 1
       GROUP BY 1 HAVING date IS NOT NULL AND minutes > 0`,
    )
  },

  /** Focus sessions that started at or after a moment, newest first. */
  async since(startIso: string): Promise<FocusSession[]> {
    const rows = await runQuery<FocusSession>(
      "SELECT * FROM pomodoro_sessions WHERE type = 'focus' AND start_at >= ? ORDER BY start_at DESC",
      [startIso],
    )
    return Array.isArray(rows) ? rows : []
  },
}
