import { useSyncExternalStore, type ReactNode } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Field, TextInput } from '@/ui/controls/Field.tsx'
import { SecretField } from '../SecretField.tsx'
import { StrengthMeter } from '../StrengthMeter.tsx'
import styles from './AccountSheet.module.css'
import { passwordStrength, passwordStrengthTexts } from './passwordStrength.ts'
import type { AccountDesk } from './useAccountSheet.ts'

type Desk = { readonly desk: AccountDesk }

type SheetFormProps = Desk & {
  readonly intro: ReactNode
  readonly children: ReactNode
  readonly onSubmit: () => void
  readonly action: string
  readonly busyAction: string
  readonly canSubmit?: boolean
  /** Other ways to go, under the button. */
  readonly links?: ReactNode
}

/** What every step of the way looks like: words, fields, what went wrong, one button. */
export function SheetForm({
  desk,
  intro,
  children,
  onSubmit,
  action,
  busyAction,
  canSubmit = true,
  links,
}: SheetFormProps) {
  return (
    <form
      noValidate
      className={styles.form}
      onSubmit={(event) => {
        event.preventDefault()
        if (!desk.isBusy) onSubmit()
      }}
    >
      <p className={styles.intro}>{intro}</p>
      {children}
      <Message desk={desk} />
      <Button type="submit" variant="primary" disabled={desk.isBusy || !canSubmit}>
        {desk.isBusy ? busyAction : action}
      </Button>
      {links && <div className={styles.links}>{links}</div>}
    </form>
  )
}

export const SheetLink = ({
  onClick,
  disabled,
  children,
}: {
  readonly onClick: () => void
  readonly disabled?: boolean
  readonly children: ReactNode
}) => (
  <Button variant="quiet" size="sm" disabled={disabled} onClick={onClick}>
    {children}
  </Button>
)

const hearNetwork = (listener: () => void) => {
  for (const change of ['online', 'offline']) window.addEventListener(change, listener)
  return () => {
    for (const change of ['online', 'offline']) window.removeEventListener(change, listener)
  }
}

export function Message({ desk }: Desk) {
  const isOnline = useSyncExternalStore(hearNetwork, () => navigator.onLine)
  const { error, notice } = desk
  return (
    <div className={styles.message} aria-live="polite">
      {error ? (
        <p role="alert" data-code={error.code} className={styles.error}>
          {error.message}
          {error.code === 'user_exists' && (
            <SheetLink onClick={() => desk.go('signin')}>Sign in instead</SheetLink>
          )}
          {error.code === 'email_not_confirmed' && (
            <SheetLink disabled={desk.isBusy} onClick={desk.sendSignupCode}>
              Send me a new code
            </SheetLink>
          )}
        </p>
      ) : (
        notice ||
        (!isOnline && "You're offline. Your data is safe on this PC; sign in when you're connected.")
      )}
    </div>
  )
}

export const EmailField = ({ desk }: Desk) => (
  <Field label="Email">
    <TextInput
      type="email"
      autoComplete="email"
      spellCheck={false}
      autoCapitalize="none"
      placeholder="you@example.com"
      value={desk.email}
      disabled={desk.isBusy}
      onChange={desk.setEmail}
    />
  </Field>
)

export const PasswordField = ({ desk }: Desk) => (
  <Field label="Password">
    <SecretField
      what="password"
      autoComplete="current-password"
      value={desk.password}
      disabled={desk.isBusy}
      onChange={desk.setPassword}
    />
  </Field>
)

export const NewPasswordField = ({ desk, label }: Desk & { readonly label: string }) => (
  <Field
    label={label}
    hint={<StrengthMeter strength={passwordStrength(desk.password)} texts={passwordStrengthTexts} />}
  >
    <SecretField
      what="password"
      autoComplete="new-password"
      value={desk.password}
      disabled={desk.isBusy}
      onChange={desk.setPassword}
    />
  </Field>
)
