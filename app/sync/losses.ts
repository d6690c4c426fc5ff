import type { Force, Loss, ServiceFailure } from '@bridge/status.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { hasOldCopies } from '../database/oldDiaries.ts'
import { hasParkedChanges } from '../database/parkedGoals.ts'
import type { DiaryCloud } from './diary/diaryCloud.ts'
import type { SyncEngine } from './engine.ts'
import { onlyHere } from './leftAccount.ts'
import * as settingsSync from './settingsSync.ts'
import { DIARY, DIARY_TABLES } from './syncedTables.ts'
import type { SyncCloud } from './transport.ts'

const MESSAGES: Readonly<Record<Loss, string>> = {
  diaryNotSynced:
    'Your diary is not saved to the cloud yet (no diary passphrase on this PC). Set one first, or remove anyway.',
  diaryUnchecked: 'The cloud may not hold all of your diary. Connect and try again, or remove it anyway.',
  unsynced: 'Some changes have not reached the cloud yet. Connect and try again, or remove them anyway.',
  oldCopies: 'Older copies of your data are on this PC alone. Keep them elsewhere, or remove them anyway.',
}

export const refusalFor = (loss: Loss): ServiceFailure => ({
  ok: false,
  error: { code: loss, message: MESSAGES[loss] },
})

/**
 * What removing this PC's data would take from its last place. Each look answers the first loss that the user has not
 * agreed to: who gives up one thing has not given up the others.
 */
export function createLosses({
  store,
  cloud,
  diary,
  engine,
  syncAnew,
}: {
  readonly store: DatabaseManager
  readonly cloud: SyncCloud
  readonly diary: DiaryCloud
  readonly engine: SyncEngine
  /** Runs a cycle that begins after the call; answers whether it ended well. */
  readonly syncAnew: () => Promise<boolean>
}) {
  const agreed = (force: Force, loss: Loss): boolean =>
    force === true || (Array.isArray(force) && force.includes(loss))
  const keepsDiary = (force: Force): boolean =>
    !agreed(force, 'diaryNotSynced') &&
    !agreed(force, 'diaryUnchecked') &&
    store._get(`SELECT 1 FROM ${DIARY} UNION SELECT 1 FROM stickers`) !== null
  const oldCopies = (force: Force): Loss | null =>
    !agreed(force, 'oldCopies') && hasOldCopies(store) ? 'oldCopies' : null
  const hasUnsent = (): boolean => engine.pending() > 0 || engine.owesUpload()

  /** A cycle may itself leave something to send. */
  async function sendAll(): Promise<boolean> {
    for (let tries = 0; tries < 2 && hasUnsent(); tries++) if (!(await syncAnew())) return false
    return !hasUnsent()
  }

  async function diaryLoss(userId: string): Promise<Loss | null> {
    const isHeld = async () => diary.ready(userId) && diary.checkCloudCopy(cloud).catch(() => false)
    if (await isHeld()) return null
    if (diary.ready(userId) && (await sendAll()) && (await isHeld())) return null
    return diary.ready(userId) ? 'diaryUnchecked' : 'diaryNotSynced'
  }

  return {
    /** Sends what it can first. */
    async ofSignedIn(userId: string, force: Force): Promise<Loss | null> {
      const loss = keepsDiary(force) ? await diaryLoss(userId) : null
      if (loss) return loss
      const isSent = agreed(force, 'unsynced') || ((await sendAll()) && !hasParkedChanges(store))
      return isSent ? oldCopies(force) : 'unsynced'
    },

    ofLeftAccount(force: Force): Loss | null {
      const tables = onlyHere(store)
      if (keepsDiary(force) && tables.some((table) => DIARY_TABLES.includes(table))) return 'diaryNotSynced'
      const hasChanges =
        tables.some((table) => !DIARY_TABLES.includes(table)) ||
        settingsSync.hasPending(store) ||
        hasParkedChanges(store)
      return hasChanges && !agreed(force, 'unsynced') ? 'unsynced' : oldCopies(force)
    },
  }
}
