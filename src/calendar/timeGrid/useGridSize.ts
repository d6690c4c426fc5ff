import { useLayoutEffect, useState, type RefObject } from 'react'

type GridSize = {
  /** Of all columns together. */
  readonly width: number
  /** Of the hours in sight. */
  readonly height: number
}

/** As it was last on screen: the next visit need not draw twice to learn it. */
let lastSize: GridSize | null = null

/**
 * The first visit's guess, from a common window. Far too wide a grid would draw every overlapping event, only to fold
 * most of them up a frame later.
 */
const likelySize = (): GridSize => ({
  width: Math.max(320, Math.min(window.innerWidth, 1560) - 480),
  height: window.innerHeight - 300,
})

/** Measured only when the area or the window changes its size. */
export function useGridSize(
  area: RefObject<HTMLDivElement | null>,
  scroller: RefObject<HTMLDivElement | null>,
): GridSize {
  const [size, setSize] = useState(() => lastSize ?? likelySize())
  useLayoutEffect(() => {
    // Called once at the start as well, after the layout that the browser does anyway.
    const observer = new ResizeObserver(() => {
      const next = { width: area.current?.clientWidth ?? 0, height: scroller.current?.clientHeight ?? 0 }
      if (next.width === 0 || (next.width === lastSize?.width && next.height === lastSize.height)) return
      lastSize = next
      setSize(next)
    })
    observer.observe(area.current!)
    observer.observe(scroller.current!)
    return () => observer.disconnect()
  }, [area, scroller])
  return size
}
