import { useLayoutEffect, useRef, type RefObject } from 'react'

/** Holds the height at which a searched list opens, so that the dialog around it does not jump while one types. */
export function useSteadyHeight(): RefObject<HTMLDivElement | null> {
  const element = useRef<HTMLDivElement>(null)
  useLayoutEffect(() => {
    const box = element.current
    if (box) box.style.minHeight = `${box.offsetHeight}px`
  }, [])
  return element
}
