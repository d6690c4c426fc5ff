import { backoff } from './CycleScheduler.ts'
import { isRefusal, isTimeOut, MESSAGES, SyncError } from './SyncError.ts'
import { keyText, type CloudRow } from './syncedTables.ts'
import type { SyncCloud } from './transport.ts'

/** A server may hang up on a call of this length instead of refusing it. */
const LONG_CALL = 1_000_000

/** `ids` are the outbox entries that the row settles. */
export type Outgoing = { readonly row: CloudRow; readonly ids: readonly number[] }

export const charactersOf = ({ row }: Outgoing): number =>
  Object.values(row).reduce<number>((sum, value) => sum + (typeof value === 'string' ? value.length : 8), 0)

const placeOf = (table: string, key: CloudRow): string => `${table}|${keyText(table, key)}`

type Aside = {
  readonly error: SyncError
  readonly characters: number
  /** How often the row has failed alone as it stood at `stamp`, and when it has rested long enough. */
  readonly failures: number
  readonly stamp: unknown
  readonly dueAt: number
}

/** Rows that the cloud has refused, or whose call ran out of time. They stay queued, and are tried after the pull. */
export class SetAside {
  /** By the key of the pending change. */
  readonly rows = new Map<string, Aside>()
  /** Calls that ran out of time since the last one that arrived. */
  lateCalls = 0

  add(table: string, rows: readonly Outgoing[], error: SyncError): void {
    for (const one of rows) {
      const key = placeOf(table, one.row)
      const failures = rows.length > 1 ? 0 : (this.rows.get(key)?.failures ?? 0) + 1
      const dueAt = failures > 0 ? performance.now() + backoff(failures) : 0
      this.rows.set(key, {
        error,
        characters: charactersOf(one),
        failures,
        stamp: one.row['updated_at'],
        dueAt,
      })
    }
  }

  arrived(table: string, rows: readonly Outgoing[]): void {
    this.lateCalls = 0
    for (const { row } of rows) this.rows.delete(placeOf(table, row))
  }

  /** A row may have been deleted since. */
  keepOnly(pending: ReadonlyMap<string, unknown>): void {
    for (const key of this.rows.keys()) if (!pending.has(key)) this.rows.delete(key)
  }

  /** Why a row has not gone up. */
  refusal = (): SyncError | null => this.rows.values().next().value?.error ?? null

  has = (table: string, key: CloudRow): boolean => this.get(table, key) !== undefined
  get = (table: string, key: CloudRow): Aside | undefined => this.rows.get(placeOf(table, key))

  /** A row that the user has changed since may well pass now. */
  isDue(table: string, row: CloudRow): boolean {
    const aside = this.get(table, row)
    return !aside || aside.stamp !== row['updated_at'] || aside.dueAt <= performance.now()
  }
}

export type Parcel = {
  readonly cloud: SyncCloud
  readonly table: string
  readonly aside: SetAside
  readonly accepted: (rows: readonly Outgoing[]) => void
  readonly putAside?: (rows: readonly Outgoing[]) => void
}

/**
 * Sends rows in one call. One that is refused is halved until the bad row stands alone; one that runs out of time is set
 * aside whole, since every half would cost the same wait. Answers the failure of such a call.
 */
export async function deliver(parcel: Parcel, rows: readonly Outgoing[]): Promise<SyncError | null> {
  const { cloud, table, aside } = parcel
  const putAside = (error: SyncError) => {
    aside.add(table, rows, error)
    parcel.putAside?.(rows)
  }
  try {
    await cloud.push(
      table,
      rows.map(({ row }) => row),
    )
  } catch (error) {
    if (isRefusal(error)) {
      if (rows.length === 1) {
        putAside(error)
        return null
      }
      const middle = Math.ceil(rows.length / 2)
      const late = await deliver(parcel, rows.slice(0, middle))
      return (await deliver(parcel, rows.slice(middle))) ?? late
    }
    if (!mayBeTooMuch(error, rows)) throw error
    // A dead line or a cloud that answers nobody fails here too, and no row is blamed for it.
    await cloud.push(table, [])
    putAside(new SyncError('other', MESSAGES.other, { backendCode: error.backendCode || 'out of time' }))
    aside.lateCalls += 1
    return error
  }
  aside.arrived(table, rows)
  parcel.accepted(rows)
  return null
}

const mayBeTooMuch = (error: unknown, rows: readonly Outgoing[]): error is SyncError =>
  error instanceof SyncError &&
  (isTimeOut(error) ||
    (error.code === 'offline' && rows.reduce((sum, row) => sum + charactersOf(row), 0) > LONG_CALL))
