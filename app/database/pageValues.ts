import type { StoreEngine } from './StoreEngine.ts'

/**
 * What a restore brings to page storage, by key. Only the page can put it there, so it waits in the database from the very
 * moment at which the rows are restored until the page has it on the disk: a kill in between delays it and no more.
 */
export type PageValues = Readonly<Record<string, string>>

export const PAGE_VALUES_KEY = 'page_values'

export const expectPageValues = (store: StoreEngine, values: PageValues): void =>
  store.setSyncState(PAGE_VALUES_KEY, JSON.stringify(values))

export function waitingPageValues(store: StoreEngine): PageValues | null {
  const text = store.getSyncState(PAGE_VALUES_KEY)
  return text === null ? null : (JSON.parse(text) as PageValues)
}

export function forgetPageValues(store: StoreEngine): void {
  store._run('DELETE FROM sync_state WHERE key = ?', [PAGE_VALUES_KEY])
}
