import { runQuery } from '@/platform/index.ts'

export type Reward = { readonly coins: number; readonly xp: number; readonly note: string | null }

/** What a focus session earned; null while the ledger has no row for it. */
export async function rewardOfSession(sessionId: string | null | undefined): Promise<Reward | null> {
  if (!sessionId) return null
  const [row] = await runQuery<Reward>(
    "SELECT coins, xp, note FROM reward_ledger WHERE source = 'focus' AND source_id = ?",
    [sessionId],
  )
  return row ?? null
}
