// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { ToastProvider } from '@/ui/toasts/toasts.tsx'
import { CaptureHotkeyPicker } from './CaptureHotkeyPicker.tsx'

// Both undo what a test leaves behind: the rendered page, and the global AppBridge that would
// otherwise still answer in a later test.
afterEach(() => {
  cleanup()
  vi.unstubAllGlobals()
})

test('a shortcut that is taken is said under the picker, and the next one is kept', async () => {
  const asked: string[] = []
  // push returns the new length of the list, so the first request answers false (taken) and later
  // ones answer true.
  vi.stubGlobal('AppBridge', { setCaptureHotkey: async (hotkey: string) => asked.push(hotkey) !== 1 })
  render(
    <SettingsProvider>
      <ToastProvider>
        <CaptureHotkeyPicker />
      </ToastProvider>
    </SettingsProvider>,
  )
  const listen = () => fireEvent.click(screen.getByTitle('Click, then press a new shortcut'))

  listen()
  // Shift alone is no modifier here. The recorder shows its hint but goes on listening, which is
  // why the next key press needs no new click.
  fireEvent.keyDown(document.body, { key: 'K', shiftKey: true })
  screen.getByText('Use Ctrl or Alt with a key.')
  screen.getByText('Press keys… (Esc cancels)')
  fireEvent.keyDown(document.body, { key: 'k', metaKey: true })
  await screen.findByText('Ctrl + K is taken by another app. Try another.')

  listen()
  fireEvent.keyDown(document.body, { key: ' ', altKey: true })
  await screen.findByText('Capture shortcut: Alt + Space')
  expect(screen.queryByRole('alert')).toBeNull()
  // No key press in this test asks for the middle entry: swapHotkey sends it after Ctrl + K was
  // refused.
  expect(asked).toEqual(['CommandOrControl+K', 'CommandOrControl+Shift+Space', 'Alt+Space'])
})
