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

/** As old as can be: what another PC says wins when the two meet. */
const beforeAnyChange = '1970-01-01T00:00:00.000Z'

/** `asDefault` marks a value that only stands there because nothing else did. */
export const rewardMetaStatement = (key: string, value: unknown, asDefault = false): Statement => ({
  sql: 'INSERT OR REPLACE INTO reward_meta (key, value, updated_at) VALUES (?, ?, ?)',
  params: [key, JSON.stringify(value), asDefault ? beforeAnyChange : new Date().toISOString()],
})

export const setRewardMeta = (key: string, value: unknown, asDefault = false): Promise<void> =>
  runTogether([rewardMetaStatement(key, value, asDefault)])
