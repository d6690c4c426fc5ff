import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { SYNC_TABLES } from '../database/tables.ts'
import { keepState, parsedState } from './syncState.ts'

/**
 * The cloud of an account that has left cannot be asked what it holds, and while nobody is signed in no change is
 * recorded. So a sign-out notes how the tables stood that had gone up whole: what still stands so is in that cloud.
 */
const KEY = 'left_in_cloud'

type Digests = Readonly<Record<string, string>>

/** `sent` are the tables that have gone up whole. */
export function noteLeftInCloud(store: DatabaseManager, sent: readonly string[]): void {
  const waiting = store.changes.pendingCounts().map(({ tbl }) => tbl)
  const held = sent.filter((table) => !waiting.includes(table))
  keepState(store, KEY, Object.fromEntries(held.map((table) => [table, store.changes.digest(table)])))
}

export const forgetLeftInCloud = (store: DatabaseManager): void => keepState(store, KEY, null)

/** The tables with rows of which this PC does not know that the cloud of its last account has them. */
export function onlyHere(store: DatabaseManager): readonly string[] {
  const held = parsedState<Digests>(store, KEY) ?? {}
  return SYNC_TABLES.map(({ name }) => name).filter((table) => {
    const digest = store.changes.digest(table)
    return digest !== '' && digest !== held[table]
  })
}
