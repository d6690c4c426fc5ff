import type { Row } from '@bridge/appBridge.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import type { PendingChange } from '../database/outbox.ts'
import { rowToCloud } from './cloudValues.ts'
import { SyncError } from './SyncError.ts'
import { isSkipped, keyOf, type CloudRow, type CycleContext } from './syncedTables.ts'
import type { SyncCloud } from './transport.ts'

/** The most rows, or keys of deleted rows, in one call. */
export const BATCH = 200
/** Notes with pictures make long rows: a call ends early once it is this long. */
const BATCH_CHARACTERS = 2_000_000

export type Sent = {
  readonly count: number
  /** The cloud refuses a row for what it holds. The row stays queued, and everything else has gone up. */
  readonly refusal: SyncError | null
}

/** `ids` are the outbox entries that the row settles. */
type Outgoing = { readonly row: CloudRow; readonly ids: readonly number[] }

/** The changes that this cycle may send, in the order in which their rows first changed. */
export const pendingEntries = (store: DatabaseManager, context: CycleContext): PendingChange[] =>
  [...store.changes.pendingMap().values()].filter(({ tbl }) => !isSkipped(tbl, context))

export const outRow = (table: string, row: Row, { codec }: CycleContext): CloudRow =>
  rowToCloud(table, codec ? codec.seal(table, row) : row)

const charactersOf = ({ row }: Outgoing): number =>
  Object.values(row).reduce<number>((sum, value) => sum + (typeof value === 'string' ? value.length : 8), 0)

/** Reads as it goes: rows are taken from the store only when their slice is due. */
function* slicesOf<T>(items: Iterable<T>, characters: (item: T) => number = () => 0): Generator<T[]> {
  let slice: T[] = []
  let length = 0
  for (const item of items) {
    const more = characters(item)
    if (slice.length === BATCH || (slice.length > 0 && length + more > BATCH_CHARACTERS)) {
      yield slice
      slice = []
      length = 0
    }
    slice.push(item)
    length += more
  }
  if (slice.length > 0) yield slice
}

/** PostgreSQL's classes of errors that come from the values themselves: sending them again changes nothing. */
const isRefusedData = (error: unknown): error is SyncError =>
  error instanceof SyncError && error.code === 'other' && /^2[23]/.test(error.backendCode)

type Parcel = {
  readonly cloud: SyncCloud
  readonly table: string
  readonly accepted: (rows: readonly Outgoing[]) => void
  readonly refused: (row: Outgoing, error: SyncError) => void
}

/** Halves a call that the cloud refuses for its data until the bad row stands alone. */
async function deliver(parcel: Parcel, rows: readonly Outgoing[]): Promise<void> {
  try {
    await parcel.cloud.push(
      parcel.table,
      rows.map(({ row }) => row),
    )
  } catch (error) {
    if (!isRefusedData(error)) throw error
    const [only, ...others] = rows
    if (only && others.length === 0) return parcel.refused(only, error)
    const middle = Math.ceil(rows.length / 2)
    await deliver(parcel, rows.slice(0, middle))
    return deliver(parcel, rows.slice(middle))
  }
  parcel.accepted(rows)
}

function grouped<T>(items: readonly T[], keyOfItem: (item: T) => string): Map<string, T[]> {
  const groups = new Map<string, T[]>()
  for (const item of items) {
    const key = keyOfItem(item)
    const group = groups.get(key)
    if (group) group.push(item)
    else groups.set(key, [item])
  }
  return groups
}

/** Sends what the outbox holds. Entries go as soon as the cloud has taken the call that carried them. */
export async function pushOutbox(
  store: DatabaseManager,
  cloud: SyncCloud,
  context: CycleContext,
): Promise<Sent> {
  const { changes } = store
  const personalRow = ({ tbl, pk }: PendingChange) => {
    const row = changes.getRow(tbl, pk)
    return row?.['shared_id'] ? null : row
  }
  // A deleted row may have come back while sync was off.
  const isDelete = (change: PendingChange) => change.op === 'delete' && !personalRow(change)
  const entries = pendingEntries(store, context)
  const deletes = new Set(entries.filter(isDelete))

  let count = 0
  let refusal: SyncError | null = null
  const settle = (sent: readonly { readonly ids: readonly number[] }[]) => {
    changes.clearOutbox(sent.flatMap(({ ids }) => ids))
    count += sent.length
  }

  /** Rows that turned shared, or are gone without a delete: there is nothing to send of them. */
  const nothingToSend: number[] = []
  function* outgoing(group: readonly PendingChange[]): Generator<Outgoing> {
    for (const change of group) {
      const row = personalRow(change)
      if (row) yield { row: outRow(change.tbl, row, context), ids: change.ids }
      else nothingToSend.push(...change.ids)
    }
  }
  const upserts = entries.filter((change) => !deletes.has(change))
  for (const [table, group] of grouped(upserts, ({ tbl }) => tbl)) {
    const refused = (_row: Outgoing, error: SyncError) => (refusal ??= error)
    for (const rows of slicesOf(outgoing(group), charactersOf))
      await deliver({ cloud, table, accepted: settle, refused }, rows)
  }

  for (const group of grouped([...deletes], ({ tbl, at }) => `${at} ${tbl}`).values()) {
    for (const slice of slicesOf(group)) {
      const { tbl, at } = slice[0]!
      await cloud.del(
        tbl,
        slice.map(({ pk }) => rowToCloud(tbl, pk)),
        at,
      )
      settle(slice)
    }
  }
  if (nothingToSend.length > 0) changes.clearOutbox(nothingToSend)
  return { count, refusal }
}

/** Sends a whole table. What the cloud refuses of it is queued, as a change would be. */
export async function pushAll(
  store: DatabaseManager,
  cloud: SyncCloud,
  table: string,
  context: CycleContext,
): Promise<Sent> {
  let count = 0
  let refusal: SyncError | null = null
  function* outgoing(): Generator<Outgoing> {
    for (const row of store.changes.eachRow(table)) yield { row: outRow(table, row, context), ids: [] }
  }
  const refused = ({ row }: Outgoing, error: SyncError) => {
    store.changes.queue(table, keyOf(table, row))
    refusal ??= error
  }
  const accepted = (rows: readonly Outgoing[]) => void (count += rows.length)
  for (const rows of slicesOf(outgoing(), charactersOf))
    await deliver({ cloud, table, accepted, refused }, rows)
  return { count, refusal }
}
