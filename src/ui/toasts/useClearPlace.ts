import { useEffect, useLayoutEffect, useRef, useState, type RefObject } from 'react'
import { pointAt, windowRoom, type Rect } from '../menus/placement.ts'
import { findClearPlace, usualPlace, type ToastPlace } from './clearPlace.ts'

const keptClear = [
  '[data-keep-clear]',
  // Of what has the whole window, and of what stands beside the page.
  '[aria-modal="true"] :is(button, a, input, textarea, select)',
  ':is(nav, aside) :is(button, a, [draggable="true"])',
].join()

/** Where the user writes or has the focus; null without either. */
function focusRect(): Rect | null {
  const focused = document.activeElement
  if (!(focused instanceof HTMLElement) || focused === document.body) return null
  const caret = focused.isContentEditable && document.getSelection()
  if (caret) return caret.rangeCount > 0 ? caret.getRangeAt(0).getBoundingClientRect() : null
  return focused.matches('button, a, input, textarea, select') ? focused.getBoundingClientRect() : null
}

/**
 * Toasts arrive where they cover no control that is in use: not under the pointer or on the focus, not on a dialog, a
 * popover or an event. They stay there until the next one comes.
 */
export function useClearPlace(container: RefObject<HTMLElement | null>, ids: readonly string[]): ToastPlace {
  const [place, setPlace] = useState(usualPlace)
  const pointer = useRef<Rect | null>(null)

  useEffect(() => {
    const onMove = ({ clientX, clientY }: PointerEvent) => {
      pointer.current = pointAt(clientX, clientY)
    }
    window.addEventListener('pointermove', onMove, true)
    return () => window.removeEventListener('pointermove', onMove, true)
  }, [])

  const known = useRef(ids)
  useLayoutEffect(() => {
    const hasNew = ids.some((id) => !known.current.includes(id))
    known.current = ids
    const box = container.current
    // Nobody has to chase a toast that is being used.
    if (!hasNew || !box || box.matches(':hover, :focus-within')) return
    const kept = [...document.querySelectorAll(keptClear)].map((element) => element.getBoundingClientRect())
    const held = [pointer.current, focusRect(), ...kept].filter((rect) => rect !== null)
    const size = { width: box.offsetWidth, height: box.offsetHeight }
    setPlace(findClearPlace(size, windowRoom(), held, document.querySelector('[data-dialog]') !== null))
  }, [container, ids])

  return place
}
