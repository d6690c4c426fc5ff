import { useState } from 'react'
import { Lock } from '@/ui/icons/icons.tsx'
import styles from './LockScreen.module.css'
import { PinPad } from './PinPad.tsx'
import { RecoverForm } from './RecoverForm.tsx'

type DiaryLockScreenProps = {
  /** Why it is locked, when the user did not do it. */
  readonly notice?: string
  readonly onUnlock: (pin: string) => Promise<boolean>
  readonly onRecover: (code: string, newPin: string) => Promise<boolean>
}

export function DiaryLockScreen({ notice = '', onUnlock, onRecover }: DiaryLockScreenProps) {
  const [mode, setMode] = useState<'pin' | 'recover'>('pin')
  return (
    <section className={styles.screen}>
      <span className={`centred ${styles.icon}`}>
        <Lock size={24} />
      </span>
      {mode === 'pin' ? (
        <>
          <h1>Your diary is locked</h1>
          <p className={styles.line}>Enter your PIN to open it.</p>
          {notice && (
            <p className={styles.notice} role="status">
              {notice}
            </p>
          )}
          <PinPad onUnlock={onUnlock} />
          <button type="button" className={`hint ${styles.link}`} onClick={() => setMode('recover')}>
            Forgot PIN? Use your recovery code
          </button>
        </>
      ) : (
        <>
          <h1>Reset with recovery code</h1>
          <p className={styles.line}>
            Enter the code you saved when you set up the lock, then choose a new PIN.
          </p>
          <RecoverForm onRecover={onRecover} onBack={() => setMode('pin')} />
        </>
      )}
    </section>
  )
}
