import { useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { takeFocus } from '@/ui/dialogs/focusable.ts'
import { Check, Copy, Lock, ShieldCheck } from '@/ui/icons/icons.tsx'
import styles from './dialogs.module.css'
import { enterGoesOn } from './enterGoesOn.ts'
import { isPin, newPinProblem } from './pin.ts'
import { PinField } from './PinField.tsx'
import { useAttempt } from './useAttempt.ts'

type Step = 'why' | 'pin' | { readonly code: string }

type ProtectDiaryDialogProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  /** Protects the diary and answers the recovery code; rejects when nothing was changed. */
  readonly onCreate: (pin: string) => Promise<string>
  readonly onDone: () => void
}

const Why = ({ onClose, onNext }: { readonly onClose: () => void; readonly onNext: () => void }) => (
  <div className={styles.step}>
    <span className={`centred ${styles.shield}`}>
      <ShieldCheck size={24} />
    </span>
    <p>
      A PIN locks the diary, and your entries are <b>encrypted</b> on this computer. Nobody who opens the app
      or its files can just read them.
    </p>
    <ul className={styles.points}>
      <li>It locks itself after a few quiet minutes and when you minimize the app.</li>
      <li>
        Someone who copies the files could try every PIN. With four digits that takes minutes, so choose{' '}
        <b>eight digits</b> for much more protection.
      </li>
      <li>
        You&apos;ll get a <b>recovery code</b> once. Keep it somewhere safe.
      </li>
      <li>
        If you lose both the PIN and the code, the entries can&apos;t be recovered. That is what makes it
        private.
      </li>
      <li>Photos that you use as stickers are not encrypted. Anyone with the files can see them.</li>
      <li>Backup files that you saved before stay readable. Keep them where nobody else looks.</li>
    </ul>
    <div className={styles.actions}>
      <Button onClick={onClose}>Not now</Button>
      <Button variant="primary" icon={Lock} onClick={onNext}>
        Choose a PIN
      </Button>
    </div>
  </div>
)

type ChoosePinProps = {
  readonly onBack: () => void
  readonly onPin: (pin: string) => Promise<void>
}

function ChoosePin({ onBack, onPin }: ChoosePinProps) {
  const [pin, setPin] = useState('')
  const [repeated, setRepeated] = useState('')
  const { attempt, busy, error, clearError } = useAttempt()
  const typing = (set: (pin: string) => void) => (value: string) => {
    clearError()
    set(value)
  }
  return (
    <form
      className={styles.step}
      onKeyDown={enterGoesOn}
      onSubmit={(event) => {
        event.preventDefault()
        void attempt(async () => {
          const problem = newPinProblem(pin, repeated)
          if (!problem) await onPin(pin)
          return problem
        })
      }}
    >
      <p>Choose a PIN (4 to 8 digits).</p>
      <PinField autoFocus placeholder="PIN" value={pin} onChange={typing(setPin)} />
      <PinField placeholder="Repeat PIN" value={repeated} onChange={typing(setRepeated)} />
      <p className={styles.error} role="alert">
        {error}
      </p>
      <div className={styles.actions}>
        <Button onClick={onBack} disabled={busy}>
          Back
        </Button>
        <Button type="submit" variant="primary" disabled={busy || !isPin(pin)}>
          {busy ? 'Encrypting…' : 'Lock my diary'}
        </Button>
      </div>
    </form>
  )
}

function KeepCode({ code, onDone }: { readonly code: string; readonly onDone: () => void }) {
  const [copied, setCopied] = useState(false)
  const [kept, setKept] = useState(false)
  const copy = () =>
    navigator.clipboard.writeText(code).then(
      () => setCopied(true),
      () => undefined,
    )
  return (
    <div className={styles.step}>
      <p>
        Your recovery code. It&apos;s shown <b>only this once</b>.
      </p>
      <div className={`row ${styles.code}`}>
        <code>{code}</code>
        <Button ref={takeFocus} size="sm" icon={copied ? Check : Copy} onClick={() => void copy()}>
          {copied ? 'Copied' : 'Copy'}
        </Button>
      </div>
      <p className="hint">
        Write it on paper or save it in a password manager. Anyone with this code can reset your PIN.
      </p>
      <Checkbox checked={kept} onChange={setKept}>
        I saved my recovery code somewhere safe
      </Checkbox>
      <div className={styles.actions}>
        <Button variant="primary" disabled={!kept} onClick={onDone}>
          Done
        </Button>
      </div>
    </div>
  )
}

function Steps({ onClose, onCreate, onDone }: Omit<ProtectDiaryDialogProps, 'isOpen'>) {
  const [step, setStep] = useState<Step>('why')
  // The code is shown once: nothing but "Done" may close the dialog over it, or while it is on its way.
  const [started, setStarted] = useState(false)
  const create = async (pin: string) => {
    setStarted(true)
    try {
      setStep({ code: await onCreate(pin) })
    } catch (error) {
      setStarted(false)
      throw error
    }
  }
  return (
    <Modal isOpen title="Protect your diary" maxWidth={500} onClose={() => !started && onClose()}>
      {step === 'why' ? (
        <Why onClose={onClose} onNext={() => setStep('pin')} />
      ) : step === 'pin' ? (
        <ChoosePin onBack={() => setStep('why')} onPin={create} />
      ) : (
        <KeepCode code={step.code} onDone={onDone} />
      )}
    </Modal>
  )
}

export const ProtectDiaryDialog = ({ isOpen, ...props }: ProtectDiaryDialogProps) =>
  isOpen ? <Steps {...props} /> : null
