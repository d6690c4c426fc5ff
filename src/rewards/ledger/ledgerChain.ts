import type { RewardLedgerEntry } from './ledgerEntry.ts'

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
