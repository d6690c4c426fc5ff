import { useLayoutEffect, useRef, type RefObject } from 'react'
import { windowRoom } from '../menus/placement.ts'
import { onPaint } from '../page/onPaint.ts'
import { findClearPlace, isClear, usualPlace } from './clearPlace.ts'
import { heldAreas } from './heldAreas.ts'

/**
 * Toasts make way for what stands at the lower edge or appears there, and otherwise stay where they came. The last of the
 * `ids` is the lowest, for which they look for a place.
 */
export function useClearPlace(container: RefObject<HTMLElement | null>, ids: readonly string[]): void {
  const place = useRef(usualPlace)
  const known = useRef(ids)
  useLayoutEffect(() => {
    const box = container.current
    const lowest = ids.at(-1)
    const isNew = lowest !== undefined && !known.current.includes(lowest)
    known.current = ids
    if (!box || ids.length === 0) return

    const makeWay = (isNew: boolean) => {
      // Nobody has to chase a toast that is being used.
      if (box.querySelector('[data-attended]')) return
      const size = { width: box.offsetWidth, height: box.offsetHeight }
      const room = windowRoom()
      const held = heldAreas(box)
      if (isNew || !isClear(place.current, size, room, held.fixed))
        place.current = findClearPlace(size, room, held)
      box.style.setProperty('--aside', `${place.current.aside}px`)
      box.style.setProperty('--rise', `${place.current.rise}px`)
    }
    makeWay(isNew)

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
