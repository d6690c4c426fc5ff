import type { Row } from '@bridge/appBridge.ts'
import { goalMoves, movedId } from './goalMoves.ts'
import type { StoreEngine } from './StoreEngine.ts'

/** What is mine alone on a goal. Grove never carries it, so this PC has to. */

const OWN_COLUMNS: Readonly<Record<string, readonly string[]>> = {
  goals: ['cover', 'cover_pos', 'category', 'priority'],
  goal_steps: ['task_id'],
}

const ASIDE = 'own_of_goal:'

type Aside = { readonly goalId: string; readonly table: string; readonly row: Row }

const ownColumns = (table: string, row: Row): readonly string[] =>
  (OWN_COLUMNS[table] ?? []).filter((column) => row[column] || (column === 'cover_pos' && row[column] === 0))

export const goalIdOf = (table: string, row: Row): string => String(row[table === 'goals' ? 'id' : 'goal_id'])

/** Gives what is mine on `row` to the row that it has become at the end of `way`, where that has nothing of its own. */
export function handOnOwn(store: StoreEngine, table: string, row: Row, way: readonly string[]): void {
  const id = table === 'goals' ? (way.at(-1) ?? row['id']) : movedId(way, row['id'])
  const heir = store._get(`SELECT * FROM ${table} WHERE id = ?`, [id])
  if (!heir) return
  const taken = ownColumns(table, heir)
  const columns = ownColumns(table, row).filter((column) => !taken.includes(column))
  if (columns.length === 0) return
  const write = () => store._upsert(table, ['id'], ['id', ...columns], { ...row, id })
  // A shared row that is stamped with now would win over what a partner did to it meanwhile.
  if (heir['shared_id']) store._unasked(write)
  else write()
}

/** For a row that another PC has deleted: that may have been to share its goal, which the same pull will tell. */
export function putOwnAside(store: StoreEngine, table: string, id: unknown): void {
  const row = table in OWN_COLUMNS ? store._get(`SELECT * FROM ${table} WHERE id = ?`, [id]) : null
  if (!row) return
  const columns = ownColumns(table, row)
  if (columns.length === 0) return
  const own = Object.fromEntries(['id', ...columns].map((column) => [column, row[column] ?? null]))
  const aside: Aside = { goalId: goalIdOf(table, row), table, row: own }
  store.setSyncState(`${ASIDE}${table}:${String(id)}`, JSON.stringify(aside))
}

/** Takes out what was put aside of the goals that `isWanted`. */
export function takeOwnAside(store: StoreEngine, isWanted: (goalId: string) => boolean): readonly Aside[] {
  return store
    ._all<{ key: string; value: string }>('SELECT key, value FROM sync_state WHERE key GLOB ?', [`${ASIDE}*`])
    .flatMap(({ key, value }) => {
      const aside = JSON.parse(value) as Aside
      if (!isWanted(aside.goalId)) return []
      store._run('DELETE FROM sync_state WHERE key = ?', [key])
      return [aside]
    })
}

/** After a whole pull: a goal that has not moved was really deleted. */
export function forgetOwnOfDeleted(store: StoreEngine): void {
  const moves = goalMoves(store)
  takeOwnAside(store, (goalId) => !moves.has(goalId))
}

/** An open step whose task has gone while the step was out of reach can be sent to the tasks again. */
export function releaseSharedSteps(store: StoreEngine): void {
  store._silently(() =>
    store._run(
      `UPDATE goal_steps SET task_id = NULL
       WHERE shared_id IS NOT NULL AND COALESCE(done, 0) = 0 AND task_id IS NOT NULL
         AND task_id NOT IN (SELECT id FROM tasks UNION SELECT task_id FROM task_completions WHERE task_id IS NOT NULL)`,
    ),
  )
}
