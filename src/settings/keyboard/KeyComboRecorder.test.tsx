// @vitest-environment happy-dom
import { cleanup, fireEvent, render, screen, waitFor } from '@testing-library/react'
import { afterEach, expect, it, vi } from 'vitest'
import type { AppBridge } from '@bridge/appBridge.ts'
import { dialogLayers } from '@/ui/dialogs/dialogLayers.ts'
import { CaptureHotkeyField } from './CaptureHotkeyField.tsx'
import { defaultSettings } from '../settings.ts'
import { ShortcutListEditor } from './ShortcutListEditor.tsx'

// Unmounting also runs the recorder's effect cleanup, which takes its window listeners and its
// layer away. The stubbed globals must go too, or a later test would find an earlier test's
// bridge.
afterEach(() => {
  cleanup()
  vi.unstubAllGlobals()
})

/**
 * The name comes from the visually hidden text in the button; the key caps are aria-hidden, so it
 * stays the same whatever combination is set. The click starts listening.
 */
const listen = (label: string) =>
  fireEvent.click(screen.getByRole('button', { name: `${label}: change shortcut` }))

it('keeps the keys to itself, refuses a taken or bare combination and goes on listening', () => {
  const onChange = vi.fn()
  const other = vi.fn()
  // Stands for another shortcut handler on the page. The recorder listens on window in the capture
  // phase, so it can stop a key before it gets this far.
  document.addEventListener('keydown', other)
  render(<ShortcutListEditor shortcuts={defaultSettings.shortcuts} onChange={onChange} />)
  listen('Go to Tasks')
  expect(dialogLayers).toHaveLength(1)

  fireEvent.keyDown(document.body, { key: 'd', altKey: true })
  expect(screen.getByRole('alert').textContent).toBe('Already used for "Go to Dashboard". Pick another.')
  // Shift alone does not count as a modifier, so this is refused by the recorder itself and never
  // reaches the list's duplicate check.
  fireEvent.keyDown(document.body, { key: 'K', shiftKey: true })
  expect(screen.getByRole('alert').textContent).toBe('Hold Ctrl or Alt with the key.')
  expect(onChange).not.toHaveBeenCalled()

  // A lone Control press is among the unfinished keys: it is swallowed without a message, and the
  // next press completes the combination.
  fireEvent.keyDown(document.body, { key: 'Control', ctrlKey: true, shiftKey: true })
  fireEvent.keyDown(document.body, { key: 'K', ctrlKey: true, shiftKey: true })
  expect(onChange).toHaveBeenCalledExactlyOnceWith({
    ...defaultSettings.shortcuts,
    goToTasks: { key: 'K', ctrl: true, alt: false, shift: true, meta: false },
  })
  expect(other).not.toHaveBeenCalled()
  expect(dialogLayers).toHaveLength(0)
  // With listening over, the window listeners are gone and an ordinary key reaches the page again.
  fireEvent.keyDown(document.body, { key: 'x' })
  expect(other).toHaveBeenCalledOnce()
  document.removeEventListener('keydown', other)
})

it('gives the old quick-capture hotkey back when the new one is taken', async () => {
  const asked: string[] = []
  // push returns the new length, so the first request answers false (1 !== 1) and the second, for
  // the old hotkey, answers true.
  const setCaptureHotkey = async (accelerator: string) => asked.push(accelerator) !== 1
  vi.stubGlobal('AppBridge', { setCaptureHotkey } satisfies Partial<AppBridge>)
  const onChange = vi.fn()
  const notify = vi.fn()
  render(<CaptureHotkeyField value="CommandOrControl+Shift+Space" onChange={onChange} notify={notify} />)
  listen('Quick capture shortcut')
  // Meta satisfies the recorder's own check; the refusal comes from the hotkey field, which
  // insists on Ctrl or Alt.
  fireEvent.keyDown(document.body, { key: 'n', metaKey: true })
  expect(screen.getByRole('alert').textContent).toBe('Hold Ctrl or Alt with the key.')
  fireEvent.keyDown(document.body, { key: 'n', ctrlKey: true, altKey: true })
  await waitFor(() =>
    expect(notify).toHaveBeenCalledWith('Ctrl + Alt + N is already used by another app.', 'error'),
  )
  expect(asked).toEqual(['CommandOrControl+Alt+N', 'CommandOrControl+Shift+Space'])
  expect(onChange).not.toHaveBeenCalled()
})

it('offers a command where the desktop holds every hotkey itself', async () => {
  const writeText = vi.fn(async () => {})
  vi.stubGlobal('navigator', { ...navigator, clipboard: { writeText } })
  vi.stubGlobal('AppBridge', {
    getCaptureCommand: async () => 'node main.js --capture',
  } as Partial<AppBridge>)
  render(<CaptureHotkeyField value="CommandOrControl+K" onChange={() => {}} notify={() => {}} />)
  // The command arrives through a promise after the first render, hence the waiting query.
  fireEvent.click(await screen.findByRole('button', { name: 'Copy command' }))
  expect(writeText).toHaveBeenCalledExactlyOnceWith('node main.js --capture')
  await screen.findByRole('button', { name: 'Copied' })
})
