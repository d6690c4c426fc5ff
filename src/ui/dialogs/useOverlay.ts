import { useEffect, useEffectEvent, useLayoutEffect, useRef, type RefObject } from 'react'
import {
  lockBodyScroll,
  pushLayer,
  removeLayer,
  topLayer,
  unlockBodyScroll,
  type LayerToken,
} from './dialogLayers.ts'
import { focusableIn, tryFocus } from './focusable.ts'

/** Answers whether the key was its own. */
type KeyAnswer = (event: KeyboardEvent) => boolean

function cycleFocus(box: HTMLElement, backwards: boolean): void {
  const stops = focusableIn(box)
  const current = stops.indexOf(document.activeElement as HTMLElement)
  const next = backwards ? (current <= 0 ? stops.length - 1 : current - 1) : (current + 1) % stops.length
  stops[next]?.focus()
}

/**
 * An overlay that has the whole window: it holds a layer, keeps Tab inside, hears keys before the page does, and gives
 * the focus back. A dialog that opens over it takes all of that for as long as it is up.
 */
export function useOverlay(box: RefObject<HTMLElement | null>, answer: KeyAnswer): void {
  const layer = useRef<LayerToken>(undefined)

  useLayoutEffect(() => {
    const before = document.activeElement as HTMLElement | null
    const token = pushLayer()
    layer.current = token
    lockBodyScroll()
    box.current?.focus({ preventScroll: true })
    return () => {
      removeLayer(token)
      unlockBodyScroll()
      tryFocus(before)
    }
  }, [box])

  const onKeyDown = useEffectEvent((event: KeyboardEvent) => {
    if (event.ctrlKey || event.altKey || event.metaKey || event.isComposing) return
    if (topLayer() !== layer.current) return
    if (event.key === 'Tab') {
      if (box.current) cycleFocus(box.current, event.shiftKey)
    } else if (!answer(event)) return
    event.preventDefault()
    event.stopPropagation()
  })

  useEffect(() => {
    const listener = (event: KeyboardEvent) => onKeyDown(event)
    window.addEventListener('keydown', listener, true)
    return () => window.removeEventListener('keydown', listener, true)
  }, [])
}
