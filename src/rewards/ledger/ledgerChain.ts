import type { RewardLedgerEntry } from './ledgerEntry.ts'
import { groupRows, ledgerRowDevice } from './ledgerSums.ts'

type HashedFields = Pick<
  RewardLedgerEntry,
  'seq' | 'day' | 'source' | 'source_id' | 'coins' | 'xp' | 'created_at'
>

/** The part of a row that nobody can change afterwards without being noticed. */
export const ledgerHashInput = (row: HashedFields, previousHash: string | null): string =>
  [previousHash ?? '', row.seq, row.day, row.source, row.source_id, row.coins, row.xp, row.created_at].join(
    '|',
  )

export async function sha256Hex(text: string): Promise<string> {
  const digest = await crypto.subtle.digest('SHA-256', new TextEncoder().encode(text))
  return Array.from(new Uint8Array(digest), (byte) => byte.toString(16).padStart(2, '0')).join('')
}

export type ChainCheck = {
  readonly ok: boolean
  readonly rows: number
  /** `seq` of the first row that does not follow from the one before it. */
  readonly brokenAt: number | null
  readonly device: string | null
}

/** Every PC writes a chain of its own: each row carries a hash of itself and of the row before it. */
export async function verifyLedgerChain(
  rows: readonly RewardLedgerEntry[],
  deviceId: string,
  hash: (text: string) => Promise<string> = sha256Hex,
  hashInput: typeof ledgerHashInput = ledgerHashInput,
): Promise<ChainCheck> {
  const chains = groupRows(rows, (row) => ledgerRowDevice(row, deviceId))
  for (const [device, chain] of chains) {
    let expected = ''
    for (const row of chain.toSorted((a, b) => Number(a.seq) - Number(b.seq))) {
      if (row.prev_hash !== expected || row.hash !== (await hash(hashInput(row, expected)))) {
        return { ok: false, rows: rows.length, brokenAt: row.seq, device }
      }
      expected = row.hash
    }
  }
  return { ok: true, rows: rows.length, brokenAt: null, device: null }
}
