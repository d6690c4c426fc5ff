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

/**
 * `asDefault` marks a value that only stands there because nothing else did. Any other change gets its stamp from the
 * store, which sees to it that it is later than the one before, whatever the clocks say.
 */
export const rewardMetaStatement = (key: string, value: unknown, asDefault = false): Statement =>
  asDefault
    ? {
        sql: 'INSERT OR REPLACE INTO reward_meta (key, value, updated_at) VALUES (?, ?, ?)',
        params: [key, JSON.stringify(value), beforeAnyChange],
      }
    : {
        sql: `INSERT INTO reward_meta (key, value) VALUES (?, ?)
          ON CONFLICT (key) DO UPDATE SET value = excluded.value`,
        params: [key, JSON.stringify(value)],
      }

export const setRewardMeta = (key: string, value: unknown, asDefault = false): Promise<void> =>
  runTogether([rewardMetaStatement(key, value, asDefault)])
