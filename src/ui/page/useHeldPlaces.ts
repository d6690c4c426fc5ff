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
    const follow = (event: PointerEvent) => {
      const { type, pointerType, relatedTarget } = event
      // By its path: what was pressed may have been drawn anew since.
      const isElsewhere =
        type === 'pointerout' ? relatedTarget === null : !event.composedPath().includes(held.list)
      // A finger is gone after each tap. It has left once it has pressed elsewhere, and that press has counted.
      if (isElsewhere && (type === 'click' || pointerType === 'mouse')) setHeld(null)
    }
    const signs = ['pointermove', 'pointerout', 'click'] as const
    for (const sign of signs) window.addEventListener(sign, follow)
    return () => {
      for (const sign of signs) window.removeEventListener(sign, follow)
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
  return useMemo(() => ({ asPlaced, onClickCapture }), [asPlaced, onClickCapture])
}
