import type { ReactNode } from 'react'
import { CODE_LENGTH } from '@bridge/account.ts'
import type { AccountStatus } from '@bridge/status.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Check } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import styles from './AccountSheet.module.css'
import { CodeBoxes } from './CodeBoxes.tsx'
import { EmailField, Message, NewPasswordField, PasswordField, SheetForm, SheetLink } from './SheetForm.tsx'
import type { AccountDesk, SheetView } from './useAccountSheet.ts'

type ViewProps = {
  readonly desk: AccountDesk
  readonly status: AccountStatus
  readonly onDone: () => void
}

const SignIn = ({ desk }: ViewProps) => (
  <SheetForm
    desk={desk}
    intro="Welcome back. Sign in to your Pellmora account."
    onSubmit={desk.signIn}
    action="Sign in"
    busyAction="Signing in…"
    links={
      <>
        <SheetLink onClick={() => desk.go('forgot')}>Forgot password?</SheetLink>
        <SheetLink onClick={() => desk.go('signup')}>Create an account</SheetLink>
      </>
    }
  >
    <EmailField desk={desk} />
    <PasswordField desk={desk} />
  </SheetForm>
)

const SignUp = ({ desk }: ViewProps) => (
  <SheetForm
    desk={desk}
    intro="An account is optional, and everything stays on this PC unless you sync. Create one to keep your devices in step. Your diary only syncs if you set a passphrase for it."
    onSubmit={desk.signUp}
    action="Create account"
    busyAction="Creating…"
    links={<SheetLink onClick={() => desk.go('signin')}>I already have an account</SheetLink>}
  >
    <EmailField desk={desk} />
    <NewPasswordField desk={desk} label="Password" />
  </SheetForm>
)

const Code = ({ desk }: ViewProps) => {
  const isRecovery = desk.purpose === 'recovery'
  return (
    <SheetForm
      desk={desk}
      intro={
        <>
          We sent a {CODE_LENGTH}-digit code to <b>{desk.address}</b>. It works for one hour.
          {isRecovery && ' If there is no account for this address, no email arrives.'}
        </>
      }
      onSubmit={desk.submitCode}
      action="Continue"
      busyAction="Checking…"
      canSubmit={desk.code.length === CODE_LENGTH}
      links={
        <>
          <ResendLink desk={desk} />
          <SheetLink onClick={() => desk.go(isRecovery ? 'forgot' : 'signup')}>
            Use a different email
          </SheetLink>
        </>
      }
    >
      <CodeBoxes
        value={desk.code}
        onChange={desk.typeCode}
        disabled={desk.isBusy}
        invalid={desk.error !== null}
      />
    </SheetForm>
  )
}

/** As a clock: 1:00, 0:04. */
export const formatCountdown = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`

function ResendLink({ desk }: Pick<ViewProps, 'desk'>) {
  const now = useNow(500)
  const secondsLeft = Math.max(0, Math.ceil((desk.resendAt - now.getTime()) / 1000))
  return (
    <span aria-live="off">
      <SheetLink disabled={desk.isBusy || secondsLeft > 0} onClick={desk.resend}>
        {secondsLeft > 0 ? `Resend code in ${formatCountdown(secondsLeft)}` : 'Resend code'}
      </SheetLink>
    </span>
  )
}

const Forgot = ({ desk }: ViewProps) => (
  <SheetForm
    desk={desk}
    intro={`Enter your email and we will send you a ${CODE_LENGTH}-digit code to choose a new password.`}
    onSubmit={desk.forgot}
    action="Send code"
    busyAction="Sending…"
    links={<SheetLink onClick={() => desk.go('signin')}>Back to sign in</SheetLink>}
  >
    <EmailField desk={desk} />
  </SheetForm>
)

const NewPassword = ({ desk }: ViewProps) => (
  <SheetForm
    desk={desk}
    intro={
      <>
        Your code worked. Choose a new password for <b>{desk.address}</b>.
      </>
    }
    onSubmit={desk.saveNewPassword}
    action="Save password"
    busyAction="Saving…"
  >
    <NewPasswordField desk={desk} label="New password" />
  </SheetForm>
)

const Account = ({ desk, status, onDone }: ViewProps) => (
  <div className={styles.form}>
    <div className={styles.person}>
      <span className={styles.tick}>
        <Check size={18} />
      </span>
      <span>
        Signed in as <b>{status.email ?? desk.address}</b>
      </span>
    </div>
    <Message desk={desk} />
    <p className={styles.hint}>
      When you sign out you choose whether this PC keeps its copy. Your cloud copy is never deleted.
    </p>
    <div className={styles.buttons}>
      <Button variant="quiet" disabled={desk.isBusy} onClick={desk.signOut}>
        Sign out
      </Button>
      <Button variant="primary" onClick={onDone}>
        Done
      </Button>
    </div>
  </div>
)

export const accountViews: Readonly<
  Record<SheetView, { readonly title: string; readonly View: (props: ViewProps) => ReactNode }>
> = {
  signin: { title: 'Sign in', View: SignIn },
  signup: { title: 'Create account', View: SignUp },
  code: { title: 'Enter your code', View: Code },
  forgot: { title: 'Reset your password', View: Forgot },
  newpass: { title: 'Choose a new password', View: NewPassword },
  account: { title: 'Account', View: Account },
}
