/*
 * Keeps a JSON cache, a queue of actions to send and an outbox of changed shared rows as tables in
 * the local store, and holds no state beyond the engine it is given. DatabaseManager runs the
 * table script through `setupSocial` while it opens the store, ahead of the reads and writes here.
 * An action is pushed, listed oldest first, and then either deleted as done or kept with one more
 * try and its error. The outbox side works with SharedGoals, which looks up unsent deletions
 * before it writes backend rows and purges entries of goals it removes.
 */
import {
  deleteEntries,
  outboxEntries,
  pendingPerKey,
  type ChangeOp,
  type OutboxEntry,
  type PendingChange,
} from './outbox.ts'
import { GROVE_TABLES } from './schema.ts'
import type { StoreEngine } from './StoreEngine.ts'
import { SHARED_TABLES } from './tables.ts'

export type CacheEntry = { readonly value: unknown; readonly updatedAt: string }

export type QueuedAction = {
  readonly id: number
  readonly action: string
  /** Null when the stored text is damaged. */
  readonly payload: unknown
  readonly at: string
  readonly tries: number
  readonly lastError: string | null
}

/**
 * A result object rather than a bare value, because the stored text `null` is valid JSON and must
 * stay distinct from text that cannot be parsed.
 */
type Parsed = { readonly ok: true; readonly value: unknown } | { readonly ok: false }

function parse(text: string): Parsed {
  try {
    return { ok: true, value: JSON.parse(text) }
  } catch {
    return { ok: false }
  }
}

/**
 * Has to give the same text as `json_object('id', id)` in `requeueShared`, for example
 * `{"id":"abc"}`, since outbox rows are found by comparing `pk` as text.
 */
const rowKey = (id: unknown): string => JSON.stringify({ id })

/** Grove's bookkeeping on this PC: what was last read, what waits to be sent, which shared rows changed. */
export class GroveCache {
  constructor(private readonly store: StoreEngine) {}

  setupSocial(): void {
    this.store._exec(GROVE_TABLES)
  }

  socialCacheGet(key: string): CacheEntry | null {
    const row = this.store._get<{ value: string; updated_at: string }>(
      'SELECT value, updated_at FROM social_cache WHERE key = ?',
      [key],
    )
    // Damaged text is answered like a missing key, with null, so a caller reads it as a miss and
    // no error is thrown.
    const parsed = row && parse(row.value)
    return parsed?.ok ? { value: parsed.value, updatedAt: row?.updated_at ?? '' } : null
  }

  socialCacheSet(key: string, value: unknown): void {
    // `JSON.stringify(undefined)` gives no text, so undefined is stored as `null`; the key then
    // yields an entry whose value is null, not a miss.
    this.store._run('INSERT OR REPLACE INTO social_cache (key, value, updated_at) VALUES (?, ?, ?)', [
      key,
      JSON.stringify(value ?? null),
      this.store._isoNow(),
    ])
  }

  socialCacheDelete(key: string): void {
    this.store._run('DELETE FROM social_cache WHERE key = ?', [key])
  }

  socialCacheClear(): void {
    this.store._run('DELETE FROM social_cache')
  }

  socialQueueList(limit = 100): QueuedAction[] {
    type Stored = {
      id: number
      action: string
      payload: string
      at: string
      tries: number | null
      last_error: string | null
    }
    // A row with a damaged payload is still listed, so its id stays available for removing it.
    return this.store._all<Stored>('SELECT * FROM social_queue ORDER BY id LIMIT ?', [limit]).map((row) => {
      const payload = parse(row.payload)
      return {
        id: row.id,
        action: row.action,
        payload: payload.ok ? payload.value : null,
        at: row.at,
        tries: row.tries ?? 0,
        lastError: row.last_error || null,
      }
    })
  }

  socialQueuePush(action: string, payload: unknown): number {
    // Goes through `_all` although it writes, because `RETURNING` hands back the new id as a row.
    const [row] = this.store._all<{ id: number }>(
      'INSERT INTO social_queue (action, payload, at, tries) VALUES (?, ?, ?, 0) RETURNING id',
      [action, JSON.stringify(payload ?? null), this.store._isoNow()],
    )
    return row?.id ?? 0
  }

  socialQueueDone(id: number): void {
    this.store._run('DELETE FROM social_queue WHERE id = ?', [id])
  }

  socialQueueFail(id: number, error: unknown): void {
    // The action stays queued. `COALESCE` makes a missing count start at 0, so the first failure
    // gives 1; without an error the earlier message is cleared.
    this.store._run('UPDATE social_queue SET tries = COALESCE(tries, 0) + 1, last_error = ? WHERE id = ?', [
      error === undefined || error === null ? null : String(error),
      id,
    ])
  }

  socialQueueCount(): number {
    return this.count('social_queue')
  }

  getSharedOutbox(limit = 500): OutboxEntry[] {
    return outboxEntries(this.store, 'shared_outbox', limit)
  }

  sharedOutboxCount(): number {
    return this.count('shared_outbox')
  }

  /**
   * A table name cannot be a bound parameter, so it goes into the SQL text; the union type limits
   * it to these two.
   */
  private count(table: 'social_queue' | 'shared_outbox'): number {
    return this.store._get<{ count: number }>(`SELECT COUNT(*) AS count FROM ${table}`)?.count ?? 0
  }

  clearSharedOutbox(ids: readonly unknown[]): number {
    return deleteEntries(this.store, 'shared_outbox', ids)
  }

  sharedPending(): Map<string, PendingChange> {
    return pendingPerKey(outboxEntries(this.store, 'shared_outbox'))
  }

  /** Queues every row of one shared goal, or of all: changes made while Grove was signed out were not recorded. */
  requeueShared(itemId?: string | null): number {
    const at = this.store._isoNow()
    const op: ChangeOp = 'upsert'
    // One transaction over the shared tables, so either all of the rows are queued or none, all
    // with the same `at`. The result is the sum of the inserted entries.
    return this.store._transaction(() =>
      SHARED_TABLES.reduce(
        (sum, table) =>
          sum +
          this.store._run(
            `INSERT INTO shared_outbox (tbl, pk, op, at)
             SELECT '${table}', json_object('id', id), ?, ? FROM ${table}
             WHERE ${itemId ? 'shared_id = ?' : 'shared_id IS NOT NULL'} ORDER BY rowid`,
            itemId ? [op, at, itemId] : [op, at],
          ),
        0,
      ),
    )
  }

  /** Forgets the queued changes of rows that leave this PC. */
  _purgeSharedOutbox(idsByTable: Readonly<Record<string, readonly string[]>>): void {
    for (const [table, ids] of Object.entries(idsByTable)) {
      for (const id of ids) {
        this.store._run('DELETE FROM shared_outbox WHERE tbl = ? AND pk = ?', [table, rowKey(id)])
      }
    }
  }

  clearSocial(): number {
    // `substr` compares the seven characters of `social_` literally, whereas `LIKE` would take the
    // underscore as a wildcard. Other keys of `sync_state` stay, and so do the goal rows
    // themselves.
    return this.store._transaction(
      () =>
        this.store._run('DELETE FROM social_cache') +
        this.store._run('DELETE FROM social_queue') +
        this.store._run('DELETE FROM shared_outbox') +
        this.store._run(`DELETE FROM sync_state WHERE substr(key, 1, 7) = 'social_'`),
    )
  }
}
