import { useState } from 'react'
import { syncApi } from '@/platform/index.ts'
import { useMetaValue } from '@/store/metaValue.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { useInFlight, type InFlight } from '@/ui/dialogs/useInFlight.ts'
import { Check } from '@/ui/icons/icons.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { useAccount } from '../accountStore.tsx'
import { SecretField } from '../SecretField.tsx'
import { StrengthMeter } from '../StrengthMeter.tsx'
import { declinedStep, hasPassphrase } from '../sync/diaryPassphrase.ts'
import styles from './accountSettings.module.css'
import {
  MIN_PASSPHRASE,
  passphraseErrors,
  passphraseStrength,
  passphraseStrengthTexts,
} from './passphrase.ts'

/** Turns the sync of the diary on with a passphrase; afterwards, ways to turn it off again. */
export function DiaryPassphraseForm() {
  const { syncStatus } = useAccount()
  return syncStatus.diary === 'on' ? <DiaryIsOn hasOwnPin={syncStatus.vaultConflict} /> : <PassphraseForm />
}

function DiaryIsOn({ hasOwnPin }: { readonly hasOwnPin: boolean }) {
  const flight = useInFlight()
  const showToast = useToast()?.showToast
  const forget = async () => {
    await syncApi.clearDiaryPassphrase()
    declinedStep.set('enter')
    showToast?.('Diary sync is off on this PC. Nothing was deleted.')
  }
  return (
    <div className={styles.diary}>
      <p className={`row name ${styles.on}`}>
        <Check size={16} />
        Diary syncs encrypted
      </p>
      <p className={`hint ${styles.hint}`}>
        Entries are locked with your passphrase before they leave this PC. We cannot read them. A PIN-locked
        diary opens on your other devices with the same PIN.
      </p>
      {hasOwnPin && (
        <p className={`hint ${styles.hint}`}>
          This PC has its own diary PIN. Open the Diary, unlock it and choose Diary privacy to switch to the
          PIN from your other devices.
        </p>
      )}
      <div className="wrap">
        <Button disabled={flight.isBusy()} onClick={() => void flight.run(forget)}>
          Forget passphrase on this PC
        </Button>
        <ResetCloudDiary flight={flight} variant="danger" />
      </div>
    </div>
  )
}

const resetText = 'This deletes the diary copy in the cloud for all your devices. The diary on this PC stays.'
const notFetchedText =
  'This PC has not fetched what the cloud holds: entries that are on none of your devices are lost for good.'

/** Also the way on for somebody who has forgotten the passphrase. */
function ResetCloudDiary({
  flight,
  variant,
}: {
  readonly flight: InFlight
  readonly variant: 'danger' | 'quiet'
}) {
  const confirm = useConfirm()
  const showToast = useToast()?.showToast
  const { diary, needsDecision } = useAccount().syncStatus
  const isFetched = diary === 'on' && !needsDecision
  const reset = async () => {
    const isSure = await confirm({
      title: 'Reset the cloud diary?',
      body: (
        <div className="column">
          <p>{resetText}</p>
          {!isFetched && <p>{notFetchedText}</p>}
        </div>
      ),
      tone: 'danger',
      confirmLabel: 'Delete cloud diary',
      typeToConfirm: 'delete',
    })
    if (!isSure) return
    const answer = await syncApi.resetDiaryCloud()
    if (answer.ok) showToast?.('The cloud copy of your diary was deleted. The diary on this PC is unchanged.')
    else showToast?.(answer.error.message || 'Could not reach the cloud. Try again later.', 'error')
  }
  return (
    <Button variant={variant} disabled={flight.isBusy()} onClick={() => void flight.run(reset)}>
      Reset cloud diary
    </Button>
  )
}

type FormError = { readonly code: string; readonly text: string }
const errorOf = (code: string, message?: string): FormError => ({
  code,
  text: passphraseErrors[code] ?? (message || 'Something went wrong. Try again in a moment.'),
})

function PassphraseForm() {
  const isThere = useMetaValue(hasPassphrase)
  const flight = useInFlight()
  const showToast = useToast()?.showToast
  const [passphrase, setPassphrase] = useState('')
  const [repeated, setRepeated] = useState('')
  const [error, setError] = useState<FormError | null>(null)
  const isBusy = flight.isBusy()

  const submit = async () => {
    if (passphrase.length < MIN_PASSPHRASE) return setError(errorOf('weak_passphrase'))
    if (passphrase !== repeated) return setError(errorOf('mismatch'))
    setError(null)
    const answer = await syncApi.setDiaryPassphrase(passphrase)
    if (!answer.ok) return setError(errorOf(answer.error.code, answer.error.message))
    declinedStep.set(null)
    setPassphrase('')
    setRepeated('')
    showToast?.('Diary sync is on. Your entries are encrypted before they leave this PC.', 'success')
  }

  return (
    <form
      noValidate
      className={styles.diary}
      onSubmit={(event) => {
        event.preventDefault()
        void flight.run(submit)
      }}
    >
      <div className={styles.fields}>
        <Field
          label="Diary passphrase"
          hint={
            isThere ? (
              'Enter the one that you have set for your diary.'
            ) : (
              <StrengthMeter strength={passphraseStrength(passphrase)} texts={passphraseStrengthTexts} />
            )
          }
        >
          <SecretField what="diary passphrase" value={passphrase} onChange={setPassphrase} />
        </Field>
        <Field label="Confirm passphrase">
          <SecretField what="confirm passphrase" value={repeated} onChange={setRepeated} />
        </Field>
      </div>
      <p className={`hint ${styles.hint}`}>
        If you forget it, the diary copy in the cloud can't be read. Your diary on this PC is not affected.
      </p>
      <div aria-live="polite" className={styles.error}>
        {error && (
          <p role="alert" data-code={error.code}>
            {error.text}
          </p>
        )}
      </div>
      <div className="wrap">
        <Button type="submit" variant="primary" aria-disabled={isBusy}>
          {isBusy ? 'Turning on…' : 'Turn on diary sync'}
        </Button>
        <ResetCloudDiary flight={flight} variant="quiet" />
      </div>
    </form>
  )
}
