import type { SqlValue, Statement } from '@bridge/appBridge.ts'
import { atMinutes, dayKey, parseDateValue } from '@/dates/dates.ts'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { createTurns } from '@/store/turns.ts'
import { unlessChanged } from '@/store/unlessChanged.ts'
import {
  deleteStatement,
  insertRow,
  putStatement,
  refuseGone,
  updateStatement,
} from '@/platform/writeRows.ts'
import {
  type Habit,
  type HabitDayLog,
  habitColumns,
  type HabitLog,
  type HabitLogKind,
  type HabitPatch,
  type NewHabit,
} from './habit.ts'
import { daysToRest, withLogDay } from './habitDays.ts'
import { scheduleColumns } from './habitSchedule.ts'

const noon = 12 * 60
const patchColumns = [...habitColumns, 'max_streak'] as const

/** Setting a day's log reads before it writes, so two quick clicks have to take turns. */
const inTurn = createTurns()

async function logsOfDay(habitId: string, day: string): Promise<readonly HabitLog[]> {
  const logs = await runQuery<HabitLog>(
    "SELECT * FROM habit_logs WHERE habit_id = ? AND (day = ? OR COALESCE(day, '') = '')",
    [habitId, day],
  )
  return logs.map(withLogDay).filter((log) => log.day === day)
}

/** What two PCs note of one day is one log. */
const logId = (habitId: string, day: string): string => `${habitId}:${day}`

async function replaceLogs(
  habitId: string,
  date: Date,
  old: readonly HabitLog[],
  kind: HabitLogKind | null | undefined,
): Promise<void> {
  const now = new Date()
  const day = dayKey(date)
  const id = logId(habitId, day)
  const time = (day === dayKey(now) ? now : atMinutes(date, noon)).toISOString()
  await runTogether([
    ...old.filter((log) => !kind || log.id !== id).map((log) => deleteStatement('habit_logs', 'id', log.id)),
    ...(kind ? [putStatement('habit_logs', { id, habit_id: habitId, completed_at: time, kind, day })] : []),
  ])
}

/** Days of rest for the unlogged days since the habit has stopped. */
async function restSince(habitId: string, since: Date | null): Promise<Statement[]> {
  if (!since) return []
  const logs = await runQuery<HabitLog>('SELECT * FROM habit_logs WHERE habit_id = ?', [habitId])
  const logged = new Set(logs.map((log) => withLogDay(log).day))
  return daysToRest(since, (day) => logged.has(day)).map((date) =>
    putStatement('habit_logs', {
      // Not the day's own log: a check-in that another PC has made there stays.
      id: `${logId(habitId, dayKey(date))}:rest`,
      habit_id: habitId,
      completed_at: atMinutes(date, noon).toISOString(),
      kind: 'skip',
      day: dayKey(date),
    }),
  )
}

const pastPrefix = 'habit_past:'

/** Every column of the habits, with the schedules that they had before. */
export const selectHabits = `SELECT *,
  (SELECT value FROM app_meta WHERE key = '${pastPrefix}' || habits.id) AS past_schedules FROM habits`

/**
 * Notes the schedule that a change is about to replace, as `pastAfter` does. It stands in a row of `app_meta`, which the
 * cloud carries and joins entry by entry, and is made of the rows as they are when it is written.
 */
function notePast(id: string, patch: HabitPatch): Statement[] {
  const given = scheduleColumns.filter((column) => patch[column] !== undefined)
  if (given.length === 0) return []
  const today = dayKey()
  const entry = `json_object('date', ?, ${scheduleColumns.map((column) => `'${column}', ${column}`).join(', ')})`
  return [
    {
      sql: `INSERT INTO app_meta (key, value)
        SELECT ?, json_array(${entry}) FROM habits
        WHERE id = ? AND (${given.map((column) => `${column} IS NOT ?`).join(' OR ')})
        ON CONFLICT (key) DO UPDATE SET value = json_insert(value, '$[#]', excluded.value -> 0)
        WHERE NOT EXISTS (SELECT 1 FROM json_each(app_meta.value) AS past WHERE past.value ->> 'date' = ?)`,
      params: [pastPrefix + id, today, id, ...given.map((column) => patch[column]!), today],
    },
  ]
}

/**
 * As rows, the logs of some years would be ten megabytes. One text for each habit, with the first letter of each kind
 * and its day, is read in a moment. Old logs tell their day only by their time.
 */
const logTexts = `SELECT habit_id,
    group_concat(substr(COALESCE(NULLIF(kind, ''), 'done'), 1, 1) || COALESCE(NULLIF(day, ''), completed_at, '')) AS logs
  FROM habit_logs GROUP BY habit_id`

const kindOfLetter: Readonly<Record<string, HabitLogKind>> = { d: 'done', m: 'more', s: 'skip' }

function parseLogs(text: string): HabitDayLog[] {
  return text.split(',').map((entry) => {
    const kind = kindOfLetter[entry.charAt(0)] ?? 'done'
    const time = entry.slice(1)
    return time.length === 10 ? { day: time, kind } : withLogDay({ day: null, kind, completed_at: time })
  })
}

/** Reads all habits again and again, and answers those that are as they were as the same objects. */
export function createHabitReader(): () => Promise<Habit[]> {
  let known = new Map<string, { readonly text: string; readonly habit: Habit }>()
  const readLogs = unlessChanged(['habit_logs'], () => runQuery<{ habit_id: string; logs: string }>(logTexts))
  return async () => {
    const rows = await runQuery<Omit<Habit, 'logs'>>(`${selectHabits} ORDER BY created_at ASC`)
    // One after the other: years of logs take a moment, and the first screen's other rows should not wait for them.
    const texts = await readLogs()
    const logsOf = new Map(texts.map(({ habit_id, logs }) => [habit_id, logs]))
    known = new Map(
      rows.map((row) => {
        const logs = logsOf.get(row.id) ?? ''
        const text = JSON.stringify(row) + logs
        const before = known.get(row.id)
        if (before?.text === text) return [row.id, before]
        const habit = { ...row, status: row.status || 'active', logs: logs === '' ? [] : parseLogs(logs) }
        return [row.id, { text, habit }]
      }),
    )
    return [...known.values()].map(({ habit }) => habit)
  }
}

/** The data of habits. A database error rejects unchanged. */
export const habitService = {
  /** Oldest first, each with its logs. */
  getAll: (): Promise<Habit[]> => createHabitReader()(),

  /** When a habit was checked in; days of rest are left out. */
  getCheckIns: (id: string): Promise<Pick<HabitLog, 'id' | 'completed_at'>[]> =>
    runQuery("SELECT id, completed_at FROM habit_logs WHERE habit_id = ? AND COALESCE(kind, '') <> 'skip'", [
      id,
    ]),

  async create(fields: NewHabit): Promise<string> {
    const now = new Date().toISOString()
    const row: Record<string, SqlValue> = { id: newId() }
    for (const column of habitColumns) {
      const value = fields[column]
      if (value !== undefined) row[column] = value
    }
    row.status = fields.status || 'active'
    await insertRow('habits', { ...row, created_at: now, updated_at: now })
    return String(row.id)
  },

  async update(id: string, patch: HabitPatch): Promise<void> {
    if (!patchColumns.some((column) => patch[column] !== undefined)) return
    await runTogether([
      refuseGone('habits', id),
      ...notePast(id, patch),
      updateStatement('habits', patchColumns, id, patch),
    ])
  },

  /** Its logs and past schedules go with the habit. */
  delete: (id: string): Promise<void> =>
    // In turn, so that a check-in that is on its way does not stay without its habit.
    inTurn(() =>
      runTogether([
        deleteStatement('habit_logs', 'habit_id', id),
        deleteStatement('app_meta', 'key', pastPrefix + id),
        deleteStatement('habits', 'id', id),
      ]),
    ),

  /** Makes `kind` the only log of that day, or clears the day. */
  setLog: (habitId: string, date: Date, kind?: HabitLogKind | null): Promise<void> =>
    inTurn(async () => replaceLogs(habitId, date, await logsOfDay(habitId, dayKey(date)), kind)),

  /** Takes a check-in back; an empty day and a day of rest become a check-in. */
  toggleLog: (habitId: string, date: Date): Promise<void> =>
    inTurn(async () => {
      const logs = await logsOfDay(habitId, dayKey(date))
      const checkedIn = logs.some((log) => log.kind !== 'skip')
      await replaceLogs(habitId, date, logs, checkedIn ? null : 'done')
    }),

  pause: (id: string): Promise<void> =>
    habitService.update(id, { status: 'paused', paused_at: new Date().toISOString() }),

  /** The unlogged days since `paused_at` become days of rest. */
  resume: ({ id, paused_at }: Pick<Habit, 'id' | 'paused_at'>): Promise<void> =>
    inTurn(async () =>
      runTogether([
        ...(await restSince(id, parseDateValue(paused_at))),
        updateStatement('habits', patchColumns, id, { status: 'active', paused_at: null }),
      ]),
    ),
}
