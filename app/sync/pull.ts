import type { Row } from '@bridge/appBridge.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { rowFromCloud } from './cloudValues.ts'
import {
  DIARY_TABLES,
  keyOf,
  keyText,
  syncedTables,
  VAULT,
  type CloudRow,
  type CycleContext,
} from './syncedTables.ts'
import { keepState, parsedState } from './syncState.ts'
import { PAGE, type Cursors, type SyncCloud } from './transport.ts'

/** A stored cursor lies this far back, so that a row which the cloud finished late is not missed. */
export const OVERLAP_MS = 2000
/** What a longer pull leaves over comes with the next cycle. */
const MOST_CALLS = 200

export const readCursors = (store: DatabaseManager): Cursors => parsedState<Cursors>(store, 'last_pull') ?? {}
export const writeCursors = (store: DatabaseManager, cursors: Cursors): void =>
  keepState(store, 'last_pull', cursors)

export function movedBack(stamp: string): string {
  const time = Date.parse(stamp)
  return Number.isNaN(time) ? stamp : new Date(time - OVERLAP_MS).toISOString()
}

const textOf = (value: unknown): string => (typeof value === 'string' ? value : '')
const isRow = (value: unknown): value is CloudRow =>
  typeof value === 'object' && value !== null && !Array.isArray(value)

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

type Applied = { readonly changed: boolean; readonly failedAt: string | null }

/** Takes over what wins of a table's rows. Nothing waits in here, so no write of the user's falls in between. */
function applyRows(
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
    if (!isRow(row)) {
      console.warn(`[sync] skipped a malformed ${table} row from the cloud`)
      continue
    }
    const isDelete = Boolean(row['deleted_at'])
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
        store.changes.applyRemote(table, [rowFromCloud(row)])
        changed = true
      } catch (error) {
        failedAt ??= textOf(row['synced_at'])
        console.warn(`[sync] could not store a ${table} row:`, error instanceof Error ? error.message : error)
      }
    }
    return { changed, failedAt }
  })
}

/** From which stamp a full page goes on: rows that share the last stamp are fetched again rather than skipped. */
const nextStamp = (stamps: readonly string[]): string => {
  const last = stamps.at(-1) ?? ''
  return stamps.findLast((stamp) => stamp !== last) ?? last
}

/**
 * Brings the cloud's changes to this PC. It remembers between cycles how new the newest row of a table was: once the
 * overlap behind it has been read again, the cursor moves up to it, and a cycle with nothing new fetches nothing.
 */
export function createPull(store: DatabaseManager) {
  const newest = new Map<string, { readonly stamp: string; readonly seenAt: number }>()

  /** The cursor to store after a table's last page. */
  function restingCursor(table: string, stamp: string, askedAt: number): string {
    const seen = newest.get(table)
    if (seen?.stamp !== stamp) newest.set(table, { stamp, seenAt: performance.now() })
    else if (askedAt - seen.seenAt >= OVERLAP_MS) return stamp
    return movedBack(stamp)
  }

  /** Answers the tables whose local rows have changed. */
  return async function pullAll(cloud: SyncCloud, context: CycleContext): Promise<readonly string[]> {
    const live: Record<string, string | null> = { ...readCursors(store) }
    const changed = new Set<string>()
    /** By table, the stamp of the first row that could not be stored: the next cycle asks for it again. */
    const failed = new Map<string, string>()
    let tables = syncedTables(context).map(({ name }) => name)

    const apply = (table: string, rows: readonly unknown[]) => {
      const { changed: isChanged, failedAt } = applyRows(store, table, rows, context)
      if (isChanged) changed.add(table)
      if (failedAt !== null && !failed.has(table)) failed.set(table, failedAt)
    }

    for (let call = 0; call < MOST_CALLS && tables.length > 0; call++) {
      const askedAt = performance.now()
      const answer = await cloud.pull(Object.fromEntries(tables.map((table) => [table, live[table] ?? null])))
      // A long answer is cut off; these tables go on behind their last row, however few came.
      const cutOff: readonly unknown[] = Array.isArray(answer['more']) ? answer['more'] : []
      const stored: Record<string, string> = {}
      const unfinished: string[] = []
      let vaultDeletes: readonly unknown[] = []

      for (const table of tables) {
        const given = answer[table]
        const rows: readonly unknown[] = Array.isArray(given) ? given : []
        if (cutOff.includes(table)) unfinished.push(table)
        if (rows.length === 0) continue
        if (table === VAULT) {
          // A vault must not go before the entries that it opens have been read.
          vaultDeletes = rows.filter((row) => isRow(row) && row['deleted_at'])
          apply(
            table,
            rows.filter((row) => !vaultDeletes.includes(row)),
          )
        } else apply(table, rows)
        await context.pause?.()

        const stamps = rows.map((row) => (isRow(row) ? textOf(row['synced_at']) : '')).filter(Boolean)
        const last = stamps.at(-1)
        if (!last) continue
        const isFull = rows.length >= PAGE && !cutOff.includes(table)
        if (isFull) unfinished.push(table)
        const next = isFull ? nextStamp(stamps) : last
        live[table] = next
        const held = failed.get(table)
        if (held !== undefined) stored[table] = movedBack(held)
        else
          stored[table] = unfinished.includes(table) ? movedBack(next) : restingCursor(table, last, askedAt)
      }
      if (vaultDeletes.length > 0) apply(VAULT, vaultDeletes)
      advance(store, stored)
      tables = unfinished
    }
    return [...changed]
  }
}

/** Cursors never move back. */
function advance(store: DatabaseManager, stored: Readonly<Record<string, string>>): void {
  const before = readCursors(store)
  const ahead = Object.entries(stored).filter(([table, stamp]) => stamp > (before[table] ?? ''))
  if (ahead.length > 0) writeCursors(store, { ...before, ...Object.fromEntries(ahead) })
}
