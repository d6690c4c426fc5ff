/*
 * Watches how far a row is scrolled and moves it by a page or to a given element. Its `row` ref
 * must sit on the scrolling list when the effects run, or nothing is measured. Both movements jump
 * instead of gliding when reduced motion is on.
 */
import { useCallback, useEffect, useRef, useState } from 'react'
import { useReducedMotion } from '@/ui/page/useReducedMotion.ts'

/** Scroll positions are fractions on scaled screens. */
const slack = 1
/**
 * A part of the old view stays visible: a row 500 pixels wide moves by 400.
 */
const pageShare = 0.8

/** A row that scrolls sideways: whether there is more to either side, and ways to get there. */
export function useScrollRow(itemCount: number) {
  const row = useRef<HTMLOListElement>(null)
  const [canScroll, setCanScroll] = useState({ left: false, right: false })
  const isStill = useReducedMotion()

  // Runs again for a new `itemCount`, because added items widen the content but not the observed
  // element, so the observer would not notice.
  useEffect(() => {
    const element = row.current
    if (!element) return
    let frame = 0
    const look = () => {
      frame = 0
      const { scrollLeft, clientWidth, scrollWidth } = element
      const left = scrollLeft > slack
      const right = scrollWidth - clientWidth - scrollLeft > slack
      // Returning the old object lets React skip the render, which scrolling would otherwise cause
      // on each frame.
      setCanScroll((before) => (before.left === left && before.right === right ? before : { left, right }))
    }
    const lookSoon = () => {
      // 0 means that no frame is waiting. Many events before the next frame thus lead to one
      // measurement.
      frame ||= requestAnimationFrame(look)
    }
    lookSoon()
    element.addEventListener('scroll', lookSoon, { passive: true })
    const sizes = new ResizeObserver(lookSoon)
    sizes.observe(element)
    return () => {
      cancelAnimationFrame(frame)
      element.removeEventListener('scroll', lookSoon)
      sizes.disconnect()
    }
  }, [itemCount])

  const scrollBy = (direction: -1 | 1) =>
    row.current?.scrollBy({
      left: direction * pageShare * row.current.clientWidth,
      behavior: isStill ? 'instant' : 'smooth',
    })

  const centre = useCallback(
    (target: Element | null | undefined, behavior: 'instant' | 'smooth') => {
      const element = row.current
      if (!element || !target) return
      const box = target.getBoundingClientRect()
      // Turns a place on the screen into one in the content. With the target at 300, the row at
      // 100 and 50 scrolled, it is 250. If the row is 400 wide and the target 100, the row scrolls
      // to 250 - 150 = 100.
      const offset = box.left - element.getBoundingClientRect().left + element.scrollLeft
      const left = Math.max(0, offset - (element.clientWidth - box.width) / 2)
      element.scrollTo({ left, behavior: isStill ? 'instant' : behavior })
    },
    [isStill],
  )

  return { row, canScroll, scrollBy, centre }
}
