import { useLayoutEffect, useState, type RefObject } from 'react'
import { isTextField } from '../page/typingTarget.ts'
import { useLatest } from '../page/useLatest.ts'
import { lockBodyScroll, pushLayer, removeLayer, topLayer, unlockBodyScroll } from './dialogLayers.ts'
import { keepTabInside, tryFocus } from './focusable.ts'
import './stayOnPage.ts'

type OverlayOptions = {
  /** Hears every key before anything inside does. True keeps it from everybody else. */
  readonly onKeyFirst?: (event: KeyboardEvent) => boolean | undefined
  /** An Escape that nothing inside has used. */
  readonly onEscape?: () => void
  /** Chooses what has the focus first; without it the box itself does. */
  readonly takeFocus?: (box: HTMLElement) => void
  /**
   * Nobody has opened it, so somebody may be in the middle of a word. A text that has the focus then keeps it, and all
   * keys but Escape stay with what lies under the overlay until the user turns to it.
   */
  readonly comesByItself?: boolean
}

/** A menu or picker that was opened from the overlay lies beside it and keeps its own keys. */
function isElsewhere(target: EventTarget | null, box: HTMLElement): boolean {
  const owner = target instanceof Element && target.closest('[role="dialog"], [role="menu"]')
  return Boolean(owner) && !box.contains(owner as Element)
}

/** A page that has just been loaded may have put the caret somewhere, but nobody has touched it yet. */
export const isSomebodyWriting = () =>
  isTextField(document.activeElement) && navigator.userActivation?.hasBeenActive !== false

/**
 * Whatever covers the page: it holds a layer, keeps Tab inside and the page still, and gives the focus back. A dialog
 * that opens over it takes all of that for as long as it is up.
 */
export function useOverlay(box: RefObject<HTMLElement | null>, options: OverlayOptions): void {
  // Read while drawing: a field with `autoFocus` has taken the focus before any effect runs.
  const [before] = useState(() => document.activeElement as HTMLElement | null)
  const latest = useLatest(options)

  useLayoutEffect(() => {
    const element = box.current
    if (!element) return
    const token = pushLayer()
    lockBodyScroll()
    let isWaiting = latest.current.comesByItself === true && isSomebodyWriting()
    const stopWaiting = () => (isWaiting = false)
    element.addEventListener('focusin', stopWaiting)
    if (!isWaiting) {
      if (latest.current.takeFocus) latest.current.takeFocus(element)
      else element.focus({ preventScroll: true })
    }
    const isUsedBeneath = () => isWaiting && document.activeElement !== document.body

    const hearFirst = (event: KeyboardEvent) => {
      if (topLayer() !== token || event.isComposing) return
      if (isUsedBeneath()) {
        // A field would take Escape as a wish to throw away what was typed.
        if (event.key !== 'Escape' || event.ctrlKey || event.altKey) return
        latest.current.onEscape?.()
      } else if (isElsewhere(event.target, element) || !latest.current.onKeyFirst?.(event)) return
      event.preventDefault()
      event.stopPropagation()
    }
    const onKeyDown = (event: KeyboardEvent) => {
      if (topLayer() !== token || event.defaultPrevented || event.isComposing || isUsedBeneath()) return
      if (event.key === 'Escape' && !event.ctrlKey && !event.altKey) {
        event.preventDefault()
        latest.current.onEscape?.()
      } else keepTabInside(event, element)
    }
    // The second half of a double click was meant for what the first half pressed, which lies under the box by now.
    let isPressedAnew = false
    const skipHalfPress = (event: MouseEvent) => {
      isPressedAnew ||= event.type === 'mousedown' && event.detail <= 1
      if (isPressedAnew || event.detail <= 1) return
      event.preventDefault()
      event.stopPropagation()
    }
    const presses = ['mousedown', 'click', 'dblclick'] as const
    for (const kind of presses) window.addEventListener(kind, skipHalfPress, true)
    window.addEventListener('keydown', hearFirst, true)
    window.addEventListener('keydown', onKeyDown)
    return () => {
      element.removeEventListener('focusin', stopWaiting)
      for (const kind of presses) window.removeEventListener(kind, skipHalfPress, true)
      window.removeEventListener('keydown', hearFirst, true)
      window.removeEventListener('keydown', onKeyDown)
      removeLayer(token)
      unlockBodyScroll()
      tryFocus(before)
    }
  }, [box, before, latest])
}
