import { topLayer } from './dialogLayers.ts'

/** The mouse's buttons for the page before and after. */
const thumbButtons = [3, 4]

/** A slip of the thumb leaves a dialog where it is, with the caret in it; other ways to a page ask a filled form first. */
function stayUnderDialog(event: MouseEvent): void {
  if (topLayer() && thumbButtons.includes(event.button)) event.preventDefault()
}

if (typeof window !== 'undefined')
  // The first leaves the caret where it is, the second the page.
  for (const kind of ['mousedown', 'mouseup'] as const) window.addEventListener(kind, stayUnderDialog, true)
