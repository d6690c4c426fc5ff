import { useEffect, useRef, type RefObject } from 'react'
import { useLocation } from 'react-router-dom'
import { topLayer } from '@/ui/dialogs/dialogLayers.ts'
import { focusableIn, tryFocus } from '@/ui/dialogs/focusable.ts'
import { isAfterMouse } from '@/ui/dialogs/keysAfterMouse.ts'

/** Milliseconds: what was pressed may be written first, and then leave slowly. */
const leavesWithin = 2000
const mostPlaces = 100

type Place = {
  readonly element: HTMLElement
  /** Among the children of its parent. */
  readonly index: number
}

/** The element and all that it stands in, from the inside out. */
function placesOf(target: EventTarget | null): readonly Place[] {
  if (!(target instanceof HTMLElement) || target === document.body) return []
  const { parentElement } = target
  const index = [...(parentElement?.children ?? [])].indexOf(target)
  return [{ element: target, index }, ...placesOf(parentElement)]
}

const isNowhere = () => document.activeElement === null || document.activeElement === document.body

/**
 * Who works with the keyboard always stands somewhere: a new page takes the focus with it, and where a control goes away
 * that a key has pressed, the next one takes its place. Where a whole window goes, it is the place from which it was
 * opened. What has gone in another way leaves no place behind, until Tab asks for one.
 */
export function useKeyboardPlace(page: RefObject<HTMLElement | null>): void {
  const { pathname } = useLocation()
  const wasKey = useRef(false)
  const shown = useRef(pathname)

  useEffect(() => {
    if (shown.current === pathname) return
    shown.current = pathname
    // A page may have put the focus where its work begins.
    if (wasKey.current && !topLayer() && !page.current?.contains(document.activeElement))
      page.current?.focus({ preventScroll: true })
  }, [pathname, page])

  useEffect(() => {
    /** The last place comes first, and behind it what has had the focus before. */
    let places: readonly Place[] = []
    const remember = ({ target }: FocusEvent) => {
      const here = placesOf(target)
      const isElsewhere = ({ element }: Place) =>
        element.isConnected && !here.some((place) => place.element === element)
      places = [...here, ...places.filter(isElsewhere)].slice(0, mostPlaces)
    }
    const findPlace = () => {
      if (!isNowhere() || places[0]?.element.isConnected !== false) return false
      return (
        places.some(({ element }, at) => {
          if (element.tabIndex >= 0 && tryFocus(element)) return true
          const gap = element.children[places[at - 1]?.index ?? 0] ?? element.lastElementChild
          const stops = focusableIn(element)
          const next = stops.find(
            (stop) =>
              gap?.contains(stop) || gap?.compareDocumentPosition(stop) === Node.DOCUMENT_POSITION_FOLLOWING,
          )
          return tryFocus(next ?? stops.at(-1))
        }) || tryFocus(page.current)
      )
    }
    /** Whether the key had something to press. */
    let mayLead = false
    const onKeyDown = (event: KeyboardEvent) => {
      wasKey.current = true
      mayLead = !isNowhere() && !isAfterMouse()
      if (event.key === 'Tab' && findPlace()) event.preventDefault()
    }
    let looking: ReturnType<typeof setInterval> | undefined
    const onKeyUp = ({ key }: KeyboardEvent) => {
      if (!mayLead || (key !== 'Enter' && key !== ' ' && key !== 'Escape')) return
      clearInterval(looking)
      const end = Date.now() + leavesWithin
      if (!findPlace())
        looking = setInterval(() => {
          if (findPlace() || Date.now() > end) clearInterval(looking)
        }, 100)
    }
    const onPointerDown = () => {
      wasKey.current = false
      clearInterval(looking)
    }
    window.addEventListener('focusin', remember)
    window.addEventListener('keydown', onKeyDown, true)
    window.addEventListener('keyup', onKeyUp, true)
    window.addEventListener('pointerdown', onPointerDown, true)
    return () => {
      clearInterval(looking)
      window.removeEventListener('focusin', remember)
      window.removeEventListener('keydown', onKeyDown, true)
      window.removeEventListener('keyup', onKeyUp, true)
      window.removeEventListener('pointerdown', onPointerDown, true)
    }
  }, [page])
}
