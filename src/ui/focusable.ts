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

/** Whether the element took the focus: one that is gone, hidden or disabled does not. */
export function tryFocus(element: HTMLElement | null | undefined): boolean {
  if (!element?.isConnected) return false
  element.focus()
  return document.activeElement === element
}
