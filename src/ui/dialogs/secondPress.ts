import { isTypingTarget } from '../page/typingTarget.ts'

/** As long as a slow double click takes. */
const secondPressMs = 500
const kinds = ['keydown', 'pointerdown', 'mousedown', 'click', 'dblclick'] as const

/**
 * A double click or a double Enter on a form that is gone after the first: the second half is still meant for the form,
 * not for what the form has covered or for the button that opened it.
 */
export function ignoreSecondPress(pressed: Pick<MouseEvent, 'clientX' | 'clientY'> | null): void {
  const isSecond = (event: Event) => {
    if (event instanceof KeyboardEvent) return event.key === 'Enter' && !isTypingTarget(event.target)
    const { clientX, clientY } = event as MouseEvent
    return pressed !== null && Math.hypot(clientX - pressed.clientX, clientY - pressed.clientY) < 5
  }
  const ignore = (event: Event) => {
    if (!isSecond(event)) return
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  for (const kind of kinds) window.addEventListener(kind, ignore, true)
  setTimeout(() => {
    for (const kind of kinds) window.removeEventListener(kind, ignore, true)
  }, secondPressMs)
}
