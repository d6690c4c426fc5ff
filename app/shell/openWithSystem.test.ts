import { expect, test } from 'vitest'
import { openableAddress } from './openWithSystem.ts'

test.each([
  ['https://example.com/a b', 'https://example.com/a%20b'],
  ['mailto:me@example.com', 'mailto:me@example.com'],
  ['file:///etc/passwd', null],
  ['ms-settings:display', null],
  ['javascript:alert(1)', null],
  ['\\\\server\\share', null],
  ['--help', null],
])('the address %s opens as %s', (address, expected) => {
  expect(openableAddress(address)).toBe(expected)
})
