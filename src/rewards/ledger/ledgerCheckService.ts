import { runQuery } from '@/platform/index.ts'
import { unlessChanged } from '@/store/unlessChanged.ts'

export type LedgerIntegrity = {
  readonly ok: boolean
  readonly rows: number
  /** `seq` of the first row that does not follow from the one before it. */
  readonly brokenAt: number | null
}

/** Few enough that the main process answers others meanwhile. */
const rowsAtOnce = 2000

/** The same text that `ledgerHashInput` makes when a row is written. */
const hashInput = ['seq', 'day', 'source', 'source_id', 'coins', 'xp', 'created_at']
  .map((column) => `coalesce(${column}, '')`)
  .join(" || '|' || ")

/**
 * Whether anybody has changed the ledger outside the application: every PC writes a chain of its own, in which each row
 * carries a hash of itself and of the row before it. Missing rows are nobody's doing: a restore takes those away that a
 * PC has written since the backup, while that PC, still away, goes on behind them. The rows stay where they are, only the
 * answer comes here.
 */
export const verifyLedgerChain = unlessChanged(['reward_ledger'], async (): Promise<LedgerIntegrity> => {
  const chains = await runQuery<{ device_id: string; rows: number }>(
    'SELECT device_id, count(*) AS rows FROM reward_ledger GROUP BY device_id ORDER BY min(seq), device_id',
  )
  const rows = chains.reduce((sum, chain) => sum + chain.rows, 0)
  for (const { device_id } of chains) {
    let checked: number | null = null
    do {
      const [piece]: { brokenAt: number | null; last: number | null }[] = await runQuery(
        `SELECT min(iif(prev_hash = expected AND hash = sha256(expected || '|' || ${hashInput}), NULL, seq)) AS brokenAt,
           max(seq) AS last
         FROM (SELECT *, CASE seq WHEN 1 THEN '' WHEN lag(seq) OVER chain + 1 THEN lag(hash) OVER chain ELSE prev_hash END
             AS expected FROM
           (SELECT * FROM reward_ledger WHERE device_id IS ? AND seq >= ? ORDER BY seq LIMIT ${rowsAtOnce}) WINDOW chain AS (ORDER BY seq))
         WHERE seq > ?`,
        [device_id, checked ?? Number.MIN_SAFE_INTEGER, checked ?? Number.MIN_SAFE_INTEGER],
      )
      if (piece && piece.brokenAt !== null) return { ok: false, rows, brokenAt: piece.brokenAt }
      checked = piece?.last ?? null
    } while (checked !== null)
  }
  return { ok: true, rows, brokenAt: null }
})
