import { takesLetters } from '../page/typingTarget.ts'

const candidates = [
  'a[href]',
  'button:not([disabled])',
  'input:not([disabled]):not([type="hidden"])',
  'select:not([disabled])',
  'textarea:not([disabled])',
  '[tabindex]',
  '[contenteditable]:not([contenteditable="false"])',
].join(',')

/** What Tab can reach, in document order. */
export function focusableIn(container: HTMLElement): HTMLElement[] {
  return [...container.querySelectorAll<HTMLElement>(candidates)].filter(
    (element) =>
      element.getAttribute('tabindex') !== '-1' &&
      (element.offsetWidth > 0 || element.offsetHeight > 0 || element === document.activeElement),
  )
}

let wasPointerLast = false
for (const kind of ['pointerdown', 'keydown'])
  globalThis.addEventListener?.(kind, () => (wasPointerLast = kind === 'pointerdown'), true)

let given: HTMLElement | null = null

/** Whether it has the focus from here, after a press of the pointer: nobody has chosen it for the keys. */
export const isGivenFocus = (element: HTMLElement): boolean => element === given

/**
 * Whether the element took the focus: one that is gone, hidden or disabled does not. After a press of the pointer only a
 * field gets a ring, which the browser would draw for a key that was pressed some time before.
 */
export function tryFocus(element: HTMLElement | null | undefined, options?: FocusOptions): boolean {
  if (!element?.isConnected) return false
  element.focus(wasPointerLast && !takesLetters(element) ? { ...options, focusVisible: false } : options)
  given = wasPointerLast ? element : null
  return document.activeElement === element
}

/** As the `ref` of a button that has the focus first. */
export const takeFocus = (element: HTMLElement | null): void => void tryFocus(element)

type TabPress = { readonly key: string; readonly shiftKey: boolean; readonly preventDefault: () => void }

/** Tab goes round inside the box. Between its edges the browser moves the focus itself. */
export function keepTabInside(event: TabPress, box: HTMLElement): void {
  if (event.key !== 'Tab') return
  const stops = focusableIn(box)
  const first = stops[0]
  const last = stops.at(-1)
  const focused = document.activeElement
  const outside = !box.contains(focused)
  const target = !first ? box : event.shiftKey ? last : first
  const atEdge = !first || outside || focused === (event.shiftKey ? first : last) || focused === box
  // From the box itself Tab goes on to its first stop as usual.
  if (!atEdge || (focused === box && first && !event.shiftKey)) return
  event.preventDefault()
  target?.focus()
}
