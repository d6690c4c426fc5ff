import { useEffect, useState } from 'react'
import { onDataChanged } from '@/platform/index.ts'

/**
 * Grows with every change of the tables, whoever makes it: another window, a pull or a restore. An effect that depends on it
 * reads again what a screen has worked out of them. Rows themselves are better shown by a `createRowStore`.
 */
export function useChanges(...tables: readonly string[]): number {
  const names = tables.join()
  const [changes, setChanges] = useState(0)
  useEffect(
    () =>
      onDataChanged((changed) => {
        if (names.split(',').some((name) => changed.includes(name))) setChanges((count) => count + 1)
      }),
    [names],
  )
  return changes
}
