import { keepSpareRoom, readStoredJson, writeStored } from './pageStorage.ts'
import { createSyncedStore } from './syncedStore.ts'

/** The one store of this page. */
export const syncedStore = createSyncedStore()
if (typeof window !== 'undefined') {
  keepSpareRoom()
  syncedStore.start()
}

/** A JSON value of page storage, whether or not it is synced. The caller checks its shape. */
export function readSyncedJson(key: string, fallback: unknown): unknown {
  if (syncedStore.has(key)) return syncedStore.get(key, fallback)
  const stored = readStoredJson(key)
  return stored === undefined ? fallback : stored
}

/** False when page storage is full and the old value stays. */
export function writeSyncedJson(key: string, value: unknown, defaultValue?: unknown): boolean {
  if (syncedStore.has(key)) return syncedStore.set(key, value, defaultValue)
  return writeStored(key, JSON.stringify(value))
}
