import { runQuery } from '@/platform/index.ts'
import { toLocalTime } from '@/store/localTime.ts'
import { unlessChanged } from '@/store/unlessChanged.ts'

export type DayCounts = {
  /** Minutes. */
  readonly focus: number
  readonly tasks: number
  /** Check-ins. */
  readonly habits: number
  /** Entries. */
  readonly diary: number
  /** Of goals, ticked by the person themselves. */
  readonly steps: number
}
export type HourOfFocus = { readonly hour: number; readonly sessions: number; readonly minutes: number }

export type Totals = {
  readonly daysActive: number
  readonly focusMinutes: number
  readonly tasksDone: number
  readonly habitCheckins: number
  readonly goalsAchieved: number
  readonly stepsDone: number
  readonly diaryDays: number
}

export type History = {
  /** By day key; only days on which something was done. */
  readonly byDay: ReadonlyMap<string, DayCounts>
  /** When focus sessions begin, by the hour of the day. */
  readonly hours: readonly HourOfFocus[]
  /** The first day with anything done or begun. */
  readonly firstDay: string | null
  readonly totals: Totals
}

const tables = [
  'pomodoro_sessions',
  'task_completions',
  'habit_logs',
  'diary_entries',
  'goal_steps',
  'goals',
  'tasks',
  'habits',
  'notes',
]

const MINUTES = 'COALESCE(CAST(duration_minutes AS REAL), 0)'
const localDay = (column: string): string => `date(${column}, ${toLocalTime(column)})`

/** What was done on each day; null where a time cannot be read. Each source is summed by itself, which leaves little to merge. */
const sources = (): Readonly<Record<keyof DayCounts, string>> => ({
  focus: `SELECT ${localDay('start_at')} AS day, sum(${MINUTES}) AS amount
    FROM pomodoro_sessions WHERE type = 'focus' GROUP BY day`,
  tasks: `SELECT ${localDay('completed_at')} AS day, count(*) AS amount FROM task_completions GROUP BY day`,
  habits: `SELECT COALESCE(NULLIF(day, ''), ${localDay('completed_at')}) AS on_day, count(*) AS amount
    FROM habit_logs WHERE kind IS NOT 'skip' GROUP BY on_day`,
  diary: `SELECT entry_date AS day, count(*) AS amount
    FROM diary_entries WHERE entry_date IS NOT NULL GROUP BY day`,
  steps: `SELECT ${localDay('done_at')} AS day, count(*) AS amount
    FROM goal_steps WHERE done = 1 AND done_by IS NULL AND done_at IS NOT NULL GROUP BY day`,
})

const begun = ['tasks', 'goals', 'habits', 'notes']
  .map((table) => `SELECT min(created_at) AS created_at FROM ${table}`)
  .join(' UNION ALL ')

type DayRow = { readonly [Kind in keyof DayCounts]: number } & { readonly day: string | null }

const kinds = ['focus', 'tasks', 'habits', 'diary', 'steps'] as const satisfies readonly (keyof DayCounts)[]
const sumOf = (kind: keyof DayCounts) => `sum(CASE kind WHEN '${kind}' THEN amount ELSE 0 END) AS ${kind}`

/** Years come down to one row a day before they leave the database. */
async function readHistory(): Promise<History> {
  const done = Object.entries(sources()).map(([kind, query]) => `SELECT '${kind}' AS kind, * FROM (${query})`)
  const [days, hours, [rest]] = await Promise.all([
    runQuery<DayRow>(
      `SELECT day, ${kinds.map(sumOf).join(', ')}
       FROM (${done.join(' UNION ALL ')}) GROUP BY day ORDER BY day`,
    ),
    runQuery<HourOfFocus>(
      `SELECT CAST(strftime('%H', start_at, ${toLocalTime('start_at')}) AS INTEGER) AS hour, count(*) AS sessions,
         sum(${MINUTES}) AS minutes
       FROM pomodoro_sessions WHERE type = 'focus' GROUP BY hour HAVING hour IS NOT NULL`,
    ),
    runQuery<{ achieved: number; begun: string | null }>(
      `SELECT (SELECT count(*) FROM goals WHERE shared_id IS NULL AND status IN ('achieved', 'completed')) AS achieved,
         (SELECT ${localDay('first')} FROM (SELECT min(created_at) AS first FROM (${begun}))) AS begun`,
    ),
  ])
  const total = (kind: keyof DayCounts) => days.reduce((sum, day) => sum + day[kind], 0)
  const byDay = new Map(days.flatMap(({ day, ...counts }) => (day ? [[day, counts] as const] : [])))
  const [firstDone] = byDay.keys()
  return {
    byDay,
    hours,
    firstDay: [firstDone, rest?.begun].filter((day) => typeof day === 'string').toSorted()[0] ?? null,
    totals: {
      daysActive: byDay.size,
      focusMinutes: total('focus'),
      tasksDone: total('tasks'),
      habitCheckins: total('habits'),
      goalsAchieved: rest?.achieved ?? 0,
      stepsDone: total('steps'),
      diaryDays: days.filter(({ diary }) => diary > 0).length,
    },
  }
}

/** What the person has done, day by day, for their profile and for the little that friends may see. */
export const activityHistory = { load: unlessChanged(tables, readHistory) }
