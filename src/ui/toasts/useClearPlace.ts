import { useLayoutEffect, useRef, type RefObject } from 'react'
import { windowRoom } from '../menus/placement.ts'
import { onPaint } from '../page/onPaint.ts'
import { findClearPlace, isClear, usualPlace } from './clearPlace.ts'
import { heldAreas } from './heldAreas.ts'

/** Toasts make way for what stands at the lower edge or appears there, and otherwise stay where they came. */
export function useClearPlace(container: RefObject<HTMLElement | null>, ids: readonly string[]): void {
  const place = useRef(usualPlace)
  const known = useRef(ids)
  useLayoutEffect(() => {
    const box = container.current
    const isFirst = known.current.length === 0
    known.current = ids
    if (!box || ids.length === 0) return

    const makeWay = (isFirst: boolean) => {
      // Nobody has to chase a toast that is being used.
      if (box.querySelector('[data-attended]')) return
      const size = { width: box.offsetWidth, height: box.offsetHeight }
      const room = windowRoom()
      const held = heldAreas(box)
      if (isFirst || !isClear(place.current, size, room, [...held.fixed, ...held.inUse]))
        place.current = findClearPlace(size, room, held)
      box.style.setProperty('--aside', `${place.current.aside}px`)
      box.style.setProperty('--rise', `${place.current.rise}px`)
    }
    makeWay(isFirst)

    let isPlanned = false
    let callOff = () => {}
    // Whatever changed the page is painted first.
    const makeWaySoon = () => {
      if (isPlanned) return
      isPlanned = true
      callOff = onPaint(() => {
        isPlanned = false
        makeWay(false)
      })
    }
    const changes = new MutationObserver(makeWaySoon)
    changes.observe(document.body, { childList: true, subtree: true })
    window.addEventListener('resize', makeWaySoon)
    return () => {
      callOff()
      changes.disconnect()
      window.removeEventListener('resize', makeWaySoon)
    }
  }, [container, ids])
}
