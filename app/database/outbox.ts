import type { Row } from '@bridge/appBridge.ts'
import { placeholders } from './sqlText.ts'
import type { StoreEngine } from './StoreEngine.ts'

export type Outbox = 'sync_outbox' | 'shared_outbox'
export type ChangeOp = 'upsert' | 'delete'

export type OutboxEntry = {
  readonly id: number
  readonly tbl: string
  /** The natural key as compact JSON. */
  readonly pk: string
  readonly op: ChangeOp
  readonly at: string
}

/** The outbox seen per key: every entry's id, the operation and time of the newest. */
export type PendingChange = {
  readonly tbl: string
  readonly pk: Row
  readonly ids: readonly number[]
  readonly op: ChangeOp
  readonly at: string
}

const IDS_PER_STATEMENT = 500

export function compactJson(text: string): string {
  try {
    return JSON.stringify(JSON.parse(text))
  } catch {
    return text
  }
}

export function pendingPerKey(entries: readonly OutboxEntry[]): Map<string, PendingChange> {
  const pending = new Map<
    string,
    { -readonly [Field in keyof PendingChange]: PendingChange[Field] } & { ids: number[] }
  >()
  for (const { id, tbl, pk, op, at } of entries) {
    const mapKey = `${tbl}|${compactJson(pk)}`
    const known = pending.get(mapKey)
    if (known) {
      known.ids.push(id)
      known.op = op
      known.at = at
    } else pending.set(mapKey, { tbl, pk: parseKey(pk), ids: [id], op, at })
  }
  return pending
}

function parseKey(text: string): Row {
  try {
    return JSON.parse(text) as Row
  } catch {
    return {}
  }
}

export const outboxEntries = (store: StoreEngine, outbox: Outbox, limit = -1): OutboxEntry[] =>
  store._all<OutboxEntry>(`SELECT id, tbl, pk, op, at FROM ${outbox} ORDER BY id LIMIT ?`, [limit])

/** Anything that is no whole number once converted is ignored. */
export function deleteEntries(store: StoreEngine, outbox: Outbox, ids: readonly unknown[]): number {
  const valid = ids.map(Number).filter(Number.isInteger)
  store._transaction(() => {
    for (let from = 0; from < valid.length; from += IDS_PER_STATEMENT) {
      const slice = valid.slice(from, from + IDS_PER_STATEMENT)
      store._run(`DELETE FROM ${outbox} WHERE id IN (${placeholders(slice.length)})`, slice)
    }
  })
  return valid.length
}
