/*
 * Pins down how combinations are written as labels, where Meta is left out, and when two of them
 * count as equal.
 */
import { expect, test } from 'vitest'
import { comboLabel, sameCombo } from './keyCombo.ts'

test.each([
  [{ key: 'b', ctrl: true }, 'Ctrl+B'],
  [{ key: 'Enter', ctrl: true, alt: true, shift: true, meta: true }, 'Ctrl+Alt+Shift+Enter'],
  [{ key: ' ', alt: true }, 'Alt+Space'],
  [{ key: '+', ctrl: true }, 'Ctrl+Plus'],
  [{ key: 'ArrowUp', shift: true }, 'Shift+Up'],
  [null, ''],
])('%o reads %s', (combo, label) => expect(comboLabel(combo)).toBe(label))

test('a missing flag counts as not held, and letters match in either case', () => {
  expect(sameCombo({ key: 'K', ctrl: true }, { key: 'k', ctrl: true, alt: false })).toBe(true)
  expect(sameCombo({ key: 'k', ctrl: true }, { key: 'k', ctrl: true, shift: true })).toBe(false)
  // Two absent combinations do not match, so unset shortcuts never clash with each other.
  expect(sameCombo(null, null)).toBe(false)
})
