// @vitest-environment happy-dom
import { expect, test } from 'vitest'
import { isBrowserCommand, takeBrowserKeys } from './pageKeys.ts'

const keys = (text: string) => {
  const parts = text.split(' ')
  return {
    key: parts.at(-1)!,
    ctrlKey: parts.includes('Ctrl'),
    metaKey: parts.includes('Command'),
    shiftKey: parts.includes('Shift'),
    altKey: parts.includes('Alt'),
  }
}

test.each([
  ['Ctrl r', true],
  ['Ctrl W', true],
  ['Alt ArrowLeft', true],
  ['F5', true],
  ['Ctrl b', true],
  ['Ctrl Shift Delete', true],
  ['Ctrl Shift C', true],
  ['Command Shift Backspace', true],
  ['Command Alt i', true],
  ['Shift Escape', true],
  ['Ctrl f', false],
  ['F3', false],
  ['Ctrl V', false],
  ['Ctrl Shift V', false],
  ['Ctrl Shift Z', false],
  ['Ctrl Shift End', false],
  ['Ctrl Shift +', false],
  ['Ctrl Alt q', false],
  ['Ctrl ArrowLeft', false],
  ['Ctrl =', false],
  ['r', false],
])('%s is the browser’s: %s', (text, expected) => {
  expect(isBrowserCommand(keys(text), false)).toBe(expected)
})

test('rich text keeps its formatting keys', () => {
  expect(isBrowserCommand(keys('Ctrl b'), true)).toBe(false)
  expect(isBrowserCommand(keys('Ctrl Shift I'), true)).toBe(true)
})

test('a key that a popover keeps to itself does not reach the browser either', () => {
  takeBrowserKeys()
  document.body.addEventListener('keydown', (event) => event.stopPropagation())
  const reachesBrowser = (key: string) =>
    document.body.dispatchEvent(new KeyboardEvent('keydown', { key, bubbles: true, cancelable: true }))
  expect(['F5', 'a'].map(reachesBrowser)).toEqual([false, true])
})
