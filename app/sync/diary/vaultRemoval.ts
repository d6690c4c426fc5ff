import type { DatabaseManager } from '../../database/DatabaseManager.ts'
import type { PendingChange } from '../../database/outbox.ts'
import { decide } from '../applyRows.ts'
import { rowFromCloud, rowToCloud } from '../cloudValues.ts'
import { DIARY, keyOf, keyText, VAULT, type CloudRow, type DiaryCodec } from '../syncedTables.ts'
import type { SyncCloud } from '../transport.ts'
import { hasLockedEntries } from './vaults.ts'

/**
 * Wherever a locked entry is, its vault is too. Only after a whole pull does a PC know whether one is left anywhere, so
 * a vault's delete travels, in either direction, after everything else, and so does a vault that replaces the cloud's.
 * Where an entry is still locked, the PIN stays.
 */

/** The delete of the cloud's vault that waits in this PC's outbox. */
export function waitingRemoval(store: DatabaseManager, vault: CloudRow): PendingChange | undefined {
  if (store.changes.getRow(VAULT, { id: String(vault['id']) })) return undefined
  return store.changes.pendingMap().get(`${VAULT}|${keyText(VAULT, vault)}`)
}

/** `vault` is the cloud's, opened, or its tombstone. Answers whether this PC's vault has come or gone. */
export async function settleRemoval(
  store: DatabaseManager,
  cloud: SyncCloud,
  vault: CloudRow,
): Promise<boolean> {
  return vault['deleted_at'] ? removedElsewhere(store, vault) : removedHere(store, cloud, vault)
}

function removedElsewhere(store: DatabaseManager, tombstone: CloudRow): boolean {
  const { changes } = store
  if (decide(store, VAULT, tombstone, changes.pendingKeys(VAULT)) !== 'delete') return false
  if (!hasLockedEntries(store)) return changes.applyRemote(VAULT, [], [keyOf(VAULT, tombstone)]).deleted > 0
  // Newer than its delete, it goes up again.
  store._run(`UPDATE ${VAULT} SET updated_at = strftime('%Y-%m-%dT%H:%M:%fZ', ?, '+0.001 seconds')`, [
    tombstone['updated_at'],
  ])
  return false
}

async function removedHere(store: DatabaseManager, cloud: SyncCloud, vault: CloudRow): Promise<boolean> {
  const { changes } = store
  const removal = waitingRemoval(store, vault)
  if (!removal) return false
  if (hasLockedEntries(store)) {
    store._transaction(() => {
      changes.clearOutbox(removal.ids)
      changes.applyRemote(VAULT, [rowFromCloud(vault)])
    })
    return true
  }
  // An entry that has not gone up may still stand locked in the cloud.
  if (changes.pendingKeys(DIARY).size > 0) return false
  await cloud.del(VAULT, [removal.pk], removal.at)
  changes.clearOutbox(removal.ids)
  return false
}

/** The user has turned the PIN off and on again: the new vault takes the place of the one that the cloud still holds. */
export async function sendReplacement(
  store: DatabaseManager,
  cloud: SyncCloud,
  codec: DiaryCodec,
): Promise<void> {
  const { changes } = store
  if (changes.pendingKeys(DIARY).size > 0) return
  const [vault] = changes.allRows(VAULT)
  if (!vault) return
  const waiting = changes.pendingMap().get(`${VAULT}|${keyText(VAULT, vault)}`)
  await cloud.push(VAULT, [rowToCloud(VAULT, codec.seal(VAULT, vault))])
  changes.clearOutbox(waiting?.ids ?? [])
}
