import type { StoreEngine } from './StoreEngine.ts'
import { localDay } from './localDay.ts'
import {
  CALENDAR_TABLES,
  COMPLETION_TABLES,
  DIARY_TABLES,
  GOAL_TABLES,
  NOTE_TABLES,
  REWARD_TABLES,
  SHARED_GOAL_INDEXES,
  WELLNESS_TABLES,
} from './schema.ts'

type Column = readonly [name: string, type: string]

const text = (...names: readonly string[]): Column[] => names.map((name) => [name, 'TEXT'])

/**
 * Brings the schema of any earlier version up to date. The order counts: a column stands where the version that
 * brought it put it, indexes follow their columns, and change tracking comes after every table and column.
 */
export function migrateSchema(store: StoreEngine): void {
  const add = (table: string, columns: readonly Column[], announce = true): void => {
    const present = new Set(store._cols(table))
    for (const [name, type] of columns) {
      if (present.has(name)) continue
      store._run(`ALTER TABLE ${table} ADD COLUMN ${name} ${type}`)
      if (announce) console.log(`Migrated: Added ${name} to ${table}`)
    }
  }

  add('goal_phases', [
    ...text('description', 'start_date'),
    ['status', "TEXT DEFAULT 'pending'"],
    ...text('completion_comment', 'created_at', 'updated_at'),
  ])
  add('tasks', [['is_today_focus', 'INTEGER DEFAULT 0']])
  add('diary_entries', text('attachments'))
  add('tasks', text('focus_date'))
  store._exec(COMPLETION_TABLES)
  add('habits', [['max_streak', 'INTEGER DEFAULT 0']])
  add('goals', [
    ...text('why', 'emoji', 'color', 'start_date', 'achieved_at', 'cover'),
    ['cover_pos', 'INTEGER'],
  ])
  add('habits', [
    ...text('emoji', 'color', 'identity', 'tiny_version', 'full_version', 'cue_type', 'cue', 'place'),
    ...text('schedule_type', 'schedule_days'),
    ['weekly_target', 'INTEGER'],
    ...text('time_of_day', 'goal_id', 'status'),
    ['is_replacement', 'INTEGER DEFAULT 0'],
    ...text('paused_at', 'updated_at', 'shared_habit_id'),
  ])
  add('habit_logs', text('kind', 'day'))
  add('tasks', [
    ['planned_start', 'TEXT'],
    ['planned_minutes', 'INTEGER'],
  ])

  store._exec(CALENDAR_TABLES)
  add('events', text('repeat_until'))
  store.runOnce('calendar-events-from-tasks', () => moveCalendarTasks(store))

  store._exec(WELLNESS_TABLES)
  add('diary_entries', [
    ['entry_date', 'TEXT'],
    ['entry_type', "TEXT DEFAULT 'free'"],
    ['prompt', 'TEXT'],
    ['mood_score', 'INTEGER'],
    ...text('emotions', 'tags', 'stickers'),
    ['word_count', 'INTEGER DEFAULT 0'],
    ['encrypted', 'INTEGER DEFAULT 0'],
    ['cipher', 'TEXT'],
  ])
  store._exec(DIARY_TABLES)
  store.runOnce('diary-mood-scale', () => scoreMoods(store))

  add('notes', [
    ...text('plain_text', 'color'),
    ['pinned', 'INTEGER DEFAULT 0'],
    ['archived', 'INTEGER DEFAULT 0'],
    ['trashed_at', 'TEXT'],
    ['inbox', 'INTEGER DEFAULT 0'],
    ['kind', "TEXT DEFAULT 'note'"],
    ['sketch', 'TEXT'],
    ['edited_at', 'TEXT'],
  ])
  store._exec(NOTE_TABLES)

  store._exec(GOAL_TABLES)
  for (const table of ['goals', 'goal_phases', 'goal_steps', 'goal_activity']) {
    add(table, text('shared_id'), false)
  }
  add('goal_steps', text('done_by'), false)
  store._exec(SHARED_GOAL_INDEXES)

  store._exec(REWARD_TABLES)
}

/** For rows that come from an old backup; its tables tell which of the migrations it was made before. */
export function migrateOldRows(store: StoreEngine, tables: ReadonlySet<string>): void {
  if (tables.has('tasks') && !tables.has('events')) moveCalendarTasks(store)
  if (tables.has('diary_entries') && !tables.has('diary_vault')) scoreMoods(store)
}

const HOUR_MS = 3_600_000

type OldTask = {
  id: string
  title: string
  description: string | null
  category: string
  due_at: string
  created_at: string
}

/** Calendar events used to be tasks in two fixed categories. */
function moveCalendarTasks(store: StoreEngine): void {
  const tasks = store._all<OldTask>(
    `SELECT id, title, description, category, due_at, created_at FROM tasks
     WHERE category IN ('Event', 'Meeting') AND due_at IS NOT NULL`,
  )
  for (const task of tasks) {
    const start = Date.parse(task.due_at)
    if (Number.isNaN(start)) continue
    store._run(
      `INSERT OR IGNORE INTO events (id, title, start_at, end_at, all_day, color, notes, created_at, updated_at)
       VALUES (?, ?, ?, ?, 0, ?, ?, ?, ?)`,
      [
        task.id,
        task.title,
        new Date(start).toISOString(),
        new Date(start + HOUR_MS).toISOString(),
        task.category === 'Meeting' ? 'teal' : 'violet',
        task.description || null,
        task.created_at,
        store._isoNow(),
      ],
    )
    store._run('DELETE FROM tasks WHERE id = ?', [task.id])
  }
  if (tasks.length > 0) console.log(`Migrated: moved ${tasks.length} calendar tasks to events`)
}

const MOODS: Readonly<Record<string, readonly [score: number, emotion?: string]>> = {
  happy: [4, 'content'],
  neutral: [3],
  sad: [2, 'sad'],
  productive: [4, 'proud'],
  stressed: [2, 'stressed'],
}

type OldEntry = { id: string; mood: string | null; created_at: string | null }

/** Diary entries used to carry one of five mood words. */
function scoreMoods(store: StoreEngine): void {
  const entries = store._all<OldEntry>(
    'SELECT id, mood, created_at FROM diary_entries WHERE mood_score IS NULL',
  )
  const today = localDay(store._isoNow())
  for (const { id, mood, created_at } of entries) {
    const [score, emotion] = (mood !== null && Object.hasOwn(MOODS, mood) && MOODS[mood]) || ([3] as const)
    store._run(
      `UPDATE diary_entries SET mood_score = ?, emotions = ?, entry_date = COALESCE(NULLIF(entry_date, ''), ?),
         entry_type = COALESCE(NULLIF(entry_type, ''), 'free') WHERE id = ?`,
      [score, JSON.stringify(emotion ? [emotion] : []), localDay(created_at) ?? today, id],
    )
  }
}
