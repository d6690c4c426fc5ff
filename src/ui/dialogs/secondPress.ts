import { isTypingTarget } from '../page/typingTarget.ts'

/** As long as a slow double click takes. */
const doublePressMs = 500
const kinds = ['keydown', 'pointermove', 'pointerdown', 'mousedown', 'click', 'dblclick'] as const

type Press = { readonly at: number; readonly x: number; readonly y: number }
let lastPress: Press | null = null

// Heard from the start and before everything else: a fast form is gone before the press has reached its own button.
if (typeof window !== 'undefined') {
  window.addEventListener(
    'pointerdown',
    ({ timeStamp, clientX, clientY }) => void (lastPress = { at: timeStamp, x: clientX, y: clientY }),
    true,
  )
  window.addEventListener(
    'keydown',
    // A key has no place, and every distance from there is not a number.
    ({ key, timeStamp }) => key === 'Enter' && (lastPress = { at: timeStamp, x: NaN, y: NaN }),
    true,
  )
}

/**
 * A double click or a double Enter on a form that is gone after the first: the second half is still meant for the form,
 * not for what the form has covered or for the button that opened it. Whoever has waited, or has led the pointer
 * elsewhere meanwhile, means a new press.
 */
export function ignoreSecondPress(): void {
  if (!lastPress) return
  const first = lastPress
  const over = new AbortController()
  const hear = (event: Event) => {
    // By the time of the press itself: a busy page hears of it late.
    if (event.timeStamp - first.at > doublePressMs) return over.abort()
    if (event instanceof KeyboardEvent) {
      if (event.key !== 'Enter' || isTypingTarget(event.target)) return
    } else {
      const { clientX, clientY } = event as MouseEvent
      const distance = Math.hypot(clientX - first.x, clientY - first.y)
      if (event.type === 'pointermove') return distance >= 5 ? over.abort() : undefined
      if (!(distance < 5)) return
    }
    event.preventDefault()
    event.stopImmediatePropagation()
  }
  for (const kind of kinds) window.addEventListener(kind, hear, { capture: true, signal: over.signal })
  setTimeout(() => over.abort(), doublePressMs)
}
