import { useEffect, useLayoutEffect, useRef, type RefObject } from 'react'
import { pointAt, windowRoom, type Rect } from '../menus/placement.ts'
import { onPaint } from '../page/onPaint.ts'
import { coveredBy, findClearPlace, usualPlace } from './clearPlace.ts'
import { caretArea, heldAreas } from './heldAreas.ts'

/**
 * Toasts never lie on anything that is in use: a control, a dialog, a popover, an event, the caret, the pointer. They
 * make way when something appears or is scrolled under them, and otherwise stay where they came.
 */
export function useClearPlace(container: RefObject<HTMLElement | null>, ids: readonly string[]): void {
  const pointer = useRef<Rect | null>(null)
  useEffect(() => {
    const onMove = ({ clientX, clientY }: PointerEvent) => {
      pointer.current = pointAt(clientX, clientY)
    }
    window.addEventListener('pointermove', onMove, true)
    return () => window.removeEventListener('pointermove', onMove, true)
  }, [])

  const place = useRef(usualPlace)
  const known = useRef(ids)
  useLayoutEffect(() => {
    const box = container.current
    const hasNew = ids.some((id) => !known.current.includes(id))
    known.current = ids
    if (!box || ids.length === 0) return

    const makeWay = (isNew: boolean) => {
      // Nobody has to chase a toast that is being used.
      if (box.matches(':hover, :focus-within')) return
      const size = { width: box.offsetWidth, height: box.offsetHeight }
      const room = windowRoom()
      const held = [caretArea(), ...heldAreas(box)].filter((rect) => rect !== null)
      const free = () => findClearPlace(size, room, pointer.current ? [pointer.current, ...held] : held)
      const covered = coveredBy(place.current, size, room, held)
      if (isNew) place.current = free()
      else if (covered > 0) {
        const next = free()
        // In a full window one place is as good as another.
        if (coveredBy(next, size, room, held) < covered) place.current = next
      }
      box.style.setProperty('--aside', `${place.current.aside}px`)
      box.style.setProperty('--rise', `${place.current.rise}px`)
    }
    makeWay(hasNew)

    let isPlanned = false
    let callOff = () => {}
    // Looking for room takes as long as a frame: whatever changed the page is painted first.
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
    window.addEventListener('scrollend', makeWaySoon, true)
    window.addEventListener('resize', makeWaySoon)
    return () => {
      callOff()
      changes.disconnect()
      window.removeEventListener('scrollend', makeWaySoon, true)
      window.removeEventListener('resize', makeWaySoon)
    }
  }, [container, ids])
}
