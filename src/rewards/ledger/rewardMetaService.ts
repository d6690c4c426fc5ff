import type { Statement } from '@bridge/appBridge.ts'
import { runQuery, runTogether } from '@/platform/index.ts'

/** Small values of the rewards that are kept in the database, as JSON text. */
export async function getRewardMeta<T>(key: string, fallback: T): Promise<T>
export async function getRewardMeta<T>(key: string): Promise<T | undefined>
export async function getRewardMeta<T>(key: string, fallback?: T): Promise<T | undefined> {
  const [row] = await runQuery<{ value: string | null }>('SELECT value FROM reward_meta WHERE key = ?', [key])
  if (!row?.value) return fallback
  try {
    return JSON.parse(row.value) as T
  } catch {
    return fallback
  }
}

/** The store stamps it, later than the value before, whatever the clocks say. */
export const rewardMetaStatement = (key: string, value: unknown): Statement => ({
  sql: `INSERT INTO reward_meta (key, value) VALUES (?, ?)
    ON CONFLICT (key) DO UPDATE SET value = excluded.value`,
  params: [key, JSON.stringify(value)],
})

export const setRewardMeta = (key: string, value: unknown): Promise<void> =>
  runTogether([rewardMetaStatement(key, value)])
