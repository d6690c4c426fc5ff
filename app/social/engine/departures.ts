import { followMove, wayHere } from '../../database/followMoves.ts'
import { derivedId, goalMoves } from '../../database/goalMoves.ts'
import { isRestored } from '../../database/restoredGoals.ts'
import type { Ground } from './ground.ts'
import { dropFromInbox } from './inbox.ts'
import type { ItemCache } from './sharedItems.ts'

/** Outside Grove's own keys: it outlasts a sign-out. */
const WISHES = 'copies_wanted'
/** When this PC first found a goal without me in it, by item. */
const DEPARTING = 'social_departing'
/** Enough for sync to bring what another PC has written. */
const COPY_MAY_COME_MS = 600_000

/** How a shared item leaves this PC: as a personal copy, or without a trace. */
export function createDepartures(ground: Ground, items: ItemCache) {
  const { db, applied } = ground
  const isHere = (itemId: string): boolean =>
    db.sharedGoals.getSharedRow('goals', itemId)?.['shared_id'] === itemId

  function forgetState(key: string, itemId: string): void {
    const { [itemId]: known, ...others } = ground.stateObject(key)
    if (known) db.setSyncState(key, JSON.stringify(others))
  }

  /** What is known of it beside its rows. */
  function forgetItem(itemId: string): void {
    const { [itemId]: _entry, ...others } = items.all()
    items.setAll(others)
    items.forgetDetails(itemId)
    // That it has ended, or has a new owner, no longer matters here.
    dropFromInbox(ground, (item) => item.kind === 'goal' && item.notice.itemId === itemId)
    forgetState('social_pushed_checkins', itemId)
  }

  /** Answers whether a goal has gone, or a habit has lost its link. */
  function dropItem(itemId: string, { keepLinks = false } = {}): boolean {
    const entry = items.all()[itemId]
    return db._transaction(() => {
      forgetItem(itemId)
      forgetState(DEPARTING, itemId)
      if (entry?.kind !== 'goal' && !isHere(itemId)) return db.sharedGoals.unlinkHabitsOfItem(itemId) > 0
      db.sharedGoals.dropShared(itemId, { keepLinks })
      applied.add('goals')
      return true
    })
  }

  /** The rows of a goal become the person's own, or join the copy that another of their PCs has made. Answers its id. */
  function keepCopy(itemId: string): string | undefined {
    return db._transaction(() => {
      const way = wayHere(db, itemId)
      if (way) followMove(db, itemId, way)
      // A goal ends only once, so two PCs that know nothing of each other make the same copy. A copy that was deleted since
      // would be deleted again under the same ids.
      const sameEverywhere = derivedId(ground.user(), itemId)
      const isFirst = !goalMoves(db).has(itemId) && !db.sharedGoals.getSharedRow('goals', sameEverywhere)
      const wantedId = items.all()[itemId]?.ended && isFirst ? sameEverywhere : undefined
      const goalId = way?.at(-1) ?? db.sharedGoals.keepSharedCopy(itemId, wantedId)?.goalId
      dropItem(itemId)
      applied.add('goals')
      return goalId
    })
  }

  const wishes = () => ground.stateObject<true>(WISHES)

  /** Another of my PCs may have left with a copy that is still on its way here: what is unsent belongs into that. */
  function awaitsCopy(itemId: string): boolean {
    const isUnsent = [...db.grove.sharedPending().values()].some(
      ({ tbl, pk }) => db.sharedGoals.getSharedRow(tbl, String(pk['id']))?.['shared_id'] === itemId,
    )
    if (!isUnsent || db.getSyncState('enabled') !== '1') return false
    const departing = ground.stateObject<number>(DEPARTING)
    const { [itemId]: since = ground.now() } = departing
    db.setSyncState(DEPARTING, JSON.stringify({ ...departing, [itemId]: since }))
    return Math.abs(ground.now() - since) < COPY_MAY_COME_MS
  }

  return {
    isHere,
    dropItem,
    keepCopy,
    hasCopy: (itemId: string): boolean => wayHere(db, itemId) !== null,

    /**
     * Noted before the cloud is asked to let me go, and kept afterwards: whenever the goal is found here without me in it,
     * after a lost answer, a kill or a restore, it becomes a copy.
     */
    wishCopy(itemId: string, isWanted: boolean): void {
      const { [itemId]: wasWanted = false, ...others } = wishes()
      if (wasWanted !== isWanted)
        db.setSyncState(WISHES, JSON.stringify(isWanted ? { ...others, [itemId]: true } : others))
    },

    /** For an item that I turn out to be no member of. */
    depart(itemId: string): boolean {
      const isKept = wishes()[itemId] || wayHere(db, itemId) || isRestored(db, itemId)
      if (isHere(itemId) && isKept) return Boolean(keepCopy(itemId))
      if (awaitsCopy(itemId)) {
        forgetItem(itemId)
        return false
      }
      // Another of my PCs may have made a copy, to which it has pointed my habits.
      return dropItem(itemId, { keepLinks: true })
    },
  }
}
export type Departures = ReturnType<typeof createDepartures>
