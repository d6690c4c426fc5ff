import type { Row } from '@bridge/appBridge.ts'
import { isRecord } from '@bridge/isRecord.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { rowFromCloud } from './cloudValues.ts'
import { DIARY_TABLES, keyOf, keyText, textOf, type CloudRow, type CycleContext } from './syncedTables.ts'
import { hear } from './wholeValues.ts'

/** Few enough that the application never stands still for longer than a frame. */
const ROWS_AT_ONCE = 100

/**
 * Two PCs changed an entry in the same moment. The cloud cannot read it and keeps the one that came last, so that one
 * holds here too. (Of readable rows the cloud makes one the newer.)
 */
function saysElse(table: string, row: CloudRow, local: Row): boolean {
  if (!DIARY_TABLES.includes(table)) return false
  const theirs = rowFromCloud(row)
  return Object.entries(local).some(([column, value]) => column in theirs && theirs[column] !== value)
}

/** What a cloud row means for this PC; `pending` are the keys of the table's changes that still have to go up. */
export function decide(
  store: DatabaseManager,
  table: string,
  row: CloudRow,
  pending: ReadonlySet<string>,
): 'upsert' | 'delete' | null {
  // The local change goes up first, and the cloud keeps the newer one.
  if (pending.has(keyText(table, row))) return null
  const local = store.changes.getRow(table, keyOf(table, row) as Row)
  if (local?.['shared_id']) return null
  const theirs = textOf(row['updated_at'])
  const ours = textOf(local?.['updated_at'])
  if (row['deleted_at']) return local && ours <= theirs ? 'delete' : null
  if (!local || theirs > ours) return 'upsert'
  return theirs === ours && saysElse(table, row, local) ? 'upsert' : null
}

/** `failedAt` is the `synced_at` of the first row that this store refused. */
type Applied = { readonly changed: boolean; readonly failedAt: string | null }

/** Takes over what wins of a table's rows, a few at a time. Answers their `failedAt`. */
export async function applyRows(
  store: DatabaseManager,
  table: string,
  rows: readonly unknown[],
  context: CycleContext,
): Promise<Applied['failedAt']> {
  let firstFailure: string | null = null
  for (let from = 0; from < rows.length; from += ROWS_AT_ONCE) {
    if (from > 0) await context.pause?.()
    const { changed, failedAt } = applySome(store, table, rows.slice(from, from + ROWS_AT_ONCE), context)
    if (changed) context.onApplied?.(table)
    firstFailure ??= failedAt
  }
  return firstFailure
}

/** Nothing waits in here, so no write of the user's falls between the look at what is pending and the change. */
function applySome(
  store: DatabaseManager,
  table: string,
  rows: readonly unknown[],
  { codec }: CycleContext,
): Applied {
  const { changes } = store
  const pending = changes.pendingKeys(table)
  const upserts: CloudRow[] = []
  const deletes: CloudRow[] = []
  for (const row of rows) {
    if (!isRecord(row)) {
      console.warn(`[sync] skipped a malformed ${table} row from the cloud`)
      continue
    }
    hear(store, table, row, pending.has(keyText(table, row)))
    const isDelete = Boolean(row['deleted_at'])
    if (isDelete) changes.noteDeleted(table, keyText(table, row), textOf(row['updated_at']))
    const opened = codec && !isDelete ? codec.open(table, row) : row
    if (!opened) continue
    const may = codec?.gate(table, opened, isDelete) ?? true
    if (!may) continue
    const verdict = may === 'force' ? 'upsert' : decide(store, table, opened, pending)
    if (verdict === 'upsert') upserts.push(opened)
    if (verdict === 'delete') deletes.push(keyOf(table, opened))
  }
  if (upserts.length + deletes.length === 0) return { changed: false, failedAt: null }
  try {
    const { upserted, deleted } = changes.applyRemote(table, upserts.map(rowFromCloud), deletes)
    return { changed: upserted + deleted > 0, failedAt: null }
  } catch {
    return applyOneByOne(store, table, upserts, deletes)
  }
}

const LEDGER = 'reward_ledger'

/**
 * After old backups were restored on two PCs, two payments may stand under one number. All PCs keep the newer one; what
 * is then missing is paid again.
 */
function ledgerRivals(
  store: DatabaseManager,
  row: Row,
): { readonly isOldest: boolean; readonly ids: readonly Row[] } {
  const rivals = store._all<{ id: string; updated_at: string }>(
    `SELECT id, updated_at FROM ${LEDGER}
     WHERE device_id = ? AND id <> ? AND (seq = ? OR (source = ? AND source_id = ?))`,
    [row['device_id'], row['id'], row['seq'], row['source'], row['source_id']],
  )
  const place = (one: Readonly<Record<string, unknown>>) =>
    `${textOf(one['updated_at'])} ${textOf(one['id'])}`
  return {
    isOldest: rivals.some((rival) => place(rival) > place(row)),
    ids: rivals.map(({ id }) => ({ id })),
  }
}

/** One row that this store refuses must not keep the others away. */
function applyOneByOne(
  store: DatabaseManager,
  table: string,
  upserts: readonly CloudRow[],
  deletes: readonly CloudRow[],
): Applied {
  return store._silently(() => {
    let changed = store.changes.applyRemote(table, [], deletes).deleted > 0
    let failedAt: string | null = null
    for (const row of upserts) {
      try {
        const local = rowFromCloud(row)
        const rivals = table === LEDGER ? ledgerRivals(store, local) : null
        if (rivals?.isOldest) continue
        store.changes.applyRemote(table, [local], rivals?.ids)
        changed = true
      } catch (error) {
        failedAt ??= textOf(row['synced_at'])
        console.warn(`[sync] could not store a ${table} row:`, error instanceof Error ? error.message : error)
      }
    }
    return { changed, failedAt }
  })
}
