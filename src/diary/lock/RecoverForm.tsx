import { useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { enterGoesOn } from './enterGoesOn.ts'
import styles from './LockScreen.module.css'
import { newPinProblem } from './pin.ts'
import { PinField } from './PinField.tsx'
import { useAttempt } from './useAttempt.ts'

type RecoverFormProps = {
  readonly onRecover: (code: string, newPin: string) => Promise<boolean>
  readonly onBack: () => void
}

export function RecoverForm({ onRecover, onBack }: RecoverFormProps) {
  const [code, setCode] = useState('')
  const [pin, setPin] = useState('')
  const [repeated, setRepeated] = useState('')
  const { attempt, busy, error } = useAttempt()

  const submit = () =>
    attempt(async () => {
      const problem = newPinProblem(pin, repeated, 'The new PIN needs 4 to 8 digits.')
      if (problem) return problem
      return (await onRecover(code, pin))
        ? undefined
        : "That recovery code didn't work. Check it and try again."
    })

  return (
    <form
      className={styles.recover}
      onKeyDown={enterGoesOn}
      onSubmit={(event) => {
        event.preventDefault()
        if (code.trim()) void submit()
      }}
    >
      <TextInput
        autoFocus
        aria-label="Recovery code"
        placeholder="XXXX-XXXX-XXXX-XXXX-XXXX"
        spellCheck={false}
        className={styles.code}
        value={code}
        onChange={setCode}
      />
      <PinField placeholder="New PIN" value={pin} onChange={setPin} />
      <PinField placeholder="Repeat new PIN" value={repeated} onChange={setRepeated} />
      <p className={styles.error} role="alert">
        {error}
      </p>
      <div className={styles.actions}>
        <Button onClick={onBack}>Back</Button>
        <Button type="submit" variant="primary" disabled={busy || !code.trim()}>
          {busy ? 'Checking…' : 'Reset PIN and open'}
        </Button>
      </div>
    </form>
  )
}
