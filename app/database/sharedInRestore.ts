import type { Row } from '@bridge/appBridge.ts'
import { repoint, wayHere } from './followMoves.ts'
import { forgetMove, goalMoves, noteMove, wayFrom } from './goalMoves.ts'
import { goalIdOf, handOnOwn, releaseSharedSteps } from './ownOfGoals.ts'
import { parkedGoalIds } from './parkedGoals.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { isSharedTable, SHARED_TABLES } from './tables.ts'

export type HeldShared = ReturnType<typeof holdShared>

/**
 * What is shared belongs to the other members too, so a restore does not turn it back. The shared goals on this PC stay
 * as they are, with their unsent changes, and habits keep their buddies. Of such a goal the backup gives only what is mine
 * alone, also where it knows the goal from before it was shared.
 */
export function holdShared(store: StoreEngine) {
  const held = new Set(
    SHARED_TABLES.flatMap((table) =>
      store._all<{ id: string }>(`SELECT DISTINCT shared_id AS id FROM ${table} WHERE shared_id IS NOT NULL`),
    ).map(({ id }) => id),
  )
  const parked = new Set(parkedGoalIds(store))
  const moves = goalMoves(store)
  const wayOf = (goalId: string) => (held.has(goalId) ? [] : wayFrom(moves, goalId, (id) => held.has(id)))
  // Also the way to a goal that is parked, or has not arrived yet. Only a copy goes with the restore, and its way too.
  const lasting = [...moves].filter(([from]) => wayOf(from) || !wayHere(store, from, moves))
  const buddies = store._all(`SELECT id, shared_habit_id FROM habits WHERE shared_habit_id <> ''`)

  return {
    /** Answers whether a row of the backup has been dealt with. */
    takes(table: string, row: Row): boolean {
      const way = isSharedTable(table) ? wayOf(goalIdOf(table, row)) : null
      if (way) handOnOwn(store, table, row, way)
      return way !== null || parked.has(String(row['shared_id']))
    },

    /** Once the tables are filled. */
    finish(): void {
      for (const [from, { to, at }] of lasting) {
        noteMove(store, from, to, at)
        const goalId = wayOf(from)?.at(-1)
        if (goalId) repoint(store, from, goalId)
      }
      // The backup may know of a copy from an earlier time in the goal, which would pass for the next one.
      for (const goalId of [...held, ...parked]) if (!moves.has(goalId)) forgetMove(store, goalId)
      for (const { id, shared_habit_id: itemId } of buddies)
        store._run('UPDATE habits SET shared_habit_id = ? WHERE id = ? AND shared_habit_id IS NOT ?', [
          itemId,
          id,
          itemId,
        ])
      releaseSharedSteps(store)
    },
  }
}
