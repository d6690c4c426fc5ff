// @vitest-environment happy-dom
import { act, cleanup, render } from '@testing-library/react'
import { afterEach, expect, test, vi } from 'vitest'
import { openPageDatabase } from '../../tests/pageDatabase.ts'
import { defaultSettings } from '@/settings/defaultSettings.ts'
import { SettingsProvider } from '@/settings/SettingsProvider.tsx'
import { takeRestoredValues } from '@/store/backup.ts'
import { CaptureHotkeySync } from './mainWindowLinks.tsx'

afterEach(cleanup)

const usual = defaultSettings.notes.captureHotkey
const own = 'CommandOrControl+Alt+N'
const withHotkey = (captureHotkey: string) => JSON.stringify({ ...defaultSettings, notes: { captureHotkey } })

test.each([usual, 'CommandOrControl+Alt+K'])(
  'the hotkey of a restored backup, %s, is in force at once',
  async (restored) => {
    localStorage.setItem('app-settings', withHotkey(own))
    await openPageDatabase()
    let registered = usual
    Object.assign(window.AppBridge!, {
      setCaptureHotkey: vi.fn(async (wanted: string) => ((registered = wanted), true)),
    })
    const open = async () => {
      const page = render(
        <SettingsProvider>
          <CaptureHotkeySync />
        </SettingsProvider>,
      )
      await act(async () => {})
      return page
    }
    const before = await open()
    expect(registered).toBe(own)
    await act(() => takeRestoredValues({ 'app-settings': withHotkey(restored) }))
    // The page starts again, and the desktop does not.
    before.unmount()
    await open()
    expect(registered).toBe(restored)
  },
)
