import { isRecord } from '@bridge/isRecord.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import { applyRows } from './applyRows.ts'
import { syncedTables, textOf, type CycleContext } from './syncedTables.ts'
import { keepState, parsedState } from './syncState.ts'
import { PAGE, SMALL_PAGE, type Cursors, type SyncCloud } from './transport.ts'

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
  let page = PAGE

  /** The cursor to store after a table's last page. */
  function restingCursor(table: string, stamp: string, askedAt: number): string {
    const seen = newest.get(table)
    if (seen?.stamp !== stamp) newest.set(table, { stamp, seenAt: performance.now() })
    else if (askedAt - seen.seenAt >= OVERLAP_MS) return stamp
    return movedBack(stamp)
  }

  /** What was too much for the line is asked for in smaller pieces, which grow again while they arrive. */
  async function ask(cloud: SyncCloud, since: Cursors) {
    const asked = page
    page = SMALL_PAGE
    const answer = await cloud.pull(since, asked)
    page = Math.min(PAGE, asked * 2)
    return { answer, asked }
  }

  /** Answers whether everything has come. */
  return async function pullAll(cloud: SyncCloud, context: CycleContext): Promise<boolean> {
    const live: Record<string, string | null> = { ...readCursors(store) }
    /** By table, the stamp of the first row that could not be stored: the next cycle asks for it again. */
    const failed = new Map<string, string>()

    let tables = syncedTables(context).map(({ name }) => name)
    for (let call = 0; call < MOST_CALLS && tables.length > 0; call++) {
      const askedAt = performance.now()
      const since = Object.fromEntries(tables.map((table) => [table, live[table] ?? null]))
      const { answer, asked } = await ask(cloud, since)
      const stored: Record<string, string> = {}
      const unfinished: string[] = []
      for (const table of tables) {
        const rows = listOf(answer[table])
        const failedAt = await applyRows(store, table, rows, context)
        if (failedAt !== null && !failed.has(table)) failed.set(table, failedAt)
        const stamps = rows.map((row) => (isRecord(row) ? textOf(row['synced_at']) : '')).filter(Boolean)
        // A long answer is cut off; its tables go on behind their last row, however few came.
        const isCutOff = listOf(answer['more']).includes(table)
        const isFull = rows.length >= asked && stamps.length > 0
        if (isCutOff || isFull) unfinished.push(table)
        const next = isFull && !isCutOff ? nextStamp(stamps) : stamps.at(-1)
        if (next === undefined) continue
        live[table] = next
        const held = failed.get(table)
        stored[table] =
          held === undefined && !unfinished.includes(table)
            ? restingCursor(table, next, askedAt)
            : movedBack(held ?? next)
      }
      advance(store, stored)
      tables = unfinished
    }
    return tables.length === 0
  }
}

export const listOf = (value: unknown): readonly unknown[] => (Array.isArray(value) ? value : [])

/** Cursors never move back. */
function advance(store: DatabaseManager, stored: Readonly<Record<string, string>>): void {
  const before = readCursors(store)
  const ahead = Object.entries(stored).filter(([table, stamp]) => stamp > (before[table] ?? ''))
  if (ahead.length > 0) writeCursors(store, { ...before, ...Object.fromEntries(ahead) })
}
