import { runQuery } from '@/platform/index.ts'

/** Whether anybody has left something on this PC, beside a diary. The garden and the rewards begin by themselves. */
export async function hasDataHere(): Promise<boolean> {
  const found = await runQuery(`SELECT 1 FROM tasks UNION SELECT 1 FROM task_completions
    UNION SELECT 1 FROM events UNION SELECT 1 FROM rest_blocks UNION SELECT 1 FROM goals
    UNION SELECT 1 FROM habits UNION SELECT 1 FROM notes UNION SELECT 1 FROM pomodoro_sessions
    UNION SELECT 1 FROM wellness_log LIMIT 1`)
  return found.length > 0
}
