import { expect, test } from 'vitest'
import { parseAccelerator } from './accelerator.ts'

test.each([
  ['CommandOrControl+Shift+Space', { modifiers: 5, keysym: 'space' }],
  ['Control+Alt+K', { modifiers: 12, keysym: 'k' }],
  ['Control+ArrowUp', { modifiers: 4, keysym: 'Up' }],
  ['Control+Plus', { modifiers: 4, keysym: 'plus' }],
  ['Control++', { modifiers: 4, keysym: 'plus' }],
  ['F13', { modifiers: 0, keysym: 'F13' }],
  ['Control+', null],
  ['Hyper+K', null],
  ['Control+F25', null],
  ['Control+constructor', null],
  ['', null],
])('the key combination %j', (text, expected) => {
  expect(parseAccelerator(text)).toEqual(expected)
})
