import type { Row } from '@bridge/appBridge.ts'
import type { OutboxEntry } from './outbox.ts'
import { releaseSharedSteps, takeOwnAside } from './ownOfGoals.ts'
import { forgetPageValues } from './pageValues.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { SHARED_TABLES, type SharedTable } from './tables.ts'

/** The keys begin with it: one for each account that has left. */
const KEY = 'parked_shared'

type Parked = {
  readonly userId: string
  readonly rows: Readonly<Record<SharedTable, readonly Row[]>>
  readonly outbox: readonly OutboxEntry[]
}

/**
 * Shared goals leave the screens with the session. What the cloud cannot bring back (what is mine alone, what was not
 * sent, a goal that has ended) waits here, out of the goal tables, for the same account.
 */
export function parkSharedGoals(store: StoreEngine, userId: string): void {
  const rows = Object.fromEntries(
    SHARED_TABLES.map((table) => [table, store._all(`SELECT * FROM ${table} WHERE shared_id IS NOT NULL`)]),
  )
  const outbox = store._all<OutboxEntry>('SELECT id, tbl, pk, op, at FROM shared_outbox ORDER BY id')
  if (rows['goals']?.length) store.setSyncState(`${KEY}:${userId}`, JSON.stringify({ userId, rows, outbox }))
}

const allParked = (store: StoreEngine) =>
  store
    ._all<{ key: string; value: string }>(
      'SELECT key, value FROM sync_state WHERE key GLOB ? AND value IS NOT NULL',
      [`${KEY}*`],
    )
    .map(({ key, value }) => ({ key, ...(JSON.parse(value) as Parked) }))

export const parkedGoalIds = (store: StoreEngine): string[] =>
  allParked(store).flatMap(({ rows }) => rows.goals.map(({ id }) => String(id)))

export const hasParkedChanges = (store: StoreEngine): boolean =>
  allParked(store).some(({ outbox }) => outbox.length > 0)

/** Brings them back for their account; those of another go on waiting. Answers whether any came back. */
export function unparkSharedGoals(store: StoreEngine, userId: string): boolean {
  const parked = allParked(store).find((one) => one.userId === userId)
  if (!parked) return false
  store._silently(() => {
    store.setSyncState(parked.key, null)
    for (const table of SHARED_TABLES)
      for (const row of parked.rows[table])
        if (!store._get(`SELECT id FROM ${table} WHERE id = ?`, [row['id']])) store._insertRow(table, row)
    for (const { tbl, pk, op, at } of parked.outbox) store._insertRow('shared_outbox', { tbl, pk, op, at })
    releaseSharedSteps(store)
  })
  return true
}

/** For a PC from which the account's data are removed: what a restore has left is the person's, too. */
export function forgetParkedGoals(store: StoreEngine): void {
  forgetPageValues(store)
  store._run('DELETE FROM sync_state WHERE key GLOB ?', [`${KEY}*`])
  takeOwnAside(store, () => true)
}
