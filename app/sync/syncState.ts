import type { DatabaseManager } from '../database/DatabaseManager.ts'

/** What sync keeps in the store under a key, or null when nobody can read it. */
export function parsedState<T>(store: DatabaseManager, key: string): T | null {
  try {
    return JSON.parse(store.getSyncState(key) ?? 'null') as T | null
  } catch {
    return null
  }
}

/** Writes only what is new: a cycle with nothing to do leaves the disk alone. */
export function keepState(store: DatabaseManager, key: string, value: unknown): void {
  const text = typeof value === 'string' || value === null ? value : JSON.stringify(value)
  if (store.getSyncState(key) !== text) store.setSyncState(key, text)
}
