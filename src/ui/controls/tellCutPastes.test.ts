// @vitest-environment happy-dom
import { expect, onTestFinished, test, vi } from 'vitest'
import { setToastSink } from '../toasts/toastSink.ts'
import { tellCutPastes } from './tellCutPastes.ts'

// Once for the whole file: each call adds a listener of its own, and two would tell a cut twice.
tellCutPastes(window)

// The field holds 10, so 'Hello ' leaves room for 4 and '01234' is cut. With all of it selected
// the room is 10 - 6 + 6 = 10. A line break counts as one, which makes '01\r\n23' five long.
test.each([
  ['fits', 'input', 'Hello ', false, '0123', false],
  ['is one letter too long', 'input', 'Hello ', false, '01234', true],
  ['takes the place of what is selected', 'input', 'Hello ', true, '0123456789', false],
  ['comes with the end of its line', 'input', 'Hello ', false, '0123\r\n', false],
  ['has two lines', 'textarea', 'Hello', false, '01\r\n23', false],
  ['meets a full field', 'textarea', '0123456789', false, 'x', true],
] as const)('a paste that %s', (_, kind, value, isSelected, data, isCut) => {
  const toast = vi.fn(() => '')
  setToastSink(toast)
  const field = document.createElement(kind)
  onTestFinished(() => (setToastSink(null), field.remove()))
  document.body.append(field)
  field.maxLength = 10
  field.value = value
  field.setSelectionRange(isSelected ? 0 : value.length, value.length)
  const paste = (inputType: string) =>
    field.dispatchEvent(new InputEvent('beforeinput', { inputType, data, bubbles: true }))
  // The same text typed instead of pasted is not told.
  paste('insertText')
  expect(toast).not.toHaveBeenCalled()
  paste('insertFromPaste')
  expect(toast).toHaveBeenCalledTimes(isCut ? 1 : 0)
})
