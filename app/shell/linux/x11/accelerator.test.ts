import { expect, test } from 'vitest'
import { parseAccelerator } from './accelerator.ts'

test.each([
  ['CommandOrControl+Shift+Space', { modifiers: 5, keysym: 0x20 }],
  ['Control+Alt+K', { modifiers: 12, keysym: 0x6b }],
  ['Control+ArrowUp', { modifiers: 4, keysym: 0xff52 }],
  ['Control+Plus', { modifiers: 4, keysym: 0x2b }],
  ['Control++', { modifiers: 4, keysym: 0x2b }],
  ['Control+Shift+!', { modifiers: 5, keysym: 0x21 }],
  ['F13', { modifiers: 0, keysym: 0xffca }],
  ['Control+', null],
  ['Hyper+K', null],
  ['Control+F25', null],
  ['Control+constructor', null],
  ['', null],
])('the key combination %j', (text, expected) => {
  expect(parseAccelerator(text)).toEqual(expected)
})
