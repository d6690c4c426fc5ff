import { runQuery } from '@/platform/index.ts'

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

export async function setRewardMeta(key: string, value: unknown): Promise<void> {
  await runQuery('INSERT OR REPLACE INTO reward_meta (key, value) VALUES (?, ?)', [
    key,
    JSON.stringify(value),
  ])
}
