import { isTextField, takesLetters } from '../page/typingTarget.ts'
import { topLayer } from './dialogLayers.ts'
import { isGivenFocus } from './focusable.ts'

const controls = 'button, a[href], input, summary, [tabindex="0"]'
/** They choose what the next key presses. */
const leadingKeys = ['Tab', 'ArrowUp', 'ArrowDown', 'ArrowLeft', 'ArrowRight']
/** Milliseconds between a space and the word that it belongs to. */
const wordFollows = 1000

const hasWords = (text: HTMLElement): boolean =>
  ('value' in text ? String(text.value) : text.innerText).trim() !== ''

/** What the mouse has pressed last, until a key has led on. */
let pressed: Element | null = null

export const isAfterMouse = (): boolean => pressed !== null

/**
 * The mouse leaves the focus on what it has pressed, and a program leads it on to what comes then, but nobody has chosen
 * either for the keys. Until one of these leads on, a space presses nothing and scrolls, as it does where nothing has the
 * focus, and letters go on in the text that was being written.
 */
export function keepKeysFromMouse(page: Window): void {
  let written: EventTarget | null = null
  let text: HTMLElement | null = null
  let layer = topLayer()
  let spaceAt = -Infinity

  const onInput = ({ target }: Event) => {
    // A search goes through what is there: nobody writes on in it.
    written = target instanceof HTMLInputElement && target.type === 'search' ? null : target
  }
  const onPointerDown = ({ target }: PointerEvent) => {
    if (!(target instanceof Element)) return
    const control = target.closest(controls)
    // Its icon may be another one after the press.
    pressed = control ?? target
    const focused = document.activeElement
    // Whoever presses beside a text leaves it; several controls may be pressed one after the other.
    if (!control) text = null
    else if (isTextField(focused)) {
      text = focused === written ? (focused as HTMLElement) : null
      layer = topLayer()
    }
  }

  const onSpace = (event: KeyboardEvent, mouse: Element, focused: HTMLElement) => {
    if (!focused.matches(controls) || !(focused.contains(mouse) || isGivenFocus(focused))) return
    event.stopPropagation()
    focused.blur()
  }
  const onLetter = (event: KeyboardEvent) => {
    if (!text?.isConnected || !hasWords(text) || layer !== topLayer()) return
    event.stopPropagation()
    text.focus({ preventScroll: true })
    if (event.timeStamp - spaceAt < wordFollows) document.execCommand('insertText', false, ' ')
  }
  const onKeyDown = (event: KeyboardEvent) => {
    const { key } = event
    if (leadingKeys.includes(key)) pressed = text = null
    const focused = document.activeElement as HTMLElement
    const isTaken = takesLetters(focused) || focused.closest('[data-own-keys]') !== null
    if (!pressed || isTaken || key.length > 1 || event.isComposing) return
    if ((event.ctrlKey || event.metaKey || event.altKey) && !event.getModifierState('AltGraph')) return

    if (key === ' ') {
      spaceAt = event.timeStamp
      onSpace(event, pressed, focused)
    } else if (focused.contains(pressed) || focused === document.body) onLetter(event)
  }
  page.addEventListener('input', onInput, true)
  page.addEventListener('pointerdown', onPointerDown, true)
  page.addEventListener('keydown', onKeyDown, true)
}
