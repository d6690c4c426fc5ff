// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import userEvent from '@testing-library/user-event'
import { useState } from 'react'
import { afterEach, expect, test, vi } from 'vitest'
import { InlineField } from './InlineField.tsx'

// The mocks are restored here because one test replaces `document.hasFocus`, which would otherwise
// tell later tests that the window has lost focus.
afterEach(() => {
  cleanup()
  vi.restoreAllMocks()
})

/**
 * `Words` keeps `isEditing` itself, so `onClose` swaps the input for a button, and `hear` passes
 * new stored words into the same open field instead of mounting another.
 */
function open() {
  const saved: string[] = []
  function Words({ stored }: { readonly stored: string }) {
    const [isEditing, setIsEditing] = useState(true)
    return isEditing ? (
      <InlineField value={stored} onSave={(text) => saved.push(text)} onClose={() => setIsEditing(false)} />
    ) : (
      <button type="button">{stored}</button>
    )
  }
  const page = render(<Words stored="Run" />)
  return {
    saved,
    field: screen.getByRole<HTMLInputElement>('textbox'),
    /** What another PC has written. */
    hear: (stored: string) => page.rerender(<Words stored={stored} />),
    leave: page.unmount,
  }
}

test.each([
  ['Enter', '{Enter}', ['Run far']],
  ['Tab', '{Tab}', ['Run far']],
  ['Escape', '{Escape}', []],
  ['another page', '', ['Run far']],
])('%s ends a line, which is saved once or given up', async (_name, key, expected) => {
  const { saved, leave } = open()
  // The row without a key types "Run far " and relies on leaving alone; the space at the end must
  // not be saved.
  await userEvent.type(screen.getByRole('textbox'), ` far ${key}`)
  // After Enter or Tab, leaving must not save a second time. After Escape it must not save at all.
  leave()
  expect(saved).toEqual(expected)
})

test.each([
  ['was only opened', ''],
  ['reads as before', ' far{Backspace>4/}'],
])('a line that %s leaves what another PC wrote meanwhile', async (_name, keys) => {
  const { saved, field, hear, leave } = open()
  // The second row types four characters and deletes four, so the field reads "Run" again and
  // counts as unchanged.
  if (keys) await userEvent.type(field, keys)
  hear('Run a marathon')
  expect(field.value).toBe('Run a marathon')
  leave()
  expect(saved).toEqual([])
})

test('words on several lines do not run together', async () => {
  const { saved, field, hear } = open()
  // A one-line input cannot hold the line break, so a space has to take its place, or the words
  // would read "Iwant".
  hear('Because I\nwant to')
  await userEvent.type(field, '!{Enter}')
  expect(saved).toEqual(['Because I want to!'])
})

test('after a look at another window the line goes on where it was, and is already saved', async () => {
  const { saved, field, hear, leave } = open()
  await userEvent.type(field, ' far ')
  // The blur comes while the document has no focus, which sets another window apart from another
  // field: the line is saved, but the input stays.
  vi.spyOn(document, 'hasFocus').mockReturnValue(false)
  fireEvent.blur(field)
  expect(saved).toEqual(['Run far'])
  // The saved words come back without the space that was typed last. Were they put into the field,
  // "away" would make "Run faraway".
  hear('Run far')
  vi.restoreAllMocks()
  await userEvent.type(field, 'away')
  leave()
  expect(saved).toEqual(['Run far', 'Run far away'])
})

test('a line that could not be saved stays, and Enter tries again', async () => {
  let isFull = true
  // The save answers false while `isFull` holds, without throwing.
  const onSave = vi.fn((_text: string) => Promise.resolve(!isFull))
  const onClose = vi.fn()
  render(<InlineField value="Run" onSave={onSave} onClose={onClose} />)
  const field = screen.getByRole<HTMLInputElement>('textbox')
  await userEvent.type(field, ' far{Enter}')
  // Tab after the failed Enter must not close the line either, so the count of closes is still 0.
  await userEvent.tab()
  expect([field.value, onClose.mock.calls.length]).toEqual(['Run far', 0])
  isFull = false
  await userEvent.type(field, '{Enter}')
  expect(onSave.mock.calls.at(-1)).toEqual(['Run far'])
  expect(onClose).toHaveBeenCalled()
})
