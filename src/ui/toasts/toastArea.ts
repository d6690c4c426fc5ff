/** The part of the window that toasts cover; nothing while there are none. */
export function toastArea(): DOMRect | undefined {
  const area = document.querySelector('[data-toasts]')?.getBoundingClientRect()
  return area && area.height > 0 ? area : undefined
}
