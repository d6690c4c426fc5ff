/*
 * Checks that combinations survive the trip to the desktop's text form and back, including keys
 * that need a special name.
 */
import { expect, it } from 'vitest'
import { acceleratorOf, comboOfAccelerator, comboParts } from './keyCaps.ts'

const combo = (key: string, ...held: string[]) => ({
  key,
  ctrl: held.includes('ctrl'),
  alt: held.includes('alt'),
  shift: held.includes('shift'),
  meta: false,
})

it.each([
  [combo(' ', 'ctrl', 'shift'), 'CommandOrControl+Shift+Space', 'Ctrl Shift Space'],
  [combo('n', 'ctrl', 'alt'), 'CommandOrControl+Alt+N', 'Ctrl Alt N'],
  [combo('ArrowUp', 'alt'), 'Alt+Up', 'Alt ↑'],
  [combo('+', 'ctrl'), 'CommandOrControl+Plus', 'Ctrl +'],
])('%j goes to the desktop as %s and comes back', (pressed, accelerator, caps) => {
  expect(acceleratorOf(pressed)).toBe(accelerator)
  // Compared through its caps and text, not as an object, because a letter returns in upper case:
  // 'n' comes back as 'N'.
  const back = comboOfAccelerator(accelerator)
  expect(comboParts(back).join(' ')).toBe(caps)
  expect(acceleratorOf(back)).toBe(accelerator)
})
