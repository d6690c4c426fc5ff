import { isRecord } from '@bridge/isRecord.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { listOf, readCursors } from './pull.ts'
import { isSkipped, keyText, textOf, type CycleContext } from './syncedTables.ts'
import type { Cursors, SyncCloud } from './transport.ts'
import { hear, partsOf, VALUE_TABLES } from './wholeValues.ts'

/**
 * Hears the account's copies of the whole values that are about to go up: those with a change waiting, or all of
 * `wholeTable`. The cursors stay: whatever else is new comes with the pull.
 */
export async function hearFirst(
  store: DatabaseManager,
  cloud: SyncCloud,
  context: CycleContext,
  wholeTable?: string,
): Promise<void> {
  function goingUp(table: string): readonly string[] {
    const pending = store.changes.pendingKeys(table)
    if (!wholeTable && pending.size === 0) return []
    const keys = store.changes
      .allRows(table)
      .flatMap((row) => (partsOf(table, row) ? [keyText(table, row)] : []))
    return wholeTable ? keys : keys.filter((key) => pending.has(key))
  }
  const tables = VALUE_TABLES.filter(
    (table) => !isSkipped(table, context) && (!wholeTable || table === wholeTable),
  )
  if (tables.every((table) => goingUp(table).length === 0)) return

  const cursors = readCursors(store)
  let since: Cursors = Object.fromEntries(tables.map((table) => [table, cursors[table] ?? null]))
  while (Object.keys(since).length > 0) {
    const answer = await cloud.pull(since)
    const further: Record<string, string | null> = {}
    for (const [table, cursor] of Object.entries(since)) {
      // Asked anew: something may have been changed while the answer was on its way.
      const keys = goingUp(table)
      const rows = listOf(answer[table]).filter(isRecord)
      for (const row of rows) if (keys.includes(keyText(table, row))) hear(store, table, row, true)
      if (listOf(answer['more']).includes(table))
        further[table] = textOf(rows.at(-1)?.['synced_at']) || cursor
    }
    since = further
  }
}
