import { useEffect, useState, type ReactNode } from 'react'
import { CODE_LENGTH } from '@bridge/account.ts'
import type { AccountStatus } from '@bridge/status.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { Check } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import { useAccount } from '../accountStore.tsx'
import styles from './AccountSheet.module.css'
import { CodeBoxes } from './CodeBoxes.tsx'
import { hasDataHere } from './dataHereService.ts'
import { EmailField, Message, NewPasswordField, PasswordField, SheetForm, SheetLink } from './SheetForm.tsx'
import type { OpenSheet, SheetView } from './useAccountSheet.ts'

type ViewProps = {
  readonly sheet: OpenSheet
  readonly status: AccountStatus
  readonly onDone: () => void
}

/** The first account on a PC takes in what was made there without one, and nothing else asks about it. */
function DataHere() {
  const { lastSyncedAt } = useAccount().syncStatus
  const [hasData, setHasData] = useState(false)
  useEffect(() => void hasDataHere().then(setHasData, () => {}), [])
  return (
    hasData &&
    lastSyncedAt === null && (
      <p className="hint">
        What is on this PC, except the diary, will join your account and reach your other PCs.
      </p>
    )
  )
}

const SignIn = ({ sheet }: ViewProps) => (
  <SheetForm
    sheet={sheet}
    intro="Welcome back. Sign in to your Pellmora account."
    onSubmit={sheet.signIn}
    action="Sign in"
    busyAction="Signing in…"
    links={
      <>
        <SheetLink onClick={() => sheet.go('forgot')}>Forgot password?</SheetLink>
        <SheetLink onClick={() => sheet.go('signup')}>Create an account</SheetLink>
      </>
    }
  >
    <EmailField sheet={sheet} />
    <PasswordField sheet={sheet} />
    <DataHere />
  </SheetForm>
)

const SignUp = ({ sheet }: ViewProps) => (
  <SheetForm
    sheet={sheet}
    intro="An account is optional, and everything stays on this PC unless you sync. Create one to keep your devices in step. Your diary only syncs if you set a passphrase for it."
    onSubmit={sheet.signUp}
    action="Create account"
    busyAction="Creating…"
    links={<SheetLink onClick={() => sheet.go('signin')}>I already have an account</SheetLink>}
  >
    <EmailField sheet={sheet} />
    <NewPasswordField sheet={sheet} label="Password" />
    <DataHere />
  </SheetForm>
)

const Code = ({ sheet }: ViewProps) => {
  const isRecovery = sheet.purpose === 'recovery'
  return (
    <SheetForm
      sheet={sheet}
      intro={
        <>
          We sent a {CODE_LENGTH}-digit code to <b>{sheet.address}</b>. It works for one hour.
          {isRecovery && ' If there is no account for this address, no email arrives.'}
        </>
      }
      onSubmit={sheet.submitCode}
      action="Continue"
      busyAction="Checking…"
      canSubmit={sheet.code.length === CODE_LENGTH}
      links={
        <>
          <ResendLink sheet={sheet} />
          <SheetLink onClick={() => sheet.go(isRecovery ? 'forgot' : 'signup')}>
            Use a different email
          </SheetLink>
        </>
      }
    >
      <CodeBoxes
        value={sheet.code}
        onChange={sheet.typeCode}
        disabled={sheet.isBusy}
        invalid={sheet.error !== null}
      />
    </SheetForm>
  )
}

/** As a clock: 1:00, 0:04. */
export const formatCountdown = (seconds: number): string =>
  `${Math.floor(seconds / 60)}:${String(seconds % 60).padStart(2, '0')}`

function ResendLink({ sheet }: Pick<ViewProps, 'sheet'>) {
  const now = useNow(500)
  const secondsLeft = Math.max(0, Math.ceil((sheet.resendAt - now.getTime()) / 1000))
  return (
    <span aria-live="off">
      <SheetLink disabled={sheet.isBusy || secondsLeft > 0} onClick={sheet.resend}>
        {secondsLeft > 0 ? `Resend code in ${formatCountdown(secondsLeft)}` : 'Resend code'}
      </SheetLink>
    </span>
  )
}

const Forgot = ({ sheet }: ViewProps) => (
  <SheetForm
    sheet={sheet}
    intro={`Enter your email and we will send you a ${CODE_LENGTH}-digit code to choose a new password.`}
    onSubmit={sheet.forgot}
    action="Send code"
    busyAction="Sending…"
    links={<SheetLink onClick={() => sheet.go('signin')}>Back to sign in</SheetLink>}
  >
    <EmailField sheet={sheet} />
  </SheetForm>
)

const NewPassword = ({ sheet }: ViewProps) => (
  <SheetForm
    sheet={sheet}
    intro={
      <>
        Your code worked. Choose a new password for <b>{sheet.address}</b>.
      </>
    }
    onSubmit={sheet.saveNewPassword}
    action="Save password"
    busyAction="Saving…"
  >
    <NewPasswordField sheet={sheet} label="New password" />
  </SheetForm>
)

const Account = ({ sheet, status, onDone }: ViewProps) => (
  <div className={styles.form}>
    <div className={`row ${styles.person}`}>
      <span className={`centred ${styles.tick}`}>
        <Check size={18} />
      </span>
      <span>
        Signed in as <b>{status.email ?? sheet.address}</b>
      </span>
    </div>
    <Message sheet={sheet} />
    <div className={styles.buttons}>
      <Button variant="quiet" disabled={sheet.isBusy} onClick={sheet.signOut}>
        Sign out
      </Button>
      <Button variant="primary" onClick={onDone}>
        Done
      </Button>
    </div>
    <p className="hint">
      When you sign out you choose whether this PC keeps its copy. Your cloud copy is never deleted.
    </p>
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
