import { useEffect, useEffectEvent, useId, useRef, useState } from 'react'
import { createPortal } from 'react-dom'
import { useAccount } from '@/account/accountStore.tsx'
import { useTheme } from '@/settings/theme.tsx'
import { Button } from '@/ui/controls/Button.tsx'
import { Moon, Sun } from '@/ui/icons/icons.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { useOverlay } from '@/ui/dialogs/useOverlay.ts'
import { WelcomeLogo } from './WelcomeLogo.tsx'
import styles from './WelcomeScreen.module.css'

export type WelcomeChoice = 'tour' | 'explore'

type WelcomeScreenProps = {
  readonly preview?: boolean
  readonly onFinish: (choice: WelcomeChoice, name: string, themeBefore: string) => void
}

const looks = [
  { value: 'light', label: 'Light', icon: Sun },
  { value: 'dark', label: 'Dark', icon: Moon },
] as const

/** By then the logo has drawn itself. */
const nameFocusDelay = 1100

/** The first thing that a newcomer sees. */
export function WelcomeScreen({ preview = false, onFinish }: WelcomeScreenProps) {
  const { theme, resolvedTheme, setTheme } = useTheme()
  const [themeBefore] = useState(theme)
  const { available, status, openAccount } = useAccount()
  const [name, setName] = useState('')
  const id = useId()
  const screen = useRef<HTMLDivElement>(null)
  const nameField = useRef<HTMLInputElement>(null)

  const finish = (choice: WelcomeChoice) => onFinish(choice, name.trim(), themeBefore)

  // Who has signed in is no newcomer: their Today waits behind the account sheet.
  const goOn = useEffectEvent(() => finish('explore'))
  const isKnown = status.signedIn && !preview
  useEffect(() => {
    if (isKnown) goOn()
  }, [isKnown])

  useOverlay(screen, {
    onKeyFirst: ({ key, target }) => {
      // Who types before the field has the focus means the field.
      if (key.length === 1 && key !== ' ' && target === screen.current) nameField.current?.focus()
      if (key === 'Escape') finish('explore')
      else if (key === 'Enter' && target === nameField.current) finish('tour')
      else return false
      return true
    },
  })

  useEffect(() => {
    const timer = setTimeout(() => {
      // Who is already on the way through the form is not called back.
      if (document.activeElement === screen.current || document.activeElement === document.body)
        nameField.current?.focus()
    }, nameFocusDelay)
    return () => clearTimeout(timer)
  }, [])

  return createPortal(
    <div
      ref={screen}
      role="dialog"
      aria-modal="true"
      aria-labelledby={`${id}title`}
      tabIndex={-1}
      className={styles.welcome}
    >
      <div className={styles.content}>
        <WelcomeLogo />
        <h1 id={`${id}title`}>Pellmora</h1>
        <p className={styles.promise}>
          A calm place to plan, focus and grow. Everything stays on this computer unless you turn on sync. No
          account needed.
        </p>
        <div className={styles.form}>
          <div className={`name ${styles.field}`}>
            <label htmlFor={`${id}name`}>
              What should we call you? <span className="caption">Optional</span>
            </label>
            <TextInput
              ref={nameField}
              id={`${id}name`}
              size="lg"
              value={name}
              maxLength={40}
              placeholder="Your name"
              spellCheck={false}
              onChange={setName}
            />
          </div>
          <div className={`name ${styles.field}`}>
            <span aria-hidden>Look</span>
            <Segmented label="Look" fullWidth value={resolvedTheme} options={looks} onChange={setTheme} />
          </div>
        </div>
        <div className={styles.choices}>
          <Button variant="primary" size="lg" onClick={() => finish('tour')}>
            Take the 2-minute tour
          </Button>
          <Button variant="quiet" size="lg" onClick={() => finish('explore')}>
            Explore on my own
          </Button>
        </div>
        {available && !preview && (
          <button type="button" className={`hint ${styles.signIn}`} onClick={() => openAccount('signin')}>
            Already use Pellmora? Sign in
          </button>
        )}
        {preview && <p className={`hint ${styles.note}`}>Preview: nothing here is saved.</p>}
      </div>
    </div>,
    document.body,
  )
}
