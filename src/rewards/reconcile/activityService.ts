import type { Row } from '@bridge/appBridge.ts'
import { addDays, startOfDay } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import { selectHabits } from '@/habits/habitService.ts'
import { runQuery } from '@/platform/index.ts'
import { keepSame } from '@/store/keepSame.ts'
import { toLocalTime } from '@/store/localTime.ts'
import { onceForEach } from '@/store/onceForEach.ts'
import { createTableMirror } from '@/store/tableMirror.ts'
import { unlessChanged } from '@/store/unlessChanged.ts'
import { readLedgerRows } from '../ledger/ledgerService.ts'
import type { StreakFreezes } from '../ledger/streakFreezes.ts'
import { dayOfTime } from '../stats/activeDays.ts'
import { showUpMinutes } from '../stats/dayCounters.ts'
import type { MomentumHabit } from '../stats/habitHistory.ts'
import { momentumStats, streaksOf, type MomentumRows, type MomentumStats } from '../stats/momentumStats.ts'
import type { Activity, ActivityTask, Completion, HabitCheckIn, Session } from './activity.ts'

type StoredLog = Omit<HabitCheckIn, 'day' | 'kind'> & {
  readonly day: string | null
  readonly kind: HabitCheckIn['kind'] | null
}

const completions = createTableMirror<Completion>('task_completions', [
  'id',
  'task_id',
  'title',
  'priority',
  'was_focus',
  'completed_at',
])
const tasks = createTableMirror<ActivityTask>('tasks', [
  'id',
  'title',
  'priority',
  'status',
  'created_at',
  'planned_start',
  'focus_date',
])
const sessions = createTableMirror<Session>(
  'pomodoro_sessions',
  ['id', 'start_at', 'end_at', 'duration_minutes', 'interrupted'],
  { where: "(type = 'focus' OR type IS NULL)" },
)
const habitLogs = createTableMirror<StoredLog>('habit_logs', ['habit_id', 'completed_at', 'kind', 'day'])
const practices = createTableMirror<MomentumRows['wellness'][number]>('wellness_log', [
  'kind',
  'seconds',
  'created_at',
])
const notes = createTableMirror<MomentumRows['notes'][number]>('notes', ['created_at'], {
  // The length stands in the row's head, so no drawing is read.
  computed: { has_sketch: 'coalesce(octet_length(sketch), 0) > 0' },
  where: 'trashed_at IS NULL',
})
const events = createTableMirror<MomentumRows['events'][number]>('events', ['created_at'])

function oldestFirst<Column extends string>(column: Column) {
  type Row = Readonly<Record<Column, string | null>>
  return onceForEach(<T extends Row>(rows: readonly T[]): readonly T[] =>
    rows.toSorted((a, b) => {
      const [first, second] = [a[column] ?? '', b[column] ?? '']
      return first < second ? -1 : first > second ? 1 : 0
    }),
  ) as <T extends Row>(rows: readonly T[]) => readonly T[]
}
const byCompletion = oldestFirst('completed_at')
const byStart = oldestFirst('start_at')

/** Older check-ins have no day or kind of their own. */
const datedLogs = onceForEach((logs: readonly StoredLog[]) =>
  byCompletion(
    logs.flatMap((log): HabitCheckIn[] => {
      const day = log.day || dayOfTime(log.completed_at)
      return day ? [{ ...log, day, kind: log.kind || 'done' }] : []
    }),
  ),
)

export async function gatherActivity(): Promise<Activity> {
  const [finished, allTasks, focus, logs] = await Promise.all([
    completions.read(),
    tasks.read(),
    sessions.read(),
    habitLogs.read(),
  ])
  return {
    completions: byCompletion(finished),
    tasks: allTasks,
    sessions: byStart(focus),
    habitLogs: datedLogs(logs),
  }
}

/** The days on which the user showed up, as `activeDays` finds them, before any history has been read. */
export async function readActiveDays(): Promise<readonly string[]> {
  const rows = await runQuery<{ day: string }>(
    `SELECT DISTINCT day FROM (
       SELECT date(completed_at, ${toLocalTime('completed_at')}) AS day FROM task_completions
       UNION ALL SELECT date(start_at, ${toLocalTime('start_at')}) FROM pomodoro_sessions
         WHERE (type = 'focus' OR type IS NULL) AND duration_minutes >= ${showUpMinutes}
       UNION ALL SELECT coalesce(nullif(day, ''), date(completed_at, ${toLocalTime('completed_at')})) FROM habit_logs
         WHERE coalesce(kind, 'done') <> 'skip'
     ) WHERE day IS NOT NULL ORDER BY day`,
  )
  return rows.map(({ day }) => day)
}

/** Whether a day is an active one, without looking at any other. */
export async function hasShownUpOn(date: Date): Promise<boolean> {
  const day = startOfDay(date)
  const [from, to] = [day, addDays(day, 1)].map((time) => time.toISOString())
  const rows = await runQuery<{ found: number }>(
    `SELECT EXISTS (SELECT 1 FROM task_completions WHERE completed_at >= today.start AND completed_at < today.finish)
       OR EXISTS (SELECT 1 FROM pomodoro_sessions WHERE (type = 'focus' OR type IS NULL)
         AND duration_minutes >= ${showUpMinutes} AND start_at >= today.start AND start_at < today.finish)
       OR EXISTS (SELECT 1 FROM habit_logs WHERE coalesce(kind, 'done') <> 'skip'
         AND (day = today.key OR coalesce(day, '') = '' AND completed_at >= today.start AND completed_at < today.finish)) AS found
     FROM (SELECT ? AS start, ? AS finish, ? AS key) AS today`,
    [from!, to!, dayKey(date)],
  )
  return rows[0]?.found === 1
}

type HistoryRows = Omit<MomentumRows, 'completions' | 'tasks' | 'sessions' | 'habitLogs'>

/** The answer of a query, read again only after a change of its tables. */
const kept = <T>(tables: readonly string[], sql: string) => unlessChanged(tables, () => runQuery<T>(sql))
let habitRows: readonly Row[] = []
/** Many small values share a table with the past schedules. Habits that stay the same then stay the same list. */
const habits = unlessChanged(['habits', 'app_meta'], async () => {
  habitRows = keepSame(habitRows, await runQuery<Row>(selectHabits))
  return habitRows as readonly object[] as readonly MomentumHabit[]
})
const goals = kept<{ status: string | null }>(['goals'], 'SELECT status FROM goals WHERE shared_id IS NULL')
const steps = kept<{ done_at: string | null }>(
  ['goal_steps'],
  'SELECT done_at FROM goal_steps WHERE done = 1 AND done_by IS NULL',
)
const diary = unlessChanged(['diary_entries'], async () =>
  (
    await runQuery<{ entry_date: string }>(
      'SELECT DISTINCT entry_date FROM diary_entries WHERE entry_date IS NOT NULL',
    )
  ).map(({ entry_date }) => entry_date),
)
const counts = kept<Pick<MomentumRows, 'plants' | 'roomPlaced' | 'openSteps'>>(
  ['garden_plants', 'room_items', 'goal_steps'],
  `SELECT (SELECT count(*) FROM garden_plants) AS plants,
    (SELECT count(*) FROM room_items WHERE placed = 1) AS roomPlaced,
    (SELECT count(*) FROM goal_steps WHERE done = 0) AS openSteps`,
)

/** Everything beside the activity itself that badges and quests look at. */
async function readHistory(): Promise<HistoryRows> {
  const [allHabits, ownGoals, doneSteps, diaryDays, wellness, allNotes, planned, [things], ledger] =
    await Promise.all([
      habits(),
      goals(),
      steps(),
      diary(),
      practices.read(),
      notes.read(),
      events.read(),
      counts(),
      readLedgerRows(),
    ])
  return {
    habits: allHabits,
    goals: ownGoals,
    steps: doneSteps,
    diaryDays,
    wellness,
    notes: allNotes,
    events: planned,
    restarts: ledger.filter(({ source }) => source === 'restart').length,
    ...(things ?? { plants: 0, roomPlaced: 0, openSteps: 0 }),
  }
}

/** The last numbers with what they were made of: nothing is counted twice for the same rows on the same day. */
let counted: { readonly from: readonly unknown[]; readonly stats: MomentumStats } | undefined

/** The numbers that badges and quests are judged by. */
export async function computeMomentumStats(
  given: Activity | null | undefined,
  { frozenDays }: StreakFreezes,
  closedDays: readonly string[],
  now: Date = new Date(),
): Promise<MomentumStats> {
  const activity = given ?? (await gatherActivity())
  const rows = { ...activity, ...(await readHistory()) }
  const today = dayKey(now)
  const from = [...Object.values(rows), ...closedDays, today]
  if (counted?.from.length !== from.length || from.some((part, index) => part !== counted?.from[index])) {
    counted = { from, stats: momentumStats(rows, { now, closedDays }) }
  }
  const { stats, ...others } = counted.stats
  return {
    ...others,
    stats: { ...stats, ...streaksOf(stats.activeDays, frozenDays, now) },
    today: {
      ...others.today,
      planned: activity.tasks.filter(({ focus_date }) => focus_date === today).length,
    },
  }
}
