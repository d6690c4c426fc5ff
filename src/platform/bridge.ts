import type { AppBridge, Row, SqlValue } from '@bridge/appBridge.ts'

declare global {
  interface Window {
    AppBridge?: AppBridge
  }
}

/** The bridge object, or nothing in a plain browser. */
export function getBridge(): AppBridge | undefined {
  return typeof window === 'undefined' ? undefined : window.AppBridge
}

export const hasBridge = (): boolean => getBridge() !== undefined

/** Rows of a statement that begins with `select`, `{ success: true }` of any other, an empty list without a bridge. */
export async function runQuery<T = Row>(sql: string, params: readonly SqlValue[] = []): Promise<T[]> {
  const bridge = getBridge()
  if (typeof bridge?.dbQuery !== 'function') return []
  return (await bridge.dbQuery(sql, params)) as unknown as T[]
}
