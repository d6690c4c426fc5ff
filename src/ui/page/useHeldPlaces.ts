import { useCallback, useEffect, useMemo, useState, type MouseEvent } from 'react'
import { useLatest } from './useLatest.ts'

type Held<Row> = { readonly list: Element; readonly rows: ReadonlyMap<string, Row> }

/**
 * What a press changes keeps its place until the hand has left the list. Whoever orders or filters rows does so by each
 * one `asPlaced`, as it was when the hand pressed, and gives `onClickCapture` to what holds the rows and nothing else.
 */
export function useHeldPlaces<Row extends { readonly id: string }>(rows: readonly Row[]) {
  const latest = useLatest(rows)
  const [held, setHeld] = useState<Held<Row> | null>(null)

  useEffect(() => {
    if (!held) return
    const follow = ({ type, target, relatedTarget }: PointerEvent) => {
      const hasLeft = type === 'pointerout' ? relatedTarget === null : !held.list.contains(target as Node)
      if (hasLeft) setHeld(null)
    }
    const signs = ['pointermove', 'pointerdown', 'pointerout'] as const
    for (const sign of signs) window.addEventListener(sign, follow, true)
    return () => {
      for (const sign of signs) window.removeEventListener(sign, follow, true)
    }
  }, [held])

  const onClickCapture = useCallback(
    ({ currentTarget: list, detail }: MouseEvent) => {
      // A key presses what has the focus, wherever that goes.
      if (detail === 0) return
      const rows = () => new Map(latest.current.map((row) => [row.id, row]))
      setHeld((current) => (current?.list === list ? current : { list, rows: rows() }))
    },
    [latest],
  )
  const asPlaced = useCallback((row: Row): Row => held?.rows.get(row.id) ?? row, [held])
  /** For a list from which a press takes a row: that one, too. */
  const kept = useMemo(() => {
    if (!held) return rows
    const present = new Map(rows.map((row) => [row.id, row]))
    const before = [...held.rows.values()].map((row) => present.get(row.id) ?? row)
    return [...before, ...rows.filter(({ id }) => !held.rows.has(id))]
  }, [held, rows])
  return useMemo(() => ({ asPlaced, kept, onClickCapture }), [asPlaced, kept, onClickCapture])
}
