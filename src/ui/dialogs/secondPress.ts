import { isTypingTarget } from '../page/typingTarget.ts'

/** As long as a slow double click takes. */
const doublePressMs = 500
const kinds = ['keydown', 'pointermove', 'pointerdown', 'mousedown', 'click', 'dblclick'] as const

/** A click, or a key without a place. */
export type Press = Pick<Event, 'timeStamp'> & Partial<Pick<MouseEvent, 'clientX' | 'clientY'>>

/**
 * A double click or a double Enter on a form that is gone after the first: the second half is still meant for the form,
 * not for what the form has covered or for the button that opened it. Whoever has waited, or has led the pointer
 * elsewhere meanwhile, means a new press.
 */
export function ignoreSecondPress(first: Press): void {
  const over = new AbortController()
  const hear = (event: Event) => {
    // By the time of the press itself: a busy page hears of it late.
    if (event.timeStamp - first.timeStamp > doublePressMs) return over.abort()
    if (event instanceof KeyboardEvent) {
      if (event.key !== 'Enter' || isTypingTarget(event.target)) return
    } else {
      const { clientX, clientY } = event as MouseEvent
      // Not a number after a key, which has no place to leave.
      const way = Math.hypot(clientX - (first.clientX ?? NaN), clientY - (first.clientY ?? NaN))
      if (event.type === 'pointermove') return way >= 5 ? over.abort() : undefined
      if (!(way < 5)) return
    }
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  for (const kind of kinds) window.addEventListener(kind, hear, { capture: true, signal: over.signal })
  setTimeout(() => over.abort(), doublePressMs)
}
