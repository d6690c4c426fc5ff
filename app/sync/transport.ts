import type { SupabaseClient } from '@supabase/supabase-js'
import { mapCloudError, SyncError } from './SyncError.ts'
import { DIARY_TABLES, type CloudRow } from './syncedTables.ts'

/** By table, the `synced_at` after which rows are wanted; null asks for all. */
export type Cursors = Readonly<Record<string, string | null>>
/** By table, its rows, oldest `synced_at` first. What a server answers is checked where it is read. */
export type PullAnswer = Readonly<Record<string, unknown>>

/** What sync asks of the cloud. Every operation fails with a `SyncError` and nothing else. */
export type SyncCloud = {
  readonly pull: (since: Cursors, limit?: number) => Promise<PullAnswer>
  /** Answers how many rows were written: the cloud keeps the newer one of each key. */
  readonly push: (table: string, rows: readonly CloudRow[]) => Promise<number>
  readonly del: (table: string, keys: readonly CloudRow[], at: string) => Promise<number>
  readonly pushSettings: (data: object, at: string) => Promise<number>
  /** Removes the account's rows for good, without a trace that other PCs could pull. */
  readonly purge: (table: string, column?: string, value?: string) => Promise<void>
}

/** The most rows of each table in an answer. */
export const PAGE = 500
/** After an answer that did not arrive. No fewer: rows that were sent together share a stamp, and a page goes on behind it. */
export const SMALL_PAGE = 64

/** Columns that a cloud may lack whose migrations have not run: they then stay on this PC, and the rest syncs. */
const NEW_COLUMNS: Readonly<Record<string, readonly string[]>> = {
  goals: ['cover', 'cover_pos'],
  habits: ['shared_habit_id'],
}

const PURGEABLE: readonly string[] = [...DIARY_TABLES, 'app_meta']

const names = (text: string, word: string): boolean => new RegExp(`\\b${word}\\b`, 'i').test(text)

const without = (columns: readonly string[], row: CloudRow): CloudRow =>
  Object.fromEntries(Object.entries(row).filter(([column]) => !columns.includes(column)))

type Reply = {
  readonly data: unknown
  readonly error: { readonly message?: string; readonly code?: string; readonly details?: string } | null
  readonly status: number
}

/** The client tells the status beside the error, not in it. */
export async function answered(request: PromiseLike<Reply>): Promise<unknown> {
  let reply: Reply
  try {
    reply = await request
  } catch (thrown) {
    throw mapCloudError(thrown)
  }
  const { data, error, status } = reply
  if (error) throw mapCloudError({ message: error.message, code: error.code, details: error.details, status })
  return data
}

/** The only code of sync that talks to the hosted project. */
export function createTransport(getClient: () => SupabaseClient | null | undefined): SyncCloud {
  /** Tables whose new columns this cloud has refused since the start. */
  const behind = new Set<string>()

  function signedIn(): SupabaseClient {
    const client = getClient()
    if (!client) throw new SyncError('auth', 'Not signed in.')
    return client
  }
  const call = async (procedure: string, args: object): Promise<unknown> =>
    answered(signedIn().rpc(procedure, args))

  return {
    pull: async (since, limit = PAGE) =>
      ((await call('sync_pull', { since, lim: limit })) ?? {}) as PullAnswer,

    push: async (table, rows) => {
      const columns = NEW_COLUMNS[table] ?? []
      const send = async () => {
        const sent = behind.has(table) ? rows.map((row) => without(columns, row)) : rows
        return Number((await call('sync_push', { tbl: table, rows: sent })) ?? 0)
      }
      try {
        return await send()
      } catch (error) {
        const isBehind =
          error instanceof SyncError &&
          !behind.has(table) &&
          columns.some((column) => names(error.raw, column))
        if (!isBehind) throw error
        behind.add(table)
        return send()
      }
    },

    del: async (table, keys, at) => Number((await call('sync_delete', { tbl: table, keys, at })) ?? 0),

    pushSettings: async (data, at) => Number((await call('sync_push_settings', { d: data, at })) ?? 0),

    purge: async (table, column, value) => {
      if (!PURGEABLE.includes(table) || (table === 'app_meta' && !column))
        throw new SyncError('other', `Cannot purge ${table}.`)
      const rows = signedIn().from(table).delete()
      await answered(column ? rows.eq(column, value ?? null) : rows.not('id', 'is', null))
    },
  }
}
