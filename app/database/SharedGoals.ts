/*
 * Merges backend rows into the local goal tables and turns goals from personal to shared and back.
 * Incoming rows pass checks on ownership, stamps and unsent local deletions before they are
 * written. Sharing a goal and keeping a copy follow the same path: read the old rows, work out new
 * ids, insert the copies, remove the originals, then repoint what referred to the old id and note
 * the move. The old rows must be read before anything is removed, since the copies are built from
 * them in memory. A shared goal's own id equals its `shared_id`, and its milestones, steps and
 * logbook entries carry that id too.
 */
import { randomUUID } from 'node:crypto'
import type { Row } from '@bridge/appBridge.ts'
import { asOwnStep, repoint } from './followMoves.ts'
import { derivedId, noteMove } from './goalMoves.ts'
import type { GroveCache } from './GroveCache.ts'
import { localDay } from './localDay.ts'
import type { PendingChange } from './outbox.ts'
import { isIdentifier } from './sqlText.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { withTasksOfSteps } from './tasksOfSteps.ts'
import { isSharedTable, SHARED_TABLES, type SharedTable } from './tables.ts'

export type HabitRow = {
  readonly id: string
  readonly title: string
  readonly tiny_version: string | null
  readonly emoji: string | null
  readonly color: string | null
  readonly schedule_type: string | null
  readonly schedule_days: string | null
  readonly weekly_target: number | null
  readonly shared_habit_id: string | null
}
export type LinkedHabit = Pick<HabitRow, 'id' | 'title'> & { readonly shared_habit_id: string }
export type HabitDay = { readonly day: string; readonly kind: string }

export type SharedRows = Record<SharedTable, Row[]>
/**
 * A bare id deletes without regard to time; with `at`, a row changed later than that survives.
 */
export type SharedDelete = string | { readonly id?: string; readonly at?: string | null }

type IdMap = Readonly<Record<string, string>>
/** From the ids of a goal's rows to those of their copies. */
export type GoalIds = {
  readonly goalId: string
  readonly phases: IdMap
  readonly steps: IdMap
  readonly activity: IdMap
}
export type WantedGoalIds = Partial<GoalIds>

function idsFor(goalId: string, rows: SharedRows, wanted: WantedGoalIds = {}): GoalIds {
  // A wanted id wins, and a missing or blank one falls back to an id computed from the new goal id
  // and the old row id. `Object.hasOwn` keeps a row id such as `constructor` from finding an
  // inherited property.
  const idOf = (id: string, ids: IdMap = {}) => (Object.hasOwn(ids, id) && ids[id]) || derivedId(goalId, id)
  const idsOf = (table: readonly Row[], ids?: IdMap): IdMap =>
    Object.fromEntries(idList(table).map((id) => [id, idOf(id, ids)]))
  return {
    goalId,
    phases: idsOf(rows.goal_phases, wanted.phases),
    steps: idsOf(rows.goal_steps, wanted.steps),
    activity: idsOf(rows.goal_activity, wanted.activity),
  }
}

/**
 * Gives null for an id outside the map, so a step without a milestone, or whose milestone is not
 * among the copied rows, ends up with no `phase_id`.
 */
const mapped = (ids: IdMap, id: unknown): string | null =>
  typeof id === 'string' && Object.hasOwn(ids, id) ? (ids[id] ?? null) : null

const idList = (rows: readonly Row[]): string[] => rows.map((row) => String(row['id']))

/**
 * A missing stamp becomes empty text, which sorts before every other stamp, so a stamped row wins
 * over an unstamped one.
 */
const stampOf = (row: Readonly<Record<string, unknown>>): string => String(row['updated_at'] ?? '')

/**
 * Two people who move the same step or milestone stamp it alike, and the backend keeps what came first: so that row holds
 * here too.
 */
function replaces(table: SharedTable, incoming: Readonly<Record<string, unknown>>, local: Row): boolean {
  if (stampOf(incoming) !== stampOf(local)) return stampOf(incoming) > stampOf(local)
  // Reached only with equal stamps. Columns that the local row lacks do not count as a difference,
  // and a row that says the same is not written again. Goals and logbook entries with equal stamps
  // stay as they are here.
  const saysElse = Object.entries(incoming).some(
    ([column, value]) => column in local && local[column] !== value,
  )
  return (table === 'goal_steps' || table === 'goal_phases') && saysElse
}

/** Shared goals live in the ordinary goal tables, marked by `shared_id`; habits carry only a link. */
export class SharedGoals {
  constructor(
    private readonly store: StoreEngine,
    private readonly cache: GroveCache,
  ) {}

  getHabitRow(habitId: string): HabitRow | null {
    return this.store._get<HabitRow>(
      `SELECT id, title, tiny_version, emoji, color, schedule_type, schedule_days, weekly_target, shared_habit_id
       FROM habits WHERE id = ?`,
      [habitId],
    )
  }

  linkedHabits(): LinkedHabit[] {
    // `<> ''` leaves out NULL as well, because comparing NULL is never true in SQL; that is what
    // lets the result type promise a link.
    return this.store._all<LinkedHabit>(
      `SELECT id, title, shared_habit_id FROM habits WHERE shared_habit_id <> ''`,
    )
  }

  habitLogsSince(habitId: string, firstDay: string): HabitDay[] {
    type Log = { day: string | null; kind: string | null; completed_at: string | null }
    // The day is filtered here and not in SQL because it may first have to be worked out from
    // `completed_at`. Logs that give no day at all are dropped, and `firstDay` itself is included.
    return this.store
      ._all<Log>('SELECT day, kind, completed_at FROM habit_logs WHERE habit_id = ?', [habitId])
      .map((log) => ({ day: log.day || localDay(log.completed_at) || '', kind: log.kind || 'done' }))
      .filter(({ day }) => day !== '' && day >= firstDay)
  }

  /**
   * Called without an item, it clears the link.
   */
  setHabitLink(habitId: string, itemId: string | null = null): number {
    return this.store._run('UPDATE habits SET shared_habit_id = ? WHERE id = ?', [itemId, habitId])
  }

  unlinkHabitsOfItem(itemId: string): number {
    return this.store._run('UPDATE habits SET shared_habit_id = NULL WHERE shared_habit_id = ?', [itemId])
  }

  /**
   * Table names go into SQL text and cannot be bound, so a name that comes in as a plain string
   * has to pass here before it is used in a statement.
   */
  _sharedTable(table: string): SharedTable {
    if (!isSharedTable(table)) throw new Error(`Not a shared-goal table: ${table}`)
    return table
  }

  /**
   * Despite the name it also returns personal rows; callers must look at `shared_id` themselves,
   * and the id check in `shareGoalLocal` relies on finding both kinds.
   */
  getSharedRow(table: string, id: string): Row | null {
    return this.store._get(`SELECT * FROM ${this._sharedTable(table)} WHERE id = ?`, [id])
  }

  sharedRowsOf(itemId: string): SharedRows {
    const rows = (table: SharedTable) =>
      this.store._all(`SELECT * FROM ${table} WHERE shared_id = ?`, [itemId])
    return {
      goals: rows('goals'),
      goal_phases: rows('goal_phases'),
      goal_steps: rows('goal_steps'),
      goal_activity: rows('goal_activity'),
    }
  }

  sharedItemIds(): string[] {
    return this.store
      ._all<{ shared_id: string }>('SELECT DISTINCT shared_id FROM goals WHERE shared_id IS NOT NULL')
      .map((row) => row.shared_id)
  }

  /** Writes rows of the backend: the newer row wins, and a personal row is never touched. */
  applyShared(
    table: string,
    rows: readonly unknown[] = [],
    deletes: readonly SharedDelete[] = [],
  ): { upserted: number; deleted: number } {
    const name = this._sharedTable(table)
    const known = new Set(this.store._cols(name))
    // Read once before any row is written, so the whole batch is judged against the same unsent
    // changes.
    const unsent = this.cache.sharedPending()
    const counts = { upserted: 0, deleted: 0 }
    const apply = () =>
      this.store._silently(() => {
        // Rows go before deletes. An id in both lists is therefore written first, and its delete
        // entry is then weighed against the stamp now stored. Only rows really written or removed
        // are counted.
        for (const row of rows) if (this.applySharedRow(name, known, unsent, row)) counts.upserted += 1
        for (const entry of deletes) if (this.applySharedDelete(name, entry)) counts.deleted += 1
      })
    if (name === 'goal_steps') withTasksOfSteps(this.store, apply)
    else apply()
    return counts
  }

  private applySharedRow(
    table: SharedTable,
    known: ReadonlySet<string>,
    unsent: ReadonlyMap<string, PendingChange>,
    incoming: unknown,
  ): boolean {
    if (typeof incoming !== 'object' || incoming === null) return false
    const row = incoming as Readonly<Record<string, unknown>>
    const id = row['id']
    // A goal is its own shared id. Other rows may come without `shared_id`, and then their
    // `goal_id` serves, as the two are equal for shared goals.
    const sharedId = table === 'goals' ? id : row['shared_id'] || row['goal_id']
    if (!id || !sharedId) return false

    const local = this.getSharedRow(table, String(id))
    // A local row with a null `shared_id` is personal and is left alone even when the incoming one
    // is newer.
    if (local && (local['shared_id'] === null || !replaces(table, row, local))) return false
    // Deleted here while this row was on its way.
    const change = unsent.get(`${table}|${JSON.stringify({ id })}`)
    // With a deletion at 10:05, a row stamped 10:00 is skipped, while one stamped 10:05 or later
    // is written again. Unsent upserts need no check here, as the local row's stamp has already
    // been compared.
    if (change?.op === 'delete' && change.at > stampOf(row)) return false
    // `shared_id` is always filled in, because later reads and removals find the rows of a goal by
    // it.
    const values = { ...row, shared_id: sharedId, updated_at: row['updated_at'] || this.store._isoNow() }
    // The keys come from the backend and become column names in the statement, so only identifiers
    // that exist as columns in this table are kept; other fields are dropped.
    const columns = Object.keys(values).filter((column) => known.has(column) && isIdentifier(column))
    this.store._upsert(table, ['id'], columns, values)
    return true
  }

  private applySharedDelete(table: SharedTable, entry: SharedDelete): boolean {
    const { id, at } = typeof entry === 'string' ? { id: entry, at: null } : entry
    const local = id ? this.getSharedRow(table, id) : null
    if (!local || local['shared_id'] === null) return false
    // A local change after the deletion keeps the row; with equal times the row goes.
    if (at && String(local['updated_at'] ?? '') > at) return false
    this.store._run(`DELETE FROM ${table} WHERE id = ?`, [id])
    return true
  }

  /** Replaces a personal goal by a shared one with new ids; null when there is no such personal goal. */
  shareGoalLocal(personalId: string, wanted: WantedGoalIds = {}): GoalIds | null {
    const goal = this.store._get('SELECT * FROM goals WHERE id = ? AND shared_id IS NULL', [personalId])
    if (!goal) return null
    const goalId = wanted.goalId || randomUUID()
    // Checked before the transaction starts, so a clash with any existing goal, personal or
    // shared, throws with nothing changed.
    if (goalId === personalId || this.getSharedRow('goals', goalId)) {
      throw new Error('The shared goal id is already in use')
    }
    const personal = (table: SharedTable) =>
      this.store._all(`SELECT * FROM ${table} WHERE goal_id = ? AND shared_id IS NULL`, [personalId])
    // From when the goal was shared before: a milestone does not say whose words it holds, as the logbook does.
    const ofFriends = new Set(
      this.store
        ._all(
          `SELECT payload ->> 'note' AS note FROM goal_activity
           WHERE goal_id = ? AND actor_id IS NOT NULL AND json_valid(payload)`,
          [personalId],
        )
        .map(({ note }) => note),
    )
    // Comments are matched with friends' notes by exact text, and a match is blanked only in the
    // copy being built. The rows as a whole are a snapshot that the inserts below work from.
    const rows: SharedRows = {
      goals: [goal],
      goal_phases: personal('goal_phases').map((phase) =>
        ofFriends.has(phase['completion_comment'] ?? '') ? { ...phase, completion_comment: null } : phase,
      ),
      goal_steps: personal('goal_steps'),
      goal_activity: personal('goal_activity'),
    }
    const ids = idsFor(goalId, rows, wanted)
    // Copying, deleting, repointing and noting the move succeed or fail together; otherwise the
    // goal could be left doubled or gone.
    this.store._transaction(() => {
      // The new goal id is also passed as the shared id, and `done_by` is cleared on every step.
      this.insertGoal(rows, ids, goalId, (step) => ({ ...step, done_by: null }))
      // First: an open page on another of my PCs must not see its milestones go one by one.
      this.store._run('DELETE FROM goals WHERE id = ?', [personalId])
      this.store._unasked(() => {
        // The copies already carry the new `goal_id`, so these deletes reach only the parts of the
        // old personal goal.
        for (const table of ['goal_steps', 'goal_phases', 'goal_activity'] as const)
          this.store._run(`DELETE FROM ${table} WHERE goal_id = ? AND shared_id IS NULL`, [personalId])
      })
      repoint(this.store, personalId, goalId)
      noteMove(this.store, personalId, goalId)
    })
    return ids
  }

  /** Turns a shared goal into a personal copy with new ids; nothing is deleted for the other members. */
  keepSharedCopy(itemId: string, goalId: string = randomUUID()): GoalIds | null {
    const rows = this.sharedRowsOf(itemId)
    // Covers both a goal that is not here and a row whose id differs from its shared id; null then
    // means nothing was changed.
    if (rows.goals[0]?.['id'] !== itemId) return null
    const ids = idsFor(goalId, rows)
    withTasksOfSteps(this.store, () => {
      // Only the removal is wrapped in `_silently`; the personal copy is inserted outside it. The
      // originals can go first because `rows` already holds them.
      this.store._silently(() => this.removeShared(itemId, rows))
      this.insertGoal(rows, ids, null, asOwnStep)
      repoint(this.store, itemId, goalId)
      noteMove(this.store, itemId, goalId)
    })
    return ids
  }

  /** Removes a shared goal from this PC only. Habits are synced: a goal that may come back has to `keepLinks`. */
  dropShared(itemId: string, { keepLinks = false } = {}): number {
    const rows = this.sharedRowsOf(itemId)
    return this.store._transaction(() => {
      const count = this.store._silently(() => this.removeShared(itemId, rows))
      // Habits are not part of the returned count, which covers the removed goal rows alone.
      if (!keepLinks) this.store._run('UPDATE habits SET goal_id = NULL WHERE goal_id = ?', [itemId])
      return count
    })
  }

  private removeShared(itemId: string, rows: SharedRows): number {
    // The queued changes go along with the rows, or the outbox would still name rows that no
    // longer exist here. The ids must therefore have been read before the deletes.
    this.cache._purgeSharedOutbox({
      goals: idList(rows.goals),
      goal_phases: idList(rows.goal_phases),
      goal_steps: idList(rows.goal_steps),
      goal_activity: idList(rows.goal_activity),
    })
    return SHARED_TABLES.reduce(
      (sum, table) => sum + this.store._run(`DELETE FROM ${table} WHERE shared_id = ?`, [itemId]),
      0,
    )
  }

  private insertGoal(
    rows: SharedRows,
    ids: GoalIds,
    sharedId: string | null,
    asStep: (step: Row) => Row,
  ): void {
    // The rows keep their stamps: what another of my PCs has done to one before stays the newer change, and follows.
    const member = { goal_id: ids.goalId, shared_id: sharedId }
    // Spreading null adds nothing, so a personal copy keeps the goal's old stamp while a newly
    // shared goal is stamped with the present time.
    this.store._insertRow('goals', {
      ...rows.goals[0],
      id: ids.goalId,
      shared_id: sharedId,
      ...(sharedId && { updated_at: this.store._isoNow() }),
    })
    for (const phase of rows.goal_phases) {
      this.store._insertRow('goal_phases', {
        ...phase,
        ...member,
        id: mapped(ids.phases, phase['id']),
      })
    }
    // The ids are spread in after `asStep`, so whatever it returns cannot override them.
    // `phase_id` goes through the same map as the milestones above, so a step stays under the copy
    // of its milestone.
    for (const step of rows.goal_steps) {
      this.store._insertRow('goal_steps', {
        ...asStep(step),
        ...member,
        id: mapped(ids.steps, step['id']),
        phase_id: mapped(ids.phases, step['phase_id']),
      })
    }
    for (const entry of rows.goal_activity) {
      this.store._insertRow('goal_activity', {
        ...entry,
        ...member,
        id: mapped(ids.activity, entry['id']),
      })
    }
  }
}
