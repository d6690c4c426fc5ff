import { readStoredJson, writeStored } from './pageStorage.ts'
import { createSyncedStore } from './syncedStore.ts'

/** The one store of this page. */
export const syncedStore = createSyncedStore()
if (typeof window !== 'undefined') syncedStore.start()

/** A JSON value of page storage, whether or not it is synced. The caller checks its shape. */
export function readSyncedJson(key: string, fallback: unknown): unknown {
  if (syncedStore.has(key)) return syncedStore.get(key, fallback)
  const stored = readStoredJson(key)
  return stored === undefined ? fallback : stored
}

export function writeSyncedJson(key: string, value: unknown, defaultValue?: unknown): void {
  if (syncedStore.has(key)) syncedStore.set(key, value, defaultValue)
  else writeStored(key, JSON.stringify(value))
}
