import { sqliteCode } from './sqliteError.ts'

/** Why a backup was not taken, in words for the person who chose it. */
export class RefusedBackup extends Error {
  override name = 'RefusedBackup'
}

const unchanged = 'Your data was not changed.'

/** What the rows of a table are to their owner; the rest is called "entries". */
const namesOfRows: Readonly<Record<string, string>> = {
  tasks: 'tasks',
  task_completions: 'finished tasks',
  pomodoro_sessions: 'focus sessions',
  goals: 'goals',
  goal_phases: 'milestones',
  goal_steps: 'steps of goals',
  events: 'calendar events',
  rest_blocks: 'rest blocks',
  labels: 'labels',
  stickers: 'stickers',
  habits: 'habits',
  habit_logs: 'habit check-ins',
  notes: 'notes',
  diary_entries: 'diary entries',
  reward_ledger: 'rewards',
  room_items: 'things in the room',
  garden_plants: 'plants',
  garden_items: 'things in the garden',
}

/** The database's own words say nothing to anybody but us. */
export function refusalOf(table: string, error: unknown): RefusedBackup {
  const rows = namesOfRows[table] ?? 'entries'
  const code = sqliteCode(error)
  const options = { cause: error }
  if (code === 'SQLITE_FULL')
    return new RefusedBackup(
      `There is not enough free space on the disk for this backup. ${unchanged}`,
      options,
    )
  const faults: Readonly<Record<string, string>> = {
    SQLITE_CONSTRAINT_PRIMARYKEY: 'has the same entry twice',
    SQLITE_CONSTRAINT_UNIQUE: 'has the same entry twice',
    SQLITE_CONSTRAINT_NOTNULL: `has an incomplete entry${missingPart(error)}`,
  }
  const fault = faults[code] ?? (error instanceof TypeError ? 'has an entry that cannot be read' : null)
  return new RefusedBackup(
    fault
      ? `This backup file is damaged: its list of ${rows} ${fault}. ${unchanged}`
      : `The ${rows} of this backup could not be restored. ${unchanged}`,
    options,
  )
}

const missingPart = (error: unknown): string =>
  /\.(title|name)$/.test(String(error)) ? ' without a name' : ''
