import type { Row } from '@bridge/appBridge.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import type { PendingChange } from '../database/outbox.ts'
import { rowToCloud } from './cloudValues.ts'
import { charactersOf, deliver, SetAside, type Outgoing, type Parcel } from './delivery.ts'
import { isSkipped, keyOf, type CloudRow, type CycleContext } from './syncedTables.ts'
import type { SyncCloud } from './transport.ts'

/** The most rows, or keys of deleted rows, in one call. */
export const BATCH = 200
/** Notes with pictures make long rows: a call ends early once it is this long. */
const BATCH_CHARACTERS = 2_000_000
/** The same for rows that have failed before: a long one goes alone. */
const CAREFUL_CHARACTERS = 200_000

/** The changes that this cycle may send, in the order in which their rows first changed. */
export const pendingEntries = (store: DatabaseManager, context: CycleContext): PendingChange[] =>
  [...store.changes.pendingMap().values()].filter(({ tbl }) => !isSkipped(tbl, context))

export const outRow = (table: string, row: Row, { codec }: CycleContext): CloudRow =>
  rowToCloud(table, codec ? codec.seal(table, row) : row)

/** Reads as it goes: rows are taken from the store only when their slice is due. */
function* slicesOf<T>(
  items: Iterable<T>,
  characters: (item: T) => number = () => 0,
  isOver = (rows: number, length: number) => rows > BATCH || length > BATCH_CHARACTERS,
): Generator<T[]> {
  let slice: T[] = []
  let length = 0
  for (const item of items) {
    const more = characters(item)
    if (slice.length > 0 && isOver(slice.length + 1, length + more)) {
      yield slice
      slice = []
      length = 0
    }
    slice.push(item)
    length += more
  }
  if (slice.length > 0) yield slice
}

/** Before the pull. Where the second call in a row runs out of time it is the cloud that is slow, and the upload ends. */
async function deliverAll(parcel: Parcel, rows: Iterable<Outgoing>): Promise<void> {
  for (const slice of slicesOf(rows, charactersOf)) {
    const late = await deliver(parcel, slice)
    if (late && parcel.aside.lateCalls > 1) throw late
  }
}

/** A row that has turned shared is no longer the personal cloud's. */
function personalRow(store: DatabaseManager, { tbl, pk }: PendingChange): Row | null {
  const row = store.changes.getRow(tbl, pk)
  return row?.['shared_id'] ? null : row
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
  aside = new SetAside(),
): Promise<number> {
  const { changes } = store
  // A deleted row may have come back while sync was off.
  const isDelete = (change: PendingChange) => change.op === 'delete' && !personalRow(store, change)
  const entries = pendingEntries(store, context)
  const deletes = new Set(entries.filter(isDelete))

  let count = 0
  const settle = (sent: readonly { readonly ids: readonly number[] }[]) => {
    changes.clearOutbox(sent.flatMap(({ ids }) => ids))
    count += sent.length
  }

  /** Rows that turned shared, or are gone without a delete: there is nothing to send of them. */
  const nothingToSend: number[] = []
  function* outgoing(group: readonly PendingChange[]): Generator<Outgoing> {
    for (const change of group) {
      const row = personalRow(store, change)
      if (!row) nothingToSend.push(...change.ids)
      else if (!aside.has(change.tbl, row)) yield { row: outRow(change.tbl, row, context), ids: change.ids }
    }
  }
  const upserts = entries.filter((change) => !deletes.has(change))
  for (const [table, group] of grouped(upserts, ({ tbl }) => tbl))
    await deliverAll({ cloud, table, aside, accepted: settle }, outgoing(group))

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
  return count
}

/** Sends a whole table. What is set aside of it is queued, as a change would be. */
export async function pushAll(
  store: DatabaseManager,
  cloud: SyncCloud,
  table: string,
  context: CycleContext,
  aside = new SetAside(),
): Promise<number> {
  let count = 0
  function* outgoing(): Generator<Outgoing> {
    for (const row of store.changes.eachRow(table))
      if (!aside.has(table, row)) yield { row: outRow(table, row, context), ids: [] }
  }
  const putAside = (rows: readonly Outgoing[]) =>
    store._transaction(() => rows.forEach(({ row }) => store.changes.queue(table, keyOf(table, row))))
  const accepted = (rows: readonly Outgoing[]) => void (count += rows.length)
  await deliverAll({ cloud, table, aside, accepted, putAside }, outgoing())
  return count
}

/**
 * Tries again what was set aside and has rested: the shortest rows first, in calls that grow while they arrive. The first
 * row that runs out of time alone ends its table, so a slow cloud costs few waits.
 */
export async function pushSetAside(
  store: DatabaseManager,
  cloud: SyncCloud,
  context: CycleContext,
  aside: SetAside,
): Promise<number> {
  if (aside.rows.size === 0) return 0
  aside.keepOnly(store.changes.pendingMap())
  let count = 0
  const accepted = (rows: readonly Outgoing[]) => {
    store.changes.clearOutbox(rows.flatMap(({ ids }) => ids))
    count += rows.length
  }
  const lengthOf = ({ tbl, pk }: PendingChange) => aside.get(tbl, pk)?.characters ?? 0
  const waiting = () =>
    pendingEntries(store, context)
      .filter(({ tbl, pk }) => aside.has(tbl, pk))
      .toSorted((one, other) => lengthOf(one) - lengthOf(other))
  function* due(table: string): Generator<Outgoing> {
    for (const change of waiting()) {
      const row = change.tbl === table && personalRow(store, change)
      if (row && aside.isDue(table, row)) yield { row: outRow(table, row, context), ids: change.ids }
    }
  }
  async function send(table: string): Promise<void> {
    let rowsAtOnce = 1
    const isOver = (rows: number, characters: number) => rows > rowsAtOnce || characters > CAREFUL_CHARACTERS
    for (const rows of slicesOf(due(table), charactersOf, isOver)) {
      const late = await deliver({ cloud, table, aside, accepted }, rows)
      if (late) return rows.length > 1 ? send(table) : undefined
      rowsAtOnce = Math.min(BATCH, rowsAtOnce * 2)
    }
  }
  for (const table of new Set(waiting().map(({ tbl }) => tbl))) await send(table)
  return count
}
