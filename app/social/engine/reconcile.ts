import { followMoves } from '../../database/followMoves.ts'
import { joinRestored } from '../../database/restoredGoals.ts'
import type { Departures } from './departures.ts'
import type { Ground } from './ground.ts'
import { ownsRows } from './ownRows.ts'
import type { ItemCache } from './sharedItems.ts'
import type { ChangedPart, SharedPull } from './sharedPull.ts'

type Parts = { readonly items: ItemCache; readonly pull: SharedPull; readonly departures: Departures }

const departed: readonly ChangedPart[] = ['members', 'habits', 'goals']

/** Sets right what a restore, a lost answer or another of my PCs has left in the tables. */
export function createReconcile({ db, applied }: Ground, { items, pull, departures }: Parts) {
  /** The items that this PC's goals and habits say they belong to. */
  function claimed(userId: string): readonly string[] {
    // Until the person has said what becomes of another account's data, its habits are not mine to unlink.
    const habits = ownsRows(db, userId) ? db.sharedGoals.linkedHabits() : []
    return [...db.sharedGoals.sharedItemIds(), ...habits.map(({ shared_habit_id }) => shared_habit_id)]
  }

  const moves = (): boolean =>
    db._transaction(() => {
      if (!followMoves(db)) return false
      // A partner may have deleted one of the rows since, which only a pull from the start tells again.
      db.setSyncState('social_cursors', null)
      applied.add('goals')
      return true
    })

  return {
    moves,

    async withCloud(userId: string): Promise<readonly ChangedPart[]> {
      const parts: ChangedPart[] = []
      for (const itemId of claimed(userId)) {
        if (!items.all()[itemId]) parts.push(...(await pull.pullShared(userId, itemId)))
        const entry = items.all()[itemId]
        if (entry && !(entry.ended && departures.hasCopy(itemId))) {
          if (joinRestored(db, itemId)) parts.push('goals')
          continue
        }
        if (departures.depart(itemId)) parts.push(...departed)
      }
      if (moves()) parts.push('goals')
      return parts
    },

    /** Who has no card is a member of nothing. */
    withoutCard(userId: string): readonly ChangedPart[] {
      const all = new Set([...Object.keys(items.all()), ...claimed(userId)])
      for (const itemId of all) departures.depart(itemId)
      return moves() || all.size > 0 ? departed : []
    },
  }
}
export type Reconcile = ReturnType<typeof createReconcile>
