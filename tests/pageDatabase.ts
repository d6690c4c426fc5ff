import type { AppBridge, QueryAnswer, SqlValue } from '@bridge/appBridge.ts'
import { onTestFinished, vi } from 'vitest'
import { openStore } from '../app/database/testStore.ts'

export type PageDatabase = {
  readonly query: <T>(sql: string, params?: readonly SqlValue[]) => Promise<T[]>
  /** Makes every statement that `matches` accepts fail until the answer is called. */
  readonly failWhen: (matches: (sql: string) => boolean) => () => void
  /** The texts of all statements so far. */
  readonly statements: readonly string[]
}

/**
 * Gives the pages' code a real database file for one test, behind the same `window.AppBridge.dbQuery` that it has in
 * the application: values cross as copies, and what cannot cross fails.
 */
export async function openPageDatabase(): Promise<PageDatabase> {
  const store = await openStore()
  const statements: string[] = []
  let fails: (sql: string) => boolean = () => false

  const dbQuery = async (sql: string, params: readonly SqlValue[] = []): Promise<QueryAnswer> => {
    statements.push(sql)
    if (fails(sql)) throw new Error('The disk is full')
    return structuredClone(await store.query(sql, structuredClone(params)))
  }
  const bridge = { dbQuery } as unknown as AppBridge
  const page = typeof window === 'undefined' ? ({} as Window) : window
  vi.stubGlobal('window', Object.assign(page, { AppBridge: bridge }))
  onTestFinished(() => {
    delete page.AppBridge
    vi.unstubAllGlobals()
  })

  return {
    query: async <T>(sql: string, params?: readonly SqlValue[]) =>
      (await store.query(sql, params)) as unknown as T[],
    failWhen(matches) {
      fails = matches
      return () => {
        fails = () => false
      }
    },
    statements,
  }
}
