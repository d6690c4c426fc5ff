import { useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Select } from '@/ui/controls/Select.tsx'
import { Modal } from '@/ui/dialogs/Modal.tsx'
import { countLabel } from '@/dates/dates.ts'
import styles from './dialogs.module.css'
import { enterGoesOn } from './enterGoesOn.ts'
import { isPin, newPinProblem } from './pin.ts'
import { PinField } from './PinField.tsx'
import { SyncedPinForm } from './SyncedPinForm.tsx'
import { useAttempt } from './useAttempt.ts'

type DiaryPrivacyDialogProps = {
  readonly isOpen: boolean
  readonly onClose: () => void
  /** Minutes. */
  readonly autoLock: number
  /** The user's other PCs have a diary PIN of their own. */
  readonly syncedVault?: boolean
  readonly onAutoLock: (minutes: number) => Promise<void>
  readonly onChangePin: (pin: string) => Promise<void>
  readonly onTurnOff: () => Promise<void>
  readonly onAdoptSynced: (pin: string) => Promise<boolean>
}

const autoLockChoices = [1, 2, 5, 10, 15, 30].map((minutes) => ({
  value: minutes,
  label: `${countLabel(minutes, 'minute')} without activity`,
}))

function AutoLock({ autoLock, onAutoLock }: Pick<DiaryPrivacyDialogProps, 'autoLock' | 'onAutoLock'>) {
  const { attempt, error } = useAttempt()
  return (
    <section>
      <h4>Lock automatically after</h4>
      <Select
        aria-label="Lock automatically after"
        value={autoLock}
        options={autoLockChoices}
        onChange={(minutes) => void attempt(() => onAutoLock(Number(minutes)).then(() => undefined))}
      />
      <p className="hint">It also locks when you minimize or hide the app.</p>
      {error && <p className={styles.error}>{error}</p>}
    </section>
  )
}

function ChangePin({ onChangePin }: Pick<DiaryPrivacyDialogProps, 'onChangePin'>) {
  const [pin, setPin] = useState('')
  const [repeated, setRepeated] = useState('')
  const [changed, setChanged] = useState(false)
  const { attempt, busy, error } = useAttempt()
  const submit = () =>
    attempt(async () => {
      setChanged(false)
      const problem = newPinProblem(pin, repeated)
      if (problem) return problem
      await onChangePin(pin)
      setPin('')
      setRepeated('')
      setChanged(true)
      return undefined
    })
  return (
    <section>
      <h4>Change PIN</h4>
      <form
        className={`wrap ${styles.row}`}
        onKeyDown={enterGoesOn}
        onSubmit={(event) => {
          event.preventDefault()
          if (isPin(pin)) void submit()
        }}
      >
        <PinField placeholder="New PIN" value={pin} onChange={setPin} />
        <PinField placeholder="Repeat" value={repeated} onChange={setRepeated} />
        <Button type="submit" disabled={busy || !isPin(pin)}>
          Change PIN
        </Button>
      </form>
      {error && (
        <p className={styles.error} role="alert">
          {error}
        </p>
      )}
      {changed && (
        <p className="hint" role="status">
          PIN changed. Your recovery code still works.
        </p>
      )}
    </section>
  )
}

function TurnOff({ onTurnOff }: Pick<DiaryPrivacyDialogProps, 'onTurnOff'>) {
  const [asking, setAsking] = useState(false)
  const { attempt, busy, error } = useAttempt()
  return (
    <section>
      <h4>Turn off protection</h4>
      <p className="hint">Removes the PIN and stores your entries without encryption again.</p>
      <div className={`wrap ${styles.row}`}>
        {asking ? (
          <>
            <Button onClick={() => setAsking(false)}>Keep protection</Button>
            <Button
              variant="danger"
              busy={busy}
              onClick={() => void attempt(() => onTurnOff().then(() => undefined))}
            >
              Turn off and decrypt
            </Button>
          </>
        ) : (
          <Button onClick={() => setAsking(true)}>Turn off…</Button>
        )}
      </div>
      {error && (
        <p className={styles.error} role="alert">
          {error}
        </p>
      )}
    </section>
  )
}

export const DiaryPrivacyDialog = ({ isOpen, onClose, ...props }: DiaryPrivacyDialogProps) => (
  <Modal isOpen={isOpen} title="Diary privacy" maxWidth={480} onClose={onClose}>
    <div className={styles.sections}>
      {props.syncedVault && (
        <section>
          <h4>This PC has its own diary PIN</h4>
          <SyncedPinForm
            hint="Your other devices use a different PIN, so entries from them stay locked here. Enter that PIN to use it on this PC too. Your entries here are kept and locked again with it."
            placeholder="PIN from your other devices"
            action="Use that PIN here"
            keepsDigits
            onAdopt={props.onAdoptSynced}
          />
        </section>
      )}
      <AutoLock {...props} />
      <ChangePin {...props} />
      <TurnOff {...props} />
    </div>
  </Modal>
)
