import { useCallback, useState } from 'react'

/** How far below the visible part the next ones are already drawn, in pixels. */
const margin = '0px 0px 900px 0px'

/**
 * For a long list whose every entry costs something: how many to draw, and the ref of an element after the last one.
 * More follow as that comes near, whether the page scrolls or the list itself.
 */
export function useMoreOnScroll(total: number, step: number) {
  const [count, setCount] = useState(step)
  const isCut = count < total
  const end = useCallback(
    (element: HTMLElement | null) => {
      if (!element || !isCut) return
      const observer = new IntersectionObserver(
        // A busy page hears several changes at once, the newest last.
        (entries) => {
          if (entries.at(-1)!.isIntersecting) setCount(count + step)
        },
        { rootMargin: margin, scrollMargin: margin },
      )
      observer.observe(element)
      return () => observer.disconnect()
    },
    [isCut, count, step],
  )
  return { count, end }
}
