import type { Row } from '@bridge/appBridge.ts'

export type SyncTable = {
  readonly name: string
  readonly key: readonly string[]
  /** The file of `cloud/migrations` that brings it, unless that is the first. */
  readonly migration?: string
}
export const FIRST_MIGRATION = '0001_sync.sql'

const byId = (name: string): SyncTable => ({ name, key: ['id'] })

/**
 * The synced tables with their natural keys, in the order in which sync handles them. `diary_vault` stands before
 * `diary_entries`: a pull judges the vault before it takes the entries.
 */
export const SYNC_TABLES: readonly SyncTable[] = [
  byId('tasks'),
  byId('task_completions'),
  byId('pomodoro_sessions'),
  byId('goals'),
  byId('goal_phases'),
  byId('goal_steps'),
  byId('goal_activity'),
  byId('events'),
  byId('rest_blocks'),
  byId('habits'),
  byId('habit_logs'),
  byId('notes'),
  byId('labels'),
  { name: 'note_labels', key: ['note_id', 'label_id'] },
  byId('note_links'),
  byId('stickers'),
  byId('diary_vault'),
  byId('diary_entries'),
  byId('wellness_log'),
  { name: 'article_state', key: ['article_id'] },
  byId('reward_ledger'),
  { name: 'reward_badges', key: ['badge_id'] },
  { name: 'reward_meta', key: ['key'] },
  { name: 'app_meta', key: ['key'] },
  byId('room_items'),
  byId('garden_plants'),
  byId('garden_items'),
  { name: 'garden_seeds', key: ['species'] },
  { name: 'garden_land', key: ['patch_id'] },
  { name: 'garden_gifts', key: ['key'] },
]

/** The tables of a backup file, in the file's order. */
export const BACKUP_TABLES: readonly string[] = [
  'tasks',
  'task_completions',
  'pomodoro_sessions',
  'goals',
  'goal_phases',
  'goal_steps',
  'goal_activity',
  'events',
  'rest_blocks',
  'labels',
  'note_labels',
  'note_links',
  'stickers',
  'diary_vault',
  'wellness_log',
  'article_state',
  'habits',
  'habit_logs',
  'notes',
  'diary_entries',
  'reward_ledger',
  'reward_badges',
  'reward_meta',
  'room_items',
  'app_meta',
  'garden_plants',
  'garden_items',
  'garden_seeds',
  'garden_land',
  'garden_gifts',
]

/** The tables whose rows may be part of a shared goal (`shared_id` set). */
export const SHARED_TABLES = ['goals', 'goal_phases', 'goal_steps', 'goal_activity'] as const
export type SharedTable = (typeof SHARED_TABLES)[number]

/** Columns that exist only on this PC and never reach the personal cloud. */
export const SHARED_LOCAL_COLUMNS: Readonly<Record<SharedTable, readonly string[]>> = {
  goals: ['shared_id'],
  goal_phases: ['shared_id'],
  goal_steps: ['shared_id', 'done_by'],
  goal_activity: ['shared_id'],
}

/** The bookkeeping tables that pages may never name. */
export const PRIVATE_TABLE_RE = /\b(sync_outbox|sync_state|shared_outbox|social_cache|social_queue)\b/i

export const LOCAL_APP_META_KEYS: readonly string[] = ['onboarding']
export const LOCAL_APP_META_PREFIX = 'local_'
export const LOCAL_REWARD_META_KEYS: readonly string[] = ['garden_last_visit']

export const isSharedTable = (table: string): table is SharedTable =>
  (SHARED_TABLES as readonly string[]).includes(table)

export const isLocalAppMetaKey = (key: unknown): boolean =>
  LOCAL_APP_META_KEYS.includes(String(key)) || String(key).startsWith(LOCAL_APP_META_PREFIX)

/** A row of a synced table that belongs to this PC alone. */
export function isLocalRow(table: string, row: Readonly<Partial<Row>>): boolean {
  if (table === 'app_meta') return isLocalAppMetaKey(row['key'])
  if (table === 'reward_meta') return LOCAL_REWARD_META_KEYS.includes(String(row['key']))
  return false
}
