import { useLayoutEffect, useState, type RefObject } from 'react'
import { isTextField } from '../page/typingTarget.ts'
import { useLatest } from '../page/useLatest.ts'
import { lockBodyScroll, pushLayer, removeLayer, topLayer, unlockBodyScroll } from './dialogLayers.ts'
import { keepTabInside, tryFocus } from './focusable.ts'
import './stayOnPage.ts'
import { useEscape } from './useEscape.ts'

type OverlayOptions = {
  /** Hears every key before anything inside does. True keeps it from everybody else. */
  readonly onKeyFirst?: (event: KeyboardEvent) => boolean | undefined
  /** An Escape that nothing inside has used. */
  readonly onEscape?: () => void
  /** Chooses what has the focus first; without it the box itself does. */
  readonly takeFocus?: (box: HTMLElement) => void
  /**
   * Nobody has opened it, so somebody may be in the middle of a word. It then covers nothing and hears Escape alone
   * until the user turns to it.
   */
  readonly comesByItself?: boolean
}

/** A menu or picker that was opened from the overlay lies beside it and keeps its own keys. */
function isElsewhere(target: EventTarget | null, box: HTMLElement): boolean {
  const owner = target instanceof Element && target.closest('[role="dialog"], [role="menu"]')
  return Boolean(owner) && !box.contains(owner as Element)
}

/** Whether a key pressed now has a meaning where the focus is: a letter in a text, or Space in what says `data-own-keys`. */
export function isSomebodyBusy(): boolean {
  const focused = document.activeElement
  // A page that has just been loaded may have put the caret somewhere, but nobody has touched it yet.
  const isWriting = isTextField(focused) && navigator.userActivation?.hasBeenActive !== false
  return isWriting || Boolean(focused?.closest('[data-own-keys]'))
}

/**
 * Whatever covers the page: it holds a layer, keeps Tab inside and the page still, and gives the focus back. A dialog
 * that opens over it takes all of that for as long as it is up. Answers whether it still waits for the user to turn to it.
 */
export function useOverlay(box: RefObject<HTMLElement | null>, options: OverlayOptions): boolean {
  // Where the user comes from; undefined while they are still there. Read while drawing: a field with `autoFocus` has
  // taken the focus before any effect runs.
  const [before, setBefore] = useState(() =>
    options.comesByItself && isSomebodyBusy() ? undefined : (document.activeElement as HTMLElement | null),
  )
  const isWaiting = before === undefined
  const latest = useLatest(options)
  useEscape(isWaiting, () => latest.current.onEscape?.())

  useLayoutEffect(() => {
    const element = box.current
    if (!element) return
    if (before === undefined) {
      const turnTo = ({ relatedTarget }: FocusEvent) => setBefore(relatedTarget as HTMLElement | null)
      element.addEventListener('focusin', turnTo)
      return () => element.removeEventListener('focusin', turnTo)
    }
    const token = pushLayer()
    lockBodyScroll()
    if (latest.current.takeFocus) latest.current.takeFocus(element)
    else element.focus({ preventScroll: true })

    const hearFirst = (event: KeyboardEvent) => {
      if (topLayer() !== token || event.isComposing) return
      if (isElsewhere(event.target, element) || !latest.current.onKeyFirst?.(event)) return
      event.preventDefault()
      event.stopPropagation()
    }
    const onKeyDown = (event: KeyboardEvent) => {
      if (topLayer() !== token || event.defaultPrevented || event.isComposing) return
      if (event.key === 'Escape' && !event.ctrlKey && !event.altKey) {
        event.preventDefault()
        latest.current.onEscape?.()
      } else keepTabInside(event, element)
    }
    window.addEventListener('keydown', hearFirst, true)
    window.addEventListener('keydown', onKeyDown)
    return () => {
      window.removeEventListener('keydown', hearFirst, true)
      window.removeEventListener('keydown', onKeyDown)
      removeLayer(token)
      unlockBodyScroll()
      tryFocus(before, { preventScroll: true })
    }
  }, [box, before, latest])
  return isWaiting
}
