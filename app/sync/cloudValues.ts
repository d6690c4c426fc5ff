import type { Row, SqlValue } from '@bridge/appBridge.ts'
import { soundText } from '@bridge/soundText.ts'
import { isSharedTable, SHARED_LOCAL_COLUMNS } from '../database/tables.ts'
import type { CloudRow } from './syncedTables.ts'

type Columns = Readonly<Record<string, readonly string[]>>

/** Columns that the cloud keeps as whole numbers. SQLite takes any value in any column; the cloud does not. */
export const BIGINT: Columns = {
  tasks: ['priority', 'is_today_focus', 'estimated_minutes', 'is_recurring', 'planned_minutes'],
  task_completions: ['priority', 'estimated_minutes', 'was_focus'],
  pomodoro_sessions: ['duration_minutes', 'interrupted'],
  goals: ['priority', 'cover_pos'],
  goal_phases: ['order_index', 'is_completed'],
  goal_steps: ['done', 'estimate_minutes', 'order_index'],
  events: ['all_day'],
  rest_blocks: ['all_day'],
  habits: ['max_streak', 'weekly_target', 'is_replacement'],
  notes: ['pinned', 'archived', 'inbox'],
  diary_vault: ['auto_lock_min'],
  diary_entries: ['mood_score', 'word_count', 'encrypted'],
  wellness_log: ['seconds'],
  article_state: ['article_id', 'bookmarked'],
  reward_ledger: ['seq', 'coins', 'xp'],
  reward_badges: ['seen'],
  room_items: ['placed', 'x', 'z', 'rot'],
  garden_plants: ['x', 'z', 'growth_ms', 'gathered'],
  garden_items: ['placed', 'x', 'z', 'rot'],
  garden_seeds: ['count'],
}
export const DOUBLE: Columns = { article_state: ['progress'] }

const has = (columns: Columns, table: string, column: string): boolean =>
  columns[table]?.includes(column) ?? false

const finite = (value: number): number | null => (Number.isFinite(value) ? value : null)

function wholeNumber(value: unknown): number | null {
  const isNumber = typeof value === 'number' || typeof value === 'boolean'
  const isText = typeof value === 'string' && value.trim() !== ''
  return isNumber || isText ? finite(Math.round(Number(value))) : null
}

export function valueToCloud(table: string, column: string, value: unknown): unknown {
  if (value === undefined || value === null || value instanceof Uint8Array) return null
  if (has(BIGINT, table, column)) return wholeNumber(value)
  if (has(DOUBLE, table, column)) return finite(Number(value))
  if (typeof value === 'number') return finite(value)
  return typeof value === 'string' ? soundText(value) : value
}

/** Also turns a natural key alone. */
export function rowToCloud(table: string, row: CloudRow): CloudRow {
  const staysHere = isSharedTable(table) ? SHARED_LOCAL_COLUMNS[table] : []
  return Object.fromEntries(
    Object.entries(row)
      .filter(([column]) => !staysHere.includes(column))
      .map(([column, value]) => [column, valueToCloud(table, column, value)]),
  )
}

function storable(value: unknown): SqlValue {
  if (value === undefined || value === null) return null
  if (typeof value === 'boolean') return Number(value)
  return typeof value === 'number' || typeof value === 'string' ? value : JSON.stringify(value)
}

/** The cloud's own columns may stay in the row: the store writes only those that its table has. */
export const rowFromCloud = (row: CloudRow): Row =>
  Object.fromEntries(Object.entries(row).map(([column, value]) => [column, storable(value)]))

/** For data whose texts may stand anywhere in it. */
export const soundJson = <T>(data: T): T =>
  JSON.parse(
    JSON.stringify(data, (_key, value: unknown) => (typeof value === 'string' ? soundText(value) : value)),
  ) as T
