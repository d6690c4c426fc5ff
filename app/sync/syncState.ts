import type { DatabaseManager } from '../database/DatabaseManager.ts'

/** Null when nobody can read it. */
export function parsed(text: string | null): unknown {
  try {
    return JSON.parse(text ?? 'null')
  } catch {
    return null
  }
}

/** What sync keeps in the store under a key. */
export const parsedState = <T>(store: DatabaseManager, key: string): T | null =>
  parsed(store.getSyncState(key)) as T | null

/** Writes only what is new: a cycle with nothing to do leaves the disk alone. */
export function keepState(store: DatabaseManager, key: string, value: unknown): void {
  const text = typeof value === 'string' || value === null ? value : JSON.stringify(value)
  if (store.getSyncState(key) !== text) store.setSyncState(key, text)
}
