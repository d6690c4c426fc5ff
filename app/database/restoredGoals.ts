import { repoint } from './followMoves.ts'
import { forgetMove } from './goalMoves.ts'
import { handOnOwn } from './ownOfGoals.ts'
import type { SharedGoals } from './SharedGoals.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { SHARED_TABLES, type SharedTable } from './tables.ts'

/**
 * A backup can hold a shared goal that no account serves here: nobody is signed in, the cloud is another one, or the
 * person has left it. It then becomes a personal goal, at once or as soon as the cloud has said so. When an account
 * brings the shared goal after all, it takes the place of a copy that nobody has changed.
 */
const KEY = 'restored_goals'

type Copy = { readonly goalId: string; readonly at: string }
/** By shared goal; null while it still waits for the cloud's answer. */
type Restored = Readonly<Record<string, Copy | null>>

const restored = (store: StoreEngine): Restored => JSON.parse(store.getSyncState(KEY) ?? '{}') as Restored

/** For the shared goals that a restore has just brought. */
export function placeRestored(store: StoreEngine, goals: SharedGoals, itemIds: readonly string[]): void {
  if (itemIds.length === 0) return
  const isServed = Boolean(store.getSyncState('social_user_id'))
  const placed = itemIds.map((itemId): [string, Copy | null] => {
    const copy = isServed ? null : goals.keepSharedCopy(itemId)
    return [itemId, copy && { goalId: copy.goalId, at: latestOf(store, copy.goalId) }]
  })
  store.setSyncState(KEY, JSON.stringify(Object.fromEntries(placed)))
}

const whereOf = (table: SharedTable): string => (table === 'goals' ? 'id = ?' : 'goal_id = ?')

/** When the goal or anything in it was changed last. */
const latestOf = (store: StoreEngine, goalId: string): string =>
  SHARED_TABLES.map((table) =>
    String(
      store._get(`SELECT max(updated_at) AS at FROM ${table} WHERE ${whereOf(table)}`, [goalId])?.['at'],
    ),
  ).join(' ')

export const isRestored = (store: StoreEngine, itemId: string): boolean =>
  Object.hasOwn(restored(store), itemId)

/** The account has the shared goal; answers whether a copy has given way to it. */
export function joinRestored(store: StoreEngine, itemId: string): boolean {
  const { [itemId]: copy, ...others } = restored(store)
  if (copy === undefined) return false
  return store._transaction(() => {
    store.setSyncState(KEY, JSON.stringify(others))
    const goal = copy && store._get('SELECT * FROM goals WHERE id = ?', [copy.goalId])
    if (!goal || latestOf(store, copy.goalId) !== copy.at) return false
    handOnOwn(store, 'goals', goal, [itemId])
    repoint(store, copy.goalId, itemId)
    forgetMove(store, itemId)
    for (const table of SHARED_TABLES)
      store._run(`DELETE FROM ${table} WHERE ${whereOf(table)}`, [copy.goalId])
    return true
  })
}
