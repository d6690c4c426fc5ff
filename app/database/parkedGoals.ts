import type { Row } from '@bridge/appBridge.ts'
import type { OutboxEntry } from './outbox.ts'
import { releaseSharedSteps, takeOwnAside } from './ownOfGoals.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { SHARED_TABLES, type SharedTable } from './tables.ts'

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
  if (rows['goals']?.length) store.setSyncState(KEY, JSON.stringify({ userId, rows, outbox }))
}

/** Brings them back for their account and forgets those of another; answers whether any came back. */
export function unparkSharedGoals(store: StoreEngine, userId: string): boolean {
  const text = store.getSyncState(KEY)
  if (!text) return false
  const parked = JSON.parse(text) as Parked
  const isOurs = parked.userId === userId
  store._silently(() => {
    store.setSyncState(KEY, null)
    if (!isOurs) return
    for (const table of SHARED_TABLES)
      for (const row of parked.rows[table])
        if (!store._get(`SELECT id FROM ${table} WHERE id = ?`, [row['id']])) store._insertRow(table, row)
    for (const { tbl, pk, op, at } of parked.outbox) store._insertRow('shared_outbox', { tbl, pk, op, at })
    releaseSharedSteps(store)
  })
  return isOurs
}

/** For a PC from which the account's data are removed. */
export function forgetParkedGoals(store: StoreEngine): void {
  store.setSyncState(KEY, null)
  takeOwnAside(store, () => true)
}
