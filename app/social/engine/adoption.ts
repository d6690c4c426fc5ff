import { unparkSharedGoals } from '../../database/parkedGoals.ts'
import type { Ground } from './ground.ts'

/** Grove's data on this PC belongs to one account at a time. */
export function createAdoption({ db, applied }: Ground) {
  const served = (): string | null => db.getSyncState('social_user_id') || null
  const otherAccount = (userId: string): boolean => ![null, userId].includes(served())

  function dropAllShared(): number {
    const items = db.sharedGoals.sharedItemIds()
    for (const item of items) db.sharedGoals.dropShared(item, { keepLinks: true })
    if (items.length > 0) applied.add('goals')
    return items.length
  }

  return {
    served,
    otherAccount,
    dropAllShared,
    clearAll: (): void => void db.grove.clearSocial(),

    adopt(userId: string): void {
      if (served() === userId) return
      if (served()) dropAllShared()
      db._transaction(() => {
        db.grove.clearSocial()
        db.setSyncState('social_user_id', userId)
        // Edits made while Grove was signed out were not recorded; the backend keeps the newer row.
        db.grove.requeueShared()
        if (unparkSharedGoals(db, userId)) applied.add('goals')
      })
    },

    /** Forgets the data of another account; answers whether there was any. */
    dropOther(userId: string): boolean {
      if (!otherAccount(userId)) return false
      dropAllShared()
      db.grove.clearSocial()
      return true
    },
  }
}
export type Adoption = ReturnType<typeof createAdoption>
