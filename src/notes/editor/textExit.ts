import { focusableIn, tryFocus } from '@/ui/dialogs/focusable.ts'

/** For screen readers. */
export const tabHint = 'Tab writes in the text. Press Escape and then Tab to leave it.'

/**
 * For a text in which Tab writes. An Escape that no menu has used goes on to the page, which may lead the user elsewhere;
 * where the caret stays and `state` is still the same, the next Tab leaves the text. Answers whether it did.
 */
export function createTextExit(): (event: KeyboardEvent, text: HTMLElement, state: unknown) => boolean {
  let escapedIn: unknown
  return (event, text, state) => {
    if (event.key === 'Escape' && !event.isComposing) escapedIn = state
    if (event.key !== 'Tab' || escapedIn !== state) return false
    event.preventDefault()
    // The boxes and buttons inside the text are not the way out.
    const stops = focusableIn(document.body).filter((stop) => stop === text || !text.contains(stop))
    const at = stops.indexOf(text)
    const others = [...stops.slice(at + 1), ...stops.slice(0, at)]
    return (event.shiftKey ? others.reverse() : others).some((stop) => tryFocus(stop))
  }
}
