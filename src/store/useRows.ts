import { useEffect } from 'react'
import { useStore } from 'zustand'
import { useShallow } from 'zustand/react/shallow'
import type { Lists, RowStore } from './rowStore.ts'

/**
 * Keeps the rows up to date while the component is there. It is drawn again only when what it selects changes, or a
 * member of the selected list or object.
 */
export function useRows<Rows extends Lists, T>(store: RowStore<Rows>, select: (rows: Rows) => T): T {
  useEffect(() => store.open(), [store])
  return useStore(
    store.state,
    useShallow(({ rows }) => select(rows)),
  )
}
