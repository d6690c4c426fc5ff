import { setCaptureHotkey } from '@/platform/index.ts'
import { KeyComboRecorder, needsModifier } from './KeyComboRecorder.tsx'
import { acceleratorOf, comboOfAccelerator, comboParts } from './keyCaps.ts'
import type { Notify } from '../rows/settingEntry.ts'
import type { KeyCombo } from '../settings.ts'

type CaptureHotkeyFieldProps = {
  /** The desktop's text form, as in "CommandOrControl+Shift+Space". */
  readonly value: string
  readonly onChange: (accelerator: string) => void
  readonly notify: Notify
}

const takes = (accelerator: string): Promise<boolean> => setCaptureHotkey(accelerator).catch(() => false)

export function CaptureHotkeyField({ value, onChange, notify }: CaptureHotkeyFieldProps) {
  const register = async (combo: KeyCombo) => {
    const accelerator = acceleratorOf(combo)
    const words = comboParts(combo).join(' + ')
    if (await takes(accelerator)) {
      onChange(accelerator)
      notify(`Quick capture shortcut: ${words}`, 'success')
      return
    }
    // Asking for the new one has let go of the old one.
    await takes(value)
    notify(`${words} is already used by another app.`, 'error')
  }

  return (
    <KeyComboRecorder
      combo={comboOfAccelerator(value)}
      label="Quick capture shortcut"
      onRecord={(recorded) => {
        if (!recorded.ctrl && !recorded.alt) return needsModifier
        void register({ ...recorded, meta: false })
        return undefined
      }}
    />
  )
}
