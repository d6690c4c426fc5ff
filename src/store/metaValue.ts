import { parseJson } from '@/platform/pageStorage.ts'
import { appMetaStore } from './appMetaService.ts'
import { onceForEach } from './onceForEach.ts'
import { createRowStore, type RowStore } from './rowStore.ts'
import { useRows } from './useRows.ts'

type Row = { readonly text: string }
type Rows = { readonly rows: readonly Row[] }

/** A JSON value with an `app_meta` row of its own name; the database holds it, and every window shows it. */
export type MetaValue<T> = {
  readonly get: () => T
  /** Shown at once. The stored value is read again first: another window or PC may have changed it. */
  readonly change: (update: (before: T) => T) => Promise<void>
  readonly store: RowStore<Rows>
}

/** `parse` answers a sound value for whatever is stored, also for nothing. */
export function metaValue<T>(key: string, parse: (stored: unknown) => T): MetaValue<T> {
  const rowOf = (value: unknown): Row => ({ text: JSON.stringify(value) })
  const valueOf = onceForEach(({ text }: Row) => parse(parseJson(text)))
  const empty: Rows = { rows: [rowOf(null)] }
  const store = createRowStore<Rows>({
    tables: ['app_meta'],
    read: async () => ({ rows: [rowOf(await appMetaStore.get(key))] }),
    empty,
  })
  const get = () => valueOf(store.rows().rows[0]!)
  return {
    get,
    change: (update) =>
      store.change(
        ({ rows }) => ({ rows: [rowOf(update(valueOf(rows[0]!)))] }),
        async () => appMetaStore.set(key, update(parse(await appMetaStore.get(key)))),
      ),
    store,
  }
}

/** Draws anew when the value changes, here or elsewhere. */
export function useMetaValue<T>(value: MetaValue<T>): T {
  useRows(value.store, ({ rows }) => rows)
  return value.get()
}
