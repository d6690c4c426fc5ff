/*
 * Keeps small values as JSON text in one database table, and counts the rows of a table.
 */
import { parseJson, runQuery } from '@/platform/index.ts'

/** JSON values by key, for small state that no service owns. The caller checks the shape. */
export const appMetaStore = {
  // Only an undefined result gives the fallback; a null that comes out of parsing is answered as
  // it is.
  async get(key: string, fallback: unknown = null): Promise<unknown> {
    const [row] = await runQuery<{ value: string | null }>('SELECT value FROM app_meta WHERE key = ?', [key])
    const value = parseJson(row?.value)
    return value === undefined ? fallback : value
  },
  async set(key: string, value: unknown): Promise<void> {
    await runQuery(
      `INSERT INTO app_meta (key, value) VALUES (?, ?) ON CONFLICT (key) DO UPDATE SET value = excluded.value`,
      [key, JSON.stringify(value)],
    )
  },
}

/**
 * A placeholder cannot stand for a table name, so it goes into the SQL text itself.
 */
export async function countRows(table: string): Promise<number> {
  const [row] = await runQuery<{ count: number }>(`SELECT COUNT(*) AS count FROM ${table}`)
  return Number(row?.count) || 0
}
