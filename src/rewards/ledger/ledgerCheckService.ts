import { runQuery } from '@/platform/index.ts'
import { unlessChanged } from '@/store/unlessChanged.ts'

export type LedgerIntegrity = {
  readonly ok: boolean
  readonly rows: number
  /** `seq` of the first row that is not as it was written. */
  readonly brokenAt: number | null
}

/** Few enough that the main process answers others meanwhile. */
const rowsAtOnce = 2000

/** The same text that `ledgerHashInput` makes when a row is written. */
const hashInput = ['seq', 'day', 'source', 'source_id', 'coins', 'xp', 'created_at']
  .map((column) => `coalesce(${column}, '')`)
  .join(" || '|' || ")

/**
 * Whether anybody has changed the ledger outside the application: each row carries a hash of itself and of the hash
 * before it. Only the row itself is judged. That the one before it is missing or another is nobody's doing: a restore
 * takes rows away while a PC that is off at that moment goes on behind them. The rows stay where they are, only the answer
 * comes here.
 */
export const verifyLedgerChain = unlessChanged(['reward_ledger'], async (): Promise<LedgerIntegrity> => {
  const [ledger] = await runQuery<{ rows: number }>('SELECT count(*) AS rows FROM reward_ledger')
  const rows = ledger?.rows ?? 0
  let checked: number | null = 0
  while (checked !== null) {
    const [piece]: { brokenAt: number | null; last: number | null }[] = await runQuery(
      `SELECT min(iif(hash = sha256(prev_hash || '|' || ${hashInput}), NULL, seq)) AS brokenAt, max(place) AS last
       FROM (SELECT *, rowid AS place FROM reward_ledger WHERE rowid > ? ORDER BY rowid LIMIT ${rowsAtOnce})`,
      [checked],
    )
    if (piece && piece.brokenAt !== null) return { ok: false, rows, brokenAt: piece.brokenAt }
    checked = piece?.last ?? null
  }
  return { ok: true, rows, brokenAt: null }
})
