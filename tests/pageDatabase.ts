import type { AppBridge, QueryAnswer, SealedDiary, SqlValue, Statement } from '@bridge/appBridge.ts'
import { onTestFinished, vi } from 'vitest'
import type { DatabaseManager } from '../app/database/DatabaseManager.ts'
import { readOldDiaries, sealOldDiary } from '../app/database/oldDiaries.ts'
import { openStore } from '../app/database/testStore.ts'

export type PageDatabase = {
  readonly query: <T>(sql: string, params?: readonly SqlValue[]) => Promise<T[]>
  /** Makes every statement that `matches` accepts fail until the answer is called. */
  readonly failWhen: (matches: (sql: string) => boolean) => () => void
  /** The texts of all statements so far. */
  readonly statements: readonly string[]
  /** The main process's side of it. */
  readonly store: DatabaseManager
  /** Makes this the database of the pages again, where a test has several PCs. */
  readonly use: () => void
}

/**
 * Gives the pages' code a real database file for one test, behind the same `window.AppBridge` that it has in the
 * application: values cross as copies, and what cannot cross fails.
 */
export const openPageDatabase = async (folder?: string): Promise<PageDatabase> =>
  bridgeTo(await openStore(folder))

/** The same for a store that is open already, such as that of a PC with sync. */
export function bridgeTo(store: DatabaseManager): PageDatabase {
  const statements: string[] = []
  let fails: (sql: string) => boolean = () => false

  const dbQuery = async (sql: string, params: readonly SqlValue[] = []): Promise<QueryAnswer> => {
    statements.push(sql)
    if (fails(sql)) throw new Error('The disk is full')
    return structuredClone(await store.query(sql, structuredClone(params)))
  }
  const dbBatch = async (batch: readonly Statement[]) => {
    statements.push(...batch.map(({ sql }) => sql))
    const failing = batch.findIndex(({ sql }) => fails(sql))
    if (failing < 0) return store.queryTogether(structuredClone(batch))
    // Fails in the database itself, after the statements before it, so that these must be taken back.
    const quiet = vi.isMockFunction(console.error) ? null : vi.spyOn(console, 'error').mockReturnValue()
    await store
      .queryTogether([...batch.slice(0, failing), { sql: 'DELETE FROM no_such_table' }])
      .catch(() => undefined)
    quiet?.mockRestore()
    throw new Error('The disk is full')
  }
  const listeners = new Set<(tables: readonly string[]) => void>()
  store.onChanged(({ tables }) => listeners.forEach((listener) => listener(tables)))
  const onDataChanged = (listener: (tables: readonly string[]) => void) => {
    listeners.add(listener)
    return () => void listeners.delete(listener)
  }
  const sync = { deviceId: async () => store.getSyncState('device_id') }
  const oldDiaries = {
    readOldDiaries: async () => structuredClone(readOldDiaries(store)),
    sealOldDiary: async (sealed: SealedDiary) => sealOldDiary(store, structuredClone(sealed)),
  }
  const bridge = { dbQuery, dbBatch, onDataChanged, sync, ...oldDiaries } as unknown as AppBridge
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
    store,
    use: () => void Object.assign(page, { AppBridge: bridge }),
  }
}
