import { topLayer } from './dialogLayers.ts'

/** The mouse's buttons for the page before and after. */
const thumbButtons = [3, 4]

/** A slip of the thumb would take an open form away with its page, and all that was typed there. */
function stayUnderDialog(event: MouseEvent): void {
  if (topLayer() && thumbButtons.includes(event.button)) event.preventDefault()
}

if (typeof window !== 'undefined')
  // The first leaves the caret where it is, the second the page.
  for (const kind of ['mousedown', 'mouseup'] as const) window.addEventListener(kind, stayUnderDialog, true)
