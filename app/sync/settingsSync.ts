import type { SettingsPayload } from '@bridge/status.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { soundJson } from './cloudValues.ts'
import type { CloudRow } from './syncedTables.ts'
import { keepState, parsedState } from './syncState.ts'
import type { SyncCloud } from './transport.ts'

const TABLE = 'user_settings'

type Pending = { readonly data: object; readonly at: string }

const pendingSettings = (store: DatabaseManager): Pending | null =>
  parsedState<Pending>(store, 'settings_pending')

export const hasPending = (store: DatabaseManager): boolean => pendingSettings(store) !== null

/** Takes the user's settings for the next cycle; false when they are not newer than those taken before. */
export function queue(store: DatabaseManager, data: unknown, at: unknown): boolean {
  if (typeof data !== 'object' || data === null || typeof at !== 'string') return false
  if (at <= (store.getSyncState('settings_last_at') ?? '')) return false
  store._transaction(() => {
    store.setSyncState('settings_last_at', at)
    store.setSyncState('settings_pending', JSON.stringify({ data, at }))
  })
  return true
}

/** Answers how many payloads went up: one or none. */
export async function pushStep(store: DatabaseManager, cloud: SyncCloud): Promise<number> {
  const pending = pendingSettings(store)
  if (!pending) return 0
  await cloud.pushSettings(soundJson(pending.data), pending.at)
  // Newer ones may have come meanwhile.
  if (pendingSettings(store)?.at === pending.at) store.setSyncState('settings_pending', null)
  return 1
}

/** Whether newer settings have come from the cloud. */
export async function pullStep(store: DatabaseManager, cloud: SyncCloud): Promise<boolean> {
  const answer = await cloud.pull({ [TABLE]: store.getSyncState('settings_cursor') }, 1)
  const rows = answer[TABLE]
  const row = (Array.isArray(rows) ? rows[0] : undefined) as CloudRow | undefined
  if (!row) return false
  keepState(store, 'settings_cursor', String(row['synced_at'] ?? ''))
  const data = row['data']
  if (row['deleted_at'] || typeof data !== 'object' || data === null) return false
  const updatedAt = String(row['updated_at'] ?? '')
  if ((remote(store)?.updatedAt ?? '') >= updatedAt) return false
  store.setSyncState('settings_remote', JSON.stringify({ data, updatedAt }))
  return true
}

/** The newest settings that came from the cloud. */
export const remote = (store: DatabaseManager): SettingsPayload | null =>
  parsedState<SettingsPayload>(store, 'settings_remote')

/** Before another account begins here. */
export function forget(store: DatabaseManager): void {
  for (const key of ['settings_pending', 'settings_last_at', 'settings_cursor', 'settings_remote'])
    keepState(store, key, null)
}
