import { useLayoutEffect, useState, type RefObject } from 'react'

/**
 * Of all columns together, and of the hours in sight, as they last were on screen: the next visit need not draw twice to
 * learn them. The first one guesses from a common window. Far too wide a grid would draw every overlapping event, only to
 * fold most of them up a frame later.
 */
const last = {
  width: Math.max(320, Math.min(window.innerWidth, 1568) - 484),
  height: Math.max(320, window.innerHeight - 360),
}

/** Measured only when the area or the window changes its size. Only another width draws the grid again. */
export function useGridSize(
  area: RefObject<HTMLDivElement | null>,
  scroller: RefObject<HTMLDivElement | null>,
): { readonly width: number; readonly height: number } {
  const [width, setWidth] = useState(last.width)
  useLayoutEffect(() => {
    // Called once at the start as well, after the layout that the browser does anyway.
    const observer = new ResizeObserver(() => {
      const measured = area.current?.clientWidth ?? 0
      if (measured === 0) return
      last.width = measured
      last.height = scroller.current?.clientHeight || last.height
      setWidth(measured)
    })
    observer.observe(area.current!)
    observer.observe(scroller.current!)
    return () => observer.disconnect()
  }, [area, scroller])
  return { width, height: last.height }
}
