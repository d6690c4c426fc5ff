import { expect, test } from 'vitest'
import { isBrowserCommand } from './pageKeys.ts'

const keys = (text: string) => {
  const parts = text.split(' ')
  return {
    key: parts.at(-1)!,
    ctrlKey: parts.includes('Ctrl'),
    metaKey: false,
    altKey: parts.includes('Alt'),
  }
}

test.each([
  ['Ctrl r', true],
  ['Ctrl W', true],
  ['Alt ArrowLeft', true],
  ['F5', true],
  ['Ctrl b', true],
  ['Ctrl V', false],
  ['Ctrl Alt q', false],
  ['Ctrl ArrowLeft', false],
  ['Ctrl =', false],
  ['r', false],
])('%s is the browser’s: %s', (text, expected) => {
  expect(isBrowserCommand(keys(text), false)).toBe(expected)
})

test('rich text keeps its formatting keys', () => {
  expect(isBrowserCommand(keys('Ctrl b'), true)).toBe(false)
})
