import type { AppBridge, Row, SqlValue, Statement, Unsubscribe } from '@bridge/appBridge.ts'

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

/** Several writes as one: all of them are on disk when it resolves, or none when it rejects. */
export async function runTogether(statements: readonly Statement[]): Promise<void> {
  const bridge = getBridge()
  if (statements.length === 0 || typeof bridge?.dbBatch !== 'function') return
  await bridge.dbBatch(statements)
}

/** Hears the names of the tables whose rows have changed, whoever changed them. */
export const onDataChanged = (listener: (tables: readonly string[]) => void): Unsubscribe =>
  getBridge()?.onDataChanged?.(listener) ?? (() => {})
