/*
 * Reads what a person did from the database and merges it into one history. The counting happens
 * in SQL: one query per kind gives an amount for each day, and others give the hours of focus, the
 * earliest record and the goals achieved. Each reader is wrapped in unlessChanged with the tables
 * it reads, so that list must name every table in its query or old counts would stay. load starts
 * them all together, then folds the day rows into a map and the totals.
 */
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
/**
 * Hours without a focus session have no row, so readers must take a missing hour as zero.
 */
export type HourOfFocus = { readonly hour: number; readonly sessions: number; readonly minutes: number }

export type Totals = {
  readonly daysActive: number
  /**
   * Includes sessions whose start cannot be read, so it can be more than the days in byDay add up
   * to.
   */
  readonly focusMinutes: number
  readonly tasksDone: number
  readonly habitCheckins: number
  readonly goalsAchieved: number
  readonly stepsDone: number
  /**
   * Days with at least one entry, not the number of entries.
   */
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

/**
 * Without the 0, a day whose sessions all lack a duration would sum to null.
 */
const MINUTES = 'COALESCE(CAST(duration_minutes AS REAL), 0)'
/**
 * The column goes into the SQL as it stands, so pass only names written in this code. A time that
 * SQLite cannot read gives null.
 */
const localDay = (column: string): string => `date(${column}, ${toLocalTime(column)})`

/**
 * Undated rows of a kind come together under one null day.
 */
type DayAmount = { readonly day: string | null; readonly amount: number }

/** Years come down to a row a day before they leave the database, and only what has changed is counted again. */
const counted = (table: string, sql: () => string) => unlessChanged([table], () => runQuery<DayAmount>(sql()))

/**
 * Keyed by DayCounts, so a new kind does not compile until it has a query here. For habits, IS NOT
 * keeps logs whose kind is null, which <> would drop, and GROUP BY 1 means the computed day, where
 * the name day would mean the table's own column.
 */
const byKind: Readonly<Record<keyof DayCounts, () => Promise<readonly DayAmount[]>>> = {
  focus: counted(
    'pomodoro_sessions',
    () => `SELECT ${localDay('start_at')} AS day, sum(${MINUTES}) AS amount
      FROM pomodoro_sessions WHERE type = 'focus' GROUP BY day`,
  ),
  tasks: counted(
    'task_completions',
    () => `SELECT ${localDay('completed_at')} AS day, count(*) AS amount FROM task_completions GROUP BY day`,
  ),
  habits: counted(
    'habit_logs',
    () => `SELECT COALESCE(NULLIF(day, ''), ${localDay('completed_at')}) AS day, count(*) AS amount
      FROM habit_logs WHERE kind IS NOT 'skip' GROUP BY 1`,
  ),
  diary: counted(
    'diary_entries',
    () =>
      'SELECT entry_date AS day, count(*) AS amount FROM diary_entries WHERE entry_date IS NOT NULL GROUP BY day',
  ),
  steps: counted(
    'goal_steps',
    () => `SELECT ${localDay('done_at')} AS day, count(*) AS amount
      FROM goal_steps WHERE done = 1 AND done_by IS NULL AND done_at IS NOT NULL GROUP BY day`,
  ),
}

const kinds = Object.keys(byKind) as readonly (keyof DayCounts)[]

const readHours = unlessChanged(['pomodoro_sessions'], () =>
  runQuery<HourOfFocus>(
    `SELECT CAST(strftime('%H', start_at, ${toLocalTime('start_at')}) AS INTEGER) AS hour, count(*) AS sessions,
       sum(${MINUTES}) AS minutes
     FROM pomodoro_sessions WHERE type = 'focus' GROUP BY hour HAVING hour IS NOT NULL`,
  ),
)

/** The earliest time at which anything was written down. */
const readBeginning = unlessChanged(['tasks', 'goals', 'habits', 'notes'], async () => {
  // An empty table gives null, which the outer min passes over.
  const first = ['tasks', 'goals', 'habits', 'notes'].map(
    (table) => `SELECT min(created_at) AS time FROM ${table}`,
  )
  const [row] = await runQuery<{ day: string | null }>(
    `SELECT ${localDay('time')} AS day FROM (SELECT min(time) AS time FROM (${first.join(' UNION ALL ')}))`,
  )
  return row?.day ?? null
})

const countAchieved = unlessChanged(['goals'], async () => {
  const [row] = await runQuery<{ count: number }>(
    `SELECT count(*) AS count FROM goals WHERE shared_id IS NULL AND status IN ('achieved', 'completed')`,
  )
  return row?.count ?? 0
})

export const noCounts: DayCounts = { focus: 0, tasks: 0, habits: 0, diary: 0, steps: 0 }

async function load(): Promise<History> {
  const [days, hours, begun, goalsAchieved] = await Promise.all([
    Promise.all(kinds.map(async (kind) => [kind, await byKind[kind]()] as const)),
    readHours(),
    readBeginning(),
    countAchieved(),
  ])
  const byDay = new Map<string, DayCounts>()
  // A copy, because the loop adds to it and noCounts is shared.
  const totals = { ...noCounts }
  for (const [kind, rows] of days)
    for (const { day, amount } of rows) {
      // Added before the day is checked, so undated work still counts: 50 minutes on a day and 25
      // without one make 75.
      totals[kind] += amount
      // Keeps the kinds already set for that day. Assigning is enough, as GROUP BY leaves one row
      // per day and kind.
      if (day) byDay.set(day, { ...noCounts, ...byDay.get(day), [kind]: amount })
    }
  // Day keys run from year to day, so sorting them as text puts the earliest first.
  return {
    byDay,
    hours,
    firstDay: [...byDay.keys(), begun].filter((day) => day !== null).toSorted()[0] ?? null,
    totals: {
      daysActive: byDay.size,
      focusMinutes: totals.focus,
      tasksDone: totals.tasks,
      habitCheckins: totals.habits,
      goalsAchieved,
      stepsDone: totals.steps,
      diaryDays: [...byDay.values()].filter(({ diary }) => diary > 0).length,
    },
  }
}

/** What the person has done, day by day, for their profile and for the little that friends may see. */
export const activityHistory = { load }
