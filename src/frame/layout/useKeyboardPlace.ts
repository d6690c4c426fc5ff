import { useEffect, useRef, type RefObject } from 'react'
import { useLocation } from 'react-router-dom'
import { topLayer } from '@/ui/dialogs/dialogLayers.ts'
import { focusableIn, tryFocus } from '@/ui/dialogs/focusable.ts'

/** Milliseconds: what was pressed may be written first, and then leave slowly. */
const leavesWithin = 2000

const isNowhere = () => document.activeElement === null || document.activeElement === document.body

/**
 * Who works with the keyboard always stands somewhere: a new page takes the focus with it, and where a pressed control
 * goes away, the nearest one takes its place.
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
    /** The last place and all that it stood in, from the inside out. */
    let places: readonly HTMLElement[] = []
    const remember = ({ target }: FocusEvent) => {
      const chain: HTMLElement[] = []
      for (
        let place = target;
        place instanceof HTMLElement && place !== document.body;
        place = place.parentElement
      )
        chain.push(place)
      places = chain
    }
    const findPlace = () => {
      if (!isNowhere() || places[0]?.isConnected !== false) return false
      const near = places.find((place) => place.isConnected && focusableIn(place).length > 0)
      return near !== undefined && tryFocus(focusableIn(near)[0])
    }
    const onKeyDown = (event: KeyboardEvent) => {
      wasKey.current = true
      if (event.key === 'Tab' && findPlace()) event.preventDefault()
    }
    let looking: ReturnType<typeof setInterval> | undefined
    const onKeyUp = ({ key }: KeyboardEvent) => {
      if (key !== 'Enter' && key !== ' ') return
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
  }, [])
}
