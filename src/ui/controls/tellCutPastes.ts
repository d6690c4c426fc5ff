import { toastSink } from '../toasts/toastSink.ts'

/**
 * A field with a `maxLength` keeps only the beginning of a paste or drop that is too long for it, without a word. Whoever
 * pastes looks at the next field already.
 */
export function tellCutPastes(page: Window): void {
  const onBeforeInput = ({ target, inputType, data }: InputEvent) => {
    if (!inputType.startsWith('insertFrom') || !data) return
    if (!(target instanceof HTMLInputElement || target instanceof HTMLTextAreaElement)) return
    const { maxLength, value, selectionStart, selectionEnd } = target
    const room = maxLength - value.length + (selectionEnd ?? 0) - (selectionStart ?? 0)
    // Blanks and empty lines at its end are no loss.
    if (maxLength >= 0 && data.replaceAll('\r\n', '\n').trimEnd().length > room)
      toastSink()?.('That was too long to fit here. Its end was left out.')
  }
  page.addEventListener('beforeinput', onBeforeInput, true)
}
