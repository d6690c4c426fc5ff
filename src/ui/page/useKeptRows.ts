import { useCallback, useMemo, useState, type MouseEvent } from 'react'
import { useLatest } from './useLatest.ts'

/**
 * A press that takes a row away leaves it where it was until the page or panel is left: what stands below moves up under
 * no hand that is on its way there. Another `view` begins anew. What holds the rows is given `onClickCapture`.
 */
export function useKeptRows<Row extends { readonly id: string }>(rows: readonly Row[], view = '') {
  const [held, setHeld] = useState<{ readonly view: string; readonly rows: readonly Row[] }>()
  if (held && held.view !== view) setHeld(undefined)

  const kept = useMemo(() => {
    if (!held) return rows
    const present = new Map(rows.map((row) => [row.id, row]))
    const known = new Set(held.rows.map(({ id }) => id))
    return [...held.rows.map((row) => present.get(row.id) ?? row), ...rows.filter(({ id }) => !known.has(id))]
  }, [held, rows])
  const latest = useLatest({ view, rows: kept })

  const onClickCapture = useCallback(
    ({ currentTarget, target, detail }: MouseEvent) => {
      // React counts the dialogs and menus that were opened from here as inside. A key presses what has the focus,
      // wherever that goes.
      if (detail > 0 && currentTarget.contains(target as Node)) setHeld(latest.current)
    },
    [latest],
  )
  return { kept, onClickCapture }
}
