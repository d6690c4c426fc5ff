import { useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import styles from './dialogs.module.css'
import { isPin } from './pin.ts'
import { PinField } from './PinField.tsx'
import { useAttempt } from './useAttempt.ts'

type SyncedPinFormProps = {
  readonly hint?: string
  /** Whether this PC now uses that PIN. */
  readonly onAdopt: (pin: string) => Promise<boolean>
  readonly placeholder?: string
  readonly action?: string
  /** After a wrong PIN. */
  readonly keepsDigits?: boolean
}

export function SyncedPinForm({
  hint = '',
  onAdopt,
  placeholder = 'PIN from your other device',
  action = 'Enter the PIN from your other device',
  keepsDigits = false,
}: SyncedPinFormProps) {
  const [pin, setPin] = useState('')
  const { attempt, busy, error, clearError } = useAttempt()
  return (
    <form
      className={styles.synced}
      onSubmit={(event) => {
        event.preventDefault()
        if (!isPin(pin)) return
        void attempt(async () => {
          if (await onAdopt(pin)) return undefined
          if (!keepsDigits) setPin('')
          return 'That is not the PIN from your other devices.'
        })
      }}
    >
      {hint && <p className="hint">{hint}</p>}
      <div className={`wrap ${styles.row}`}>
        <PinField
          placeholder={placeholder}
          value={pin}
          onChange={(value) => {
            clearError()
            setPin(value)
          }}
        />
        <Button type="submit" disabled={busy || !isPin(pin)}>
          {action}
        </Button>
      </div>
      <p className="hint">
        The recovery code that you noted for this PC stops working then. The one from your other device
        counts.
      </p>
      {error && (
        <p className={styles.error} role="alert">
          {error}
        </p>
      )}
    </form>
  )
}
