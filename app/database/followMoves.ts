import type { Row } from '@bridge/appBridge.ts'
import { goalMoves, movedId, wayFrom } from './goalMoves.ts'
import { handOnOwn, takeOwnAside } from './ownOfGoals.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { SHARED_TABLES, type SharedTable } from './tables.ts'

const goalRow = (store: StoreEngine, id: string): Row | null =>
  store._get('SELECT id, shared_id FROM goals WHERE id = ?', [id])

const goalColumn = (table: SharedTable): string => (table === 'goals' ? 'id' : 'goal_id')

/** `done_by` never reaches the personal cloud: a partner's tick would count as mine on my other PCs. */
export const asOwnStep = (step: Row): Row => ({
  ...step,
  assignee_id: null,
  ...(step['done_by'] ? { done: 0, done_at: null, done_by: null } : {}),
})

export function repoint(store: StoreEngine, from: string, to: string): void {
  store._run('UPDATE habits SET goal_id = ? WHERE goal_id = ?', [to, from])
  store._run(`UPDATE note_links SET target_id = ? WHERE target_type = 'goal' AND target_id = ?`, [to, from])
}

/** How a goal that has moved leads to one on this PC. */
export const wayHere = (store: StoreEngine, from: string, moves = goalMoves(store)): string[] | null =>
  wayFrom(moves, from, (id) => goalRow(store, id) !== null)

/**
 * Of two changes the newer one stays, as everywhere. But in a shared goal the row counts as changed no later than the
 * sharing: it knows nothing of what the members have done since, and a restore may have stamped it anew.
 */
function carryRow(
  store: StoreEngine,
  table: SharedTable,
  row: Row,
  way: readonly string[],
  movedAt: string,
): void {
  const goalId = way.at(-1)!
  const shared_id = goalRow(store, goalId)?.['shared_id'] ?? null
  const id = table === 'goals' ? goalId : movedId(way, row['id'])
  const heir = store._get(`SELECT updated_at FROM ${table} WHERE id = ?`, [id])
  const stamp = String(row['updated_at'])
  const updated_at = shared_id && movedAt && stamp > movedAt ? movedAt : stamp
  if (heir && String(heir['updated_at']) >= updated_at) return
  const values: Row = {
    ...(table === 'goal_steps' && row['shared_id'] ? asOwnStep(row) : row),
    id,
    [goalColumn(table)]: goalId,
    shared_id,
    updated_at,
    ...(row['phase_id'] ? { phase_id: movedId(way, row['phase_id']) } : {}),
  }
  store._upsert(table, ['id'], Object.keys(values), values)
}

/**
 * Brings what this PC holds under a goal's old id to where the goal is now; answers whether there were personal
 * rows, which then go. Of a shared goal only the unsent changes are news, and its rows are the caller's to remove.
 */
export function followMove(store: StoreEngine, from: string, way: readonly string[]): boolean {
  const isUnsent = (table: SharedTable, row: Row) =>
    store._get(`SELECT 1 FROM shared_outbox WHERE tbl = ? AND pk = json_object('id', ?)`, [table, row['id']])
  const movedAt = goalMoves(store).get(way.at(-2) ?? from)?.at ?? ''
  return store._transaction(() => {
    let hasRows = false
    for (const table of SHARED_TABLES) {
      const ofGoal = `FROM ${table} WHERE ${goalColumn(table)} = ?`
      for (const row of store._all(`SELECT * ${ofGoal}`, [from])) {
        if (!row['shared_id']) hasRows = true
        if (!row['shared_id'] || isUnsent(table, row)) carryRow(store, table, row, way, movedAt)
        handOnOwn(store, table, row, way)
      }
      store._run(`DELETE ${ofGoal} AND shared_id IS NULL`, [from])
    }
    for (const { table, row } of takeOwnAside(store, (goalId) => goalId === from))
      handOnOwn(store, table, row, way)
    repoint(store, from, way.at(-1)!)
    return hasRows
  })
}

/** Does so for every goal that has moved and is no shared goal here; answers as `followMove`. */
export function followMoves(store: StoreEngine): boolean {
  const moves = goalMoves(store)
  let hasRows = false
  for (const from of moves.keys()) {
    const way = goalRow(store, from)?.['shared_id'] ? null : wayHere(store, from, moves)
    if (way && followMove(store, from, way)) hasRows = true
  }
  return hasRows
}
