import type { Statement } from '@bridge/appBridge.ts'
import { getDeviceId, hasBridge, newId, runQuery, runTogether } from '@/platform/index.ts'
import { insertStatement } from '@/platform/writeRows.ts'
import { createTableMirror } from '@/store/tableMirror.ts'
import { ledgerHashInput, sha256Hex } from './ledgerChain.ts'
import type { AppendedEntry, LedgerRow, NewLedgerEntry, RewardLedgerEntry } from './ledgerEntry.ts'
import { ledgerKey } from './ledgerSums.ts'

export const ledgerDeviceId = async (): Promise<string> => (await getDeviceId()) ?? ''

const ledgerRows = createTableMirror<LedgerRow>('reward_ledger', [
  'id',
  'seq',
  'day',
  'source',
  'source_id',
  'coins',
  'xp',
  'created_at',
  'device_id',
])

/** The rows of a day and all later ones. Years of them are many: ask for what is shown. */
export const readLedger = (since = ''): Promise<readonly RewardLedgerEntry[]> =>
  runQuery<RewardLedgerEntry>('SELECT * FROM reward_ledger WHERE day >= ? ORDER BY seq, created_at', [since])

/** The newest days that the ledger has rows of, the newest first. */
export const readLedgerDays = async (count: number): Promise<readonly string[]> =>
  (
    await runQuery<{ day: string }>('SELECT DISTINCT day FROM reward_ledger ORDER BY day DESC LIMIT ?', [
      count,
    ])
  ).map(({ day }) => day)

export async function readTotals(): Promise<{ readonly balance: number; readonly xp: number }> {
  const [totals] = await runQuery<{ balance: number; xp: number }>(
    'SELECT coalesce(sum(coins), 0) AS balance, coalesce(sum(xp), 0) AS xp FROM reward_ledger',
  )
  return totals ?? { balance: 0, xp: 0 }
}

/** All rows without their texts and hashes. The first time takes long; only the worker does this. */
export const readLedgerRows = (): Promise<readonly LedgerRow[]> => ledgerRows.read()

type Tail = Pick<AppendedEntry, 'seq'> & { readonly hash: string }
const noTail: Tail = { seq: 0, hash: '' }

/** The last row of this PC's own chain. */
async function readTail(deviceId: string): Promise<Tail> {
  const [row] = await runQuery<{ seq: number; hash: string | null }>(
    `SELECT seq, hash FROM reward_ledger ${deviceId && 'WHERE device_id = ?'} ORDER BY seq DESC LIMIT 1`,
    deviceId ? [deviceId] : [],
  )
  return row ? { seq: row.seq, hash: row.hash ?? '' } : noTail
}

/** Those whose thing has not been paid yet, on any PC. */
async function unpaidOf<T extends NewLedgerEntry>(entries: readonly T[]): Promise<readonly T[]> {
  const paid = await runQuery<Pick<NewLedgerEntry, 'source' | 'source_id'>>(
    `SELECT source, source_id FROM reward_ledger WHERE source_id IN (SELECT value FROM json_each(?))`,
    [JSON.stringify(entries.map(({ source_id }) => source_id))],
  )
  const keys = new Set(paid.map(({ source, source_id }) => ledgerKey(source, source_id)))
  return entries.filter((entry) => !keys.has(ledgerKey(entry.source, entry.source_id)))
}

/** By row id, as stored. */
async function readMetas(ids: readonly string[]): Promise<ReadonlyMap<string, string | null>> {
  if (ids.length === 0) return new Map()
  const rows = await runQuery<{ id: string; meta: string | null }>(
    'SELECT id, meta FROM reward_ledger WHERE id IN (SELECT value FROM json_each(?))',
    [JSON.stringify(ids)],
  )
  return new Map(rows.map(({ id, meta }) => [id, meta]))
}

/** Halves go upwards; adding 0 makes a negative zero an ordinary one. */
const whole = (value = 0): number => Math.round(value) + 0

async function chainedRow(
  entry: NewLedgerEntry & { readonly id?: string },
  tail: Tail,
  metas: ReadonlyMap<string, string | null>,
) {
  const fields = {
    id: entry.id ?? newId(),
    seq: tail.seq + 1,
    day: entry.day,
    source: entry.source,
    source_id: entry.source_id,
    coins: whole(entry.coins),
    xp: whole(entry.xp),
    note: entry.note ?? '',
    meta: entry.meta ? JSON.stringify(entry.meta) : (metas.get(entry.corrects ?? '') ?? null),
    created_at: entry.at ?? new Date().toISOString(),
  }
  return { ...fields, prev_hash: tail.hash, hash: await sha256Hex(ledgerHashInput(fields, tail.hash)) }
}

export type LedgerAppender = {
  /** Nothing when the thing has been paid already, on whatever PC. */
  readonly append: (entry: NewLedgerEntry) => Promise<AppendedEntry | undefined>
  /**
   * Writes rows, and whatever belongs to them, in one piece: all or nothing. Answers the rows written, without those
   * that were paid already; when there are none, nothing at all is written.
   */
  readonly appendTogether: (
    entries: readonly (NewLedgerEntry & { readonly id?: string })[],
    others?: readonly Statement[],
  ) => Promise<readonly AppendedEntry[]>
  /** All rows of this appender, in order. */
  readonly added: readonly AppendedEntry[]
}

const attempts = 4

/** Continues this PC's chain, for one operation. Whoever opens one does so within `runSerialized`. */
export async function openLedgerAppender(): Promise<LedgerAppender> {
  const deviceId = await ledgerDeviceId()
  const added: AppendedEntry[] = []
  let tail = await readTail(deviceId)

  const appendTogether: LedgerAppender['appendTogether'] = async (entries, others = []) => {
    if (!hasBridge()) return []
    for (let attempt = 1; ; attempt += 1) {
      const unpaid = await unpaidOf(entries)
      if (unpaid.length === 0) return []
      const metas = await readMetas(unpaid.flatMap(({ corrects }) => corrects ?? []))
      const rows: Awaited<ReturnType<typeof chainedRow>>[] = []
      for (const entry of unpaid) rows.push(await chainedRow(entry, rows.at(-1) ?? tail, metas))
      const inserts = rows.map((row) =>
        insertStatement('reward_ledger', { ...row, device_id: deviceId || null }),
      )
      try {
        await runTogether([...inserts, ...others])
        tail = rows.at(-1) ?? tail
        added.push(...rows)
        return rows
      } catch (error) {
        // Somebody else may have taken the place in the chain meanwhile; then the rows move up.
        const moved = await readTail(deviceId)
        if (moved.seq === tail.seq) throw error
        if (attempt === attempts) return []
        tail = moved
      }
    }
  }

  return { append: async (entry) => (await appendTogether([entry]))[0], appendTogether, added }
}
