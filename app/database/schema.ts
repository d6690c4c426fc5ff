/**
 * Every table as a new database has it. A column that came later also stands in `migrations.ts`, which adds it to the
 * tables of an older file.
 */
export const FIRST_TABLES = `
CREATE TABLE IF NOT EXISTS tasks (
  id TEXT PRIMARY KEY,
  title TEXT NOT NULL,
  description TEXT,
  category TEXT,
  priority INTEGER DEFAULT 0,
  is_today_focus INTEGER DEFAULT 0,
  status TEXT DEFAULT 'pending',
  due_at TEXT,
  estimated_minutes INTEGER,
  is_recurring INTEGER DEFAULT 0,
  recurrence_rule TEXT,
  created_at TEXT NOT NULL,
  updated_at TEXT,
  focus_date TEXT,
  planned_start TEXT,
  planned_minutes INTEGER
);
CREATE TABLE IF NOT EXISTS subtasks (
  id TEXT PRIMARY KEY,
  task_id TEXT NOT NULL,
  title TEXT NOT NULL,
  is_done INTEGER DEFAULT 0,
  FOREIGN KEY (task_id) REFERENCES tasks(id)
);
CREATE TABLE IF NOT EXISTS pomodoro_sessions (
  id TEXT PRIMARY KEY,
  task_id TEXT,
  start_at TEXT,
  end_at TEXT,
  duration_minutes INTEGER,
  interrupted INTEGER DEFAULT 0,
  type TEXT DEFAULT 'focus'
);
CREATE TABLE IF NOT EXISTS diary_entries (
  id TEXT PRIMARY KEY,
  title TEXT,
  content TEXT,
  mood TEXT,
  attachments TEXT,
  created_at TEXT,
  updated_at TEXT,
  entry_date TEXT,
  entry_type TEXT DEFAULT 'free',
  prompt TEXT,
  mood_score INTEGER,
  emotions TEXT,
  tags TEXT,
  stickers TEXT,
  word_count INTEGER DEFAULT 0,
  encrypted INTEGER DEFAULT 0,
  cipher TEXT
);
CREATE TABLE IF NOT EXISTS goals (
  id TEXT PRIMARY KEY,
  title TEXT NOT NULL,
  description TEXT,
  category TEXT,
  priority INTEGER DEFAULT 0,
  deadline TEXT,
  status TEXT DEFAULT 'active',
  created_at TEXT,
  updated_at TEXT,
  why TEXT,
  emoji TEXT,
  color TEXT,
  start_date TEXT,
  achieved_at TEXT,
  cover TEXT,
  cover_pos INTEGER,
  shared_id TEXT
);
CREATE TABLE IF NOT EXISTS goal_phases (
  id TEXT PRIMARY KEY,
  goal_id TEXT,
  title TEXT NOT NULL,
  description TEXT,
  start_date TEXT,
  deadline TEXT,
  status TEXT DEFAULT 'pending',
  order_index INTEGER,
  is_completed INTEGER DEFAULT 0,
  completion_comment TEXT,
  created_at TEXT,
  updated_at TEXT,
  shared_id TEXT,
  FOREIGN KEY (goal_id) REFERENCES goals(id) ON DELETE CASCADE
);
CREATE TABLE IF NOT EXISTS habits (
  id TEXT PRIMARY KEY,
  title TEXT NOT NULL,
  category TEXT,
  created_at TEXT,
  max_streak INTEGER DEFAULT 0,
  emoji TEXT,
  color TEXT,
  identity TEXT,
  tiny_version TEXT,
  full_version TEXT,
  cue_type TEXT,
  cue TEXT,
  place TEXT,
  schedule_type TEXT,
  schedule_days TEXT,
  weekly_target INTEGER,
  time_of_day TEXT,
  goal_id TEXT,
  status TEXT,
  is_replacement INTEGER DEFAULT 0,
  paused_at TEXT,
  updated_at TEXT,
  shared_habit_id TEXT
);
CREATE TABLE IF NOT EXISTS habit_logs (
  id TEXT PRIMARY KEY,
  habit_id TEXT,
  completed_at TEXT,
  kind TEXT,
  day TEXT,
  FOREIGN KEY (habit_id) REFERENCES habits(id) ON DELETE CASCADE
);
CREATE TABLE IF NOT EXISTS notes (
  id TEXT PRIMARY KEY,
  title TEXT,
  content TEXT,
  created_at TEXT,
  updated_at TEXT,
  plain_text TEXT,
  color TEXT,
  pinned INTEGER DEFAULT 0,
  archived INTEGER DEFAULT 0,
  trashed_at TEXT,
  inbox INTEGER DEFAULT 0,
  kind TEXT DEFAULT 'note',
  sketch TEXT,
  edited_at TEXT
);
`

export const COMPLETION_TABLES = `
CREATE TABLE IF NOT EXISTS task_completions (
  id TEXT PRIMARY KEY,
  task_id TEXT,
  title TEXT,
  category TEXT,
  priority INTEGER DEFAULT 0,
  estimated_minutes INTEGER,
  was_focus INTEGER DEFAULT 0,
  completed_at TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS idx_task_completions_completed_at ON task_completions (completed_at);
`

export const CALENDAR_TABLES = `
CREATE TABLE IF NOT EXISTS events (
  id TEXT PRIMARY KEY,
  title TEXT NOT NULL,
  start_at TEXT NOT NULL,
  end_at TEXT,
  all_day INTEGER DEFAULT 0,
  place TEXT,
  color TEXT,
  repeat TEXT,
  exdates TEXT,
  notes TEXT,
  created_at TEXT,
  updated_at TEXT,
  repeat_until TEXT
);
CREATE INDEX IF NOT EXISTS idx_events_start ON events (start_at);
CREATE TABLE IF NOT EXISTS rest_blocks (
  id TEXT PRIMARY KEY,
  start_at TEXT NOT NULL,
  end_at TEXT NOT NULL,
  all_day INTEGER DEFAULT 0,
  label TEXT,
  created_at TEXT
);
CREATE TABLE IF NOT EXISTS app_migrations (
  id TEXT PRIMARY KEY,
  ran_at TEXT
);
`

export const WELLNESS_TABLES = `
CREATE TABLE IF NOT EXISTS wellness_log (
  id TEXT PRIMARY KEY,
  kind TEXT NOT NULL,
  seconds INTEGER DEFAULT 0,
  created_at TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS idx_wellness_log_created ON wellness_log (created_at);
CREATE TABLE IF NOT EXISTS article_state (
  article_id INTEGER PRIMARY KEY,
  bookmarked INTEGER DEFAULT 0,
  progress REAL DEFAULT 0,
  read_at TEXT,
  updated_at TEXT
);
`

export const DIARY_TABLES = `
CREATE TABLE IF NOT EXISTS stickers (
  id TEXT PRIMARY KEY,
  name TEXT,
  src TEXT NOT NULL,
  kind TEXT DEFAULT 'photo',
  created_at TEXT
);
CREATE TABLE IF NOT EXISTS diary_vault (
  id TEXT PRIMARY KEY,
  salt_pin TEXT NOT NULL,
  wrapped_pin TEXT NOT NULL,
  salt_rec TEXT NOT NULL,
  wrapped_rec TEXT NOT NULL,
  auto_lock_min INTEGER DEFAULT 5,
  created_at TEXT
);
CREATE INDEX IF NOT EXISTS idx_diary_entries_date ON diary_entries (entry_date);
`

export const NOTE_TABLES = `
CREATE TABLE IF NOT EXISTS labels (
  id TEXT PRIMARY KEY,
  name TEXT NOT NULL,
  color TEXT,
  created_at TEXT
);
CREATE TABLE IF NOT EXISTS note_labels (
  note_id TEXT NOT NULL,
  label_id TEXT NOT NULL,
  PRIMARY KEY (note_id, label_id)
);
CREATE TABLE IF NOT EXISTS note_links (
  id TEXT PRIMARY KEY,
  note_id TEXT NOT NULL,
  target_type TEXT NOT NULL,
  target_id TEXT NOT NULL,
  created_at TEXT
);
CREATE INDEX IF NOT EXISTS idx_note_links_target ON note_links (target_type, target_id);
-- The rows of notes are long: what only asks for their order reads these instead.
CREATE INDEX IF NOT EXISTS idx_notes_updated ON notes (updated_at, id);
CREATE INDEX IF NOT EXISTS idx_notes_edited ON notes (ifnull(edited_at, updated_at));
CREATE INDEX IF NOT EXISTS idx_notes_pinned ON notes (id) WHERE pinned = 1;
CREATE INDEX IF NOT EXISTS idx_notes_trashed ON notes (trashed_at) WHERE trashed_at IS NOT NULL;
`

export const GOAL_TABLES = `
CREATE TABLE IF NOT EXISTS goal_steps (
  id TEXT PRIMARY KEY,
  goal_id TEXT NOT NULL,
  phase_id TEXT,
  title TEXT NOT NULL,
  done INTEGER DEFAULT 0,
  done_at TEXT,
  estimate_minutes INTEGER DEFAULT 0,
  due_at TEXT,
  assignee_id TEXT,
  task_id TEXT,
  order_index INTEGER DEFAULT 0,
  created_at TEXT,
  updated_at TEXT,
  shared_id TEXT,
  done_by TEXT
);
CREATE INDEX IF NOT EXISTS idx_goal_steps_goal ON goal_steps (goal_id);
CREATE TABLE IF NOT EXISTS goal_activity (
  id TEXT PRIMARY KEY,
  goal_id TEXT NOT NULL,
  actor_id TEXT,
  type TEXT NOT NULL,
  payload TEXT,
  created_at TEXT NOT NULL,
  shared_id TEXT
);
CREATE INDEX IF NOT EXISTS idx_goal_activity_goal ON goal_activity (goal_id, created_at);
`

export const SHARED_GOAL_INDEXES = `
CREATE INDEX IF NOT EXISTS idx_goals_shared ON goals (shared_id);
CREATE INDEX IF NOT EXISTS idx_goal_steps_shared ON goal_steps (shared_id);
`

export const REWARD_TABLES = `
CREATE TABLE IF NOT EXISTS reward_ledger (
  id TEXT PRIMARY KEY,
  seq INTEGER NOT NULL,
  day TEXT NOT NULL,
  source TEXT NOT NULL,
  source_id TEXT NOT NULL,
  coins INTEGER DEFAULT 0,
  xp INTEGER DEFAULT 0,
  note TEXT,
  meta TEXT,
  created_at TEXT NOT NULL,
  prev_hash TEXT,
  hash TEXT
);
CREATE INDEX IF NOT EXISTS idx_reward_ledger_day ON reward_ledger (day);
CREATE INDEX IF NOT EXISTS idx_reward_ledger_thing ON reward_ledger (source_id);
CREATE TABLE IF NOT EXISTS reward_badges (
  badge_id TEXT PRIMARY KEY,
  unlocked_at TEXT NOT NULL,
  seen INTEGER DEFAULT 0
);
CREATE TABLE IF NOT EXISTS app_meta (
  key TEXT PRIMARY KEY,
  value TEXT
);
CREATE TABLE IF NOT EXISTS reward_meta (
  key TEXT PRIMARY KEY,
  value TEXT
);
CREATE TABLE IF NOT EXISTS room_items (
  id TEXT PRIMARY KEY,
  item_id TEXT NOT NULL,
  placed INTEGER DEFAULT 0,
  x INTEGER DEFAULT 0,
  z INTEGER DEFAULT 0,
  rot INTEGER DEFAULT 0,
  created_at TEXT NOT NULL,
  updated_at TEXT
);
CREATE TABLE IF NOT EXISTS garden_plants (
  id TEXT PRIMARY KEY,
  species TEXT NOT NULL,
  x INTEGER DEFAULT 0,
  z INTEGER DEFAULT 0,
  planted_at TEXT,
  watered_at TEXT,
  growth_ms INTEGER DEFAULT 0,
  last_tick TEXT,
  bloomed_at TEXT,
  variant TEXT,
  gathered INTEGER DEFAULT 0
);
CREATE TABLE IF NOT EXISTS garden_items (
  id TEXT PRIMARY KEY,
  item_id TEXT NOT NULL,
  placed INTEGER DEFAULT 0,
  x INTEGER DEFAULT 0,
  z INTEGER DEFAULT 0,
  rot INTEGER DEFAULT 0,
  created_at TEXT,
  updated_at TEXT
);
CREATE TABLE IF NOT EXISTS garden_seeds (
  species TEXT PRIMARY KEY,
  count INTEGER DEFAULT 0
);
CREATE TABLE IF NOT EXISTS garden_land (
  patch_id TEXT PRIMARY KEY,
  bought_at TEXT
);
CREATE TABLE IF NOT EXISTS garden_gifts (
  key TEXT PRIMARY KEY,
  kind TEXT,
  payload TEXT,
  created_at TEXT
);
`

export const SYNC_BOOKKEEPING = `
CREATE TABLE IF NOT EXISTS sync_state (
  key TEXT PRIMARY KEY,
  value TEXT
);
CREATE TABLE IF NOT EXISTS sync_outbox (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  tbl TEXT NOT NULL,
  pk TEXT NOT NULL,
  op TEXT NOT NULL,
  at TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS idx_sync_outbox_key ON sync_outbox (tbl, pk);
CREATE TABLE IF NOT EXISTS shared_outbox (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  tbl TEXT NOT NULL,
  pk TEXT NOT NULL,
  op TEXT NOT NULL,
  at TEXT NOT NULL
);
CREATE INDEX IF NOT EXISTS idx_shared_outbox_key ON shared_outbox (tbl, pk);
`

export const GROVE_TABLES = `
CREATE TABLE IF NOT EXISTS social_cache (
  key TEXT PRIMARY KEY,
  value TEXT NOT NULL,
  updated_at TEXT NOT NULL
);
CREATE TABLE IF NOT EXISTS social_queue (
  id INTEGER PRIMARY KEY AUTOINCREMENT,
  action TEXT NOT NULL,
  payload TEXT NOT NULL,
  at TEXT NOT NULL,
  tries INTEGER DEFAULT 0,
  last_error TEXT
);
`
