import { useSyncExternalStore, type ReactNode } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { Field } from '@/ui/controls/Field.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { SecretField } from '../SecretField.tsx'
import { StrengthMeter } from '../StrengthMeter.tsx'
import styles from './AccountSheet.module.css'
import { passwordStrength, passwordStrengthTexts } from './passwordStrength.ts'
import type { OpenSheet } from './useAccountSheet.ts'

type Sheet = { readonly sheet: OpenSheet }

type SheetFormProps = Sheet & {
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
  sheet,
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
        if (!sheet.isBusy) onSubmit()
      }}
    >
      <p className={styles.intro}>{intro}</p>
      {children}
      <Message sheet={sheet} />
      <Button type="submit" variant="primary" disabled={sheet.isBusy || !canSubmit}>
        {sheet.isBusy ? busyAction : action}
      </Button>
      {links && <div className={`wrap ${styles.links}`}>{links}</div>}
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

export function Message({ sheet }: Sheet) {
  const isOnline = useSyncExternalStore(hearNetwork, () => navigator.onLine)
  const { error, notice } = sheet
  return (
    <div className={styles.message} aria-live="polite">
      {error ? (
        <p role="alert" data-code={error.code} className={styles.error}>
          {error.message}
          {error.code === 'user_exists' && (
            <SheetLink onClick={() => sheet.go('signin')}>Sign in instead</SheetLink>
          )}
          {error.code === 'email_not_confirmed' && (
            <SheetLink disabled={sheet.isBusy} onClick={sheet.sendSignupCode}>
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

export const EmailField = ({ sheet }: Sheet) => (
  <Field label="Email">
    <TextInput
      type="email"
      autoComplete="email"
      spellCheck={false}
      autoCapitalize="none"
      placeholder="you@example.com"
      value={sheet.email}
      disabled={sheet.isBusy}
      onChange={sheet.setEmail}
    />
  </Field>
)

export const PasswordField = ({ sheet }: Sheet) => (
  <Field label="Password">
    <SecretField
      what="password"
      autoComplete="current-password"
      value={sheet.password}
      disabled={sheet.isBusy}
      onChange={sheet.setPassword}
    />
  </Field>
)

export const NewPasswordField = ({ sheet, label }: Sheet & { readonly label: string }) => (
  <Field
    label={label}
    hint={<StrengthMeter strength={passwordStrength(sheet.password)} texts={passwordStrengthTexts} />}
  >
    <SecretField
      what="password"
      autoComplete="new-password"
      value={sheet.password}
      disabled={sheet.isBusy}
      onChange={sheet.setPassword}
    />
  </Field>
)
