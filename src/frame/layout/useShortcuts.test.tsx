// @vitest-environment happy-dom
import { act, cleanup, renderHook } from '@testing-library/react'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { SettingsProvider, useSettings } from '@/settings/SettingsProvider.tsx'
import { pushLayer, removeLayer } from '@/ui/dialogs/dialogLayers.ts'
import { useNavGroups } from '../useNavGroups.ts'
import { useShortcuts } from './useShortcuts.ts'

const toggleSidebar = vi.fn()
const toggleMusic = vi.fn()
const press = (target: EventTarget = document.body, key = 'b') => {
  const event = new KeyboardEvent('keydown', { key, ctrlKey: true, bubbles: true, cancelable: true })
  target.dispatchEvent(event)
  return event
}

let settings: { readonly current: ReturnType<typeof useSettings> }
beforeEach(() => {
  localStorage.clear()
  vi.clearAllMocks()
  settings = renderHook(
    () => {
      useShortcuts({ toggleSidebar, toggleMusic })
      return useSettings()
    },
    { wrapper: SettingsProvider },
  ).result
})
afterEach(() => {
  cleanup()
  document.body.replaceChildren()
})

test('a shortcut runs and keeps the key from the browser', () => {
  expect(press().defaultPrevented).toBe(true)
  expect(press(document.body, 'B').defaultPrevented).toBe(true)
  expect(toggleSidebar).toHaveBeenCalledTimes(2)
})

test('two actions with the same keys both run', () => {
  const { shortcuts } = settings.current.settings
  act(() =>
    settings.current.updateSettings({
      shortcuts: { ...shortcuts, toggleMusic: shortcuts.toggleSidebar! },
    }),
  )
  press()
  expect(toggleSidebar).toHaveBeenCalledOnce()
  expect(toggleMusic).toHaveBeenCalledOnce()
})

test('a switch that was just pressed takes no shortcut', () => {
  const toggle = document.body.appendChild(document.createElement('input'))
  toggle.type = 'checkbox'
  press(toggle)
  expect(toggleSidebar).toHaveBeenCalledOnce()
})

test('a digit that the user has given to a shortcut opens no screen', () => {
  const digits = () => {
    const { result, unmount } = renderHook(() => useNavGroups(), { wrapper: SettingsProvider })
    unmount()
    return result.current.flatMap(({ items }) => items.flatMap(({ shortcut }) => shortcut ?? []))
  }
  expect(digits()).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9])
  const { shortcuts } = settings.current.settings
  const combo = { key: '3', ctrl: true, alt: false, shift: false, meta: false }
  act(() => settings.current.updateSettings({ shortcuts: { ...shortcuts, toggleSidebar: combo } }))
  expect(digits()).toEqual([1, 2, 4, 5, 6, 7, 8, 9])
  press(document.body, '3')
  expect(toggleSidebar).toHaveBeenCalledOnce()
})

test('text fields, lists to choose from, dialogs and keys already answered are left alone', () => {
  for (const kind of ['textarea', 'select']) press(document.body.appendChild(document.createElement(kind)))

  const layer = pushLayer()
  press()
  removeLayer(layer)

  const button = document.body.appendChild(document.createElement('button'))
  button.addEventListener('keydown', (event) => event.preventDefault())
  press(button)
  expect(toggleSidebar).not.toHaveBeenCalled()
})
