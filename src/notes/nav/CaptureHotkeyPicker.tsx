/*
 * Lets the user press a new shortcut for quick capture. A recorded combination is turned into an
 * accelerator, offered through swapHotkey and saved in the settings only once that has accepted
 * it. A refusal goes back to the recorder as text, and the old shortcut stays in the settings.
 */
import { OrCaptureCommand, swapHotkey } from '@/settings/keyboard/CaptureHotkeyField.tsx'
import { acceleratorOf, comboOfAccelerator, comboParts } from '@/settings/keyboard/keyCaps.ts'
import { KeyComboRecorder } from '@/settings/keyboard/KeyComboRecorder.tsx'
import type { KeyCombo } from '@/settings/settings.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import styles from './NotesNav.module.css'

const words = {
  tooltip: 'Click, then press a new shortcut',
  listening: 'Press keys… (Esc cancels)',
  needsModifier: 'Use Ctrl or Alt with a key.',
}

export function CaptureHotkeyPicker() {
  const { settings, updateSettings } = useSettings()
  const toast = useToast()
  const { notes } = settings

  // The answer is the message for the recorder to show; undefined means the shortcut was kept.
  const record = async (pressed: KeyCombo) => {
    // Meta counts as Ctrl, so a pressed Meta + K becomes CommandOrControl+K and reads as Ctrl + K.
    const combo = { ...pressed, ctrl: Boolean(pressed.ctrl || pressed.meta), meta: false }
    const captureHotkey = acceleratorOf(combo)
    const keys = comboParts(combo).join(' + ')
    if (!(await swapHotkey(notes.captureHotkey, captureHotkey)))
      return `${keys} is taken by another app. Try another.`
    // The notes settings are spread first, since the new object takes the place of the whole
    // group.
    updateSettings({ notes: { ...notes, captureHotkey } })
    toast?.showToast(`Capture shortcut: ${keys}`, 'success')
    return undefined
  }

  return (
    <div className={`column caption ${styles.capture}`}>
      <span>Capture from anywhere</span>
      <OrCaptureCommand>
        <KeyComboRecorder
          combo={comboOfAccelerator(notes.captureHotkey)}
          label="Quick capture shortcut"
          words={words}
          onRecord={record}
        />
      </OrCaptureCommand>
    </div>
  )
}
