import { useEffect, useState, type ReactNode } from 'react'
import { getCaptureCommand, setCaptureHotkey } from '@/platform/index.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Check, Copy } from '@/ui/icons/icons.tsx'
import { KeyComboRecorder, needsModifier } from './KeyComboRecorder.tsx'
import { acceleratorOf, comboOfAccelerator, comboParts } from './keyCaps.ts'
import type { Notify } from '../rows/settingEntry.ts'
import styles from './KeyComboRecorder.module.css'
import type { KeyCombo } from '../settings.ts'

type CaptureHotkeyFieldProps = {
  /** The desktop's text form, as in "CommandOrControl+Shift+Space". */
  readonly value: string
  readonly onChange: (accelerator: string) => void
  readonly notify: Notify
}

const takes = (accelerator: string): Promise<boolean> => setCaptureHotkey(accelerator).catch(() => false)

/** Answers whether the desktop gives the hotkey; when it does not, the old one stays in force. */
export async function swapHotkey(old: string, wanted: string): Promise<boolean> {
  if (await takes(wanted)) return true
  // Asking for the new one has let go of the old one.
  await takes(old)
  return false
}

/** For desktops that hold all hotkeys themselves. */
function CaptureCommand({ command }: { readonly command: string }) {
  const [copied, setCopied] = useState(false)
  const copy = () =>
    navigator.clipboard.writeText(command).then(
      () => setCopied(true),
      () => undefined,
    )
  return (
    <span className={styles.recorder}>
      <Button size="sm" icon={copied ? Check : Copy} title={command} onClick={() => void copy()}>
        {copied ? 'Copied' : 'Copy command'}
      </Button>
      <span className={`caption ${styles.hint}`}>
        Add a shortcut with it in your desktop&apos;s keyboard settings.
      </span>
    </span>
  )
}

/** Shows the command in place of a recorder where no hotkey can be recorded. */
export function OrCaptureCommand({ children }: { readonly children: ReactNode }) {
  const [command, setCommand] = useState<string | null>(null)
  useEffect(() => {
    void getCaptureCommand().then(setCommand, () => {})
  }, [])
  return command ? <CaptureCommand command={command} /> : children
}

export function CaptureHotkeyField({ value, onChange, notify }: CaptureHotkeyFieldProps) {
  const register = async (combo: KeyCombo) => {
    const accelerator = acceleratorOf(combo)
    const words = comboParts(combo).join(' + ')
    if (await swapHotkey(value, accelerator)) {
      onChange(accelerator)
      notify(`Quick capture shortcut: ${words}`, 'success')
    } else notify(`${words} is already used by another app.`, 'error')
  }

  return (
    <OrCaptureCommand>
      <KeyComboRecorder
        combo={comboOfAccelerator(value)}
        label="Quick capture shortcut"
        onRecord={(recorded) => {
          if (!recorded.ctrl && !recorded.alt) return needsModifier
          void register({ ...recorded, meta: false })
          return undefined
        }}
      />
    </OrCaptureCommand>
  )
}
