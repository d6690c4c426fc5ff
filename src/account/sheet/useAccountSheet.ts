import { useRef, useState } from 'react'
import { CODE_LENGTH, looksLikeEmail, MIN_PASSWORD } from '@bridge/account.ts'
import type { AccountStatus, ServiceError, ServiceResult } from '@bridge/status.ts'
import { authApi } from '@/platform/index.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { useLatest } from '@/ui/page/useLatest.ts'
import type { AccountView, SignOutAnswer } from '../accountStore.tsx'

export type SheetView = 'signin' | 'signup' | 'code' | 'forgot' | 'newpass' | 'account'
type CodePurpose = 'signup' | 'recovery'

export type AccountSheetProps = {
  readonly initialView: AccountView
  readonly status: AccountStatus
  readonly onClose: () => void
  readonly onSignOut: () => Promise<SignOutAnswer>
}

const firstView = (wanted: AccountView, isSignedIn: boolean): SheetView =>
  wanted === 'signin' || wanted === 'signup' ? wanted : isSignedIn ? 'account' : 'signin'

const unknown: ServiceError = {
  code: 'unknown',
  message: 'Something went wrong. Please try again in a moment.',
}
const weakPassword: ServiceError = {
  code: 'weak_password',
  message: `Use at least ${MIN_PASSWORD} characters for your password.`,
}
const noEmail = (message: string): ServiceError => ({ code: 'invalid_email', message })

/** One way through the sheet: what is typed, where the person stands, and what they can do there. */
export function useAccountSheet({ initialView, status, onClose, onSignOut }: AccountSheetProps) {
  const [view, setView] = useState(() => firstView(initialView, status.signedIn))
  const [purpose, setPurpose] = useState<CodePurpose>('signup')
  const [email, setEmail] = useState('')
  const [password, setPassword] = useState('')
  const [code, setCode] = useState('')
  const [error, setError] = useState<ServiceError | null>(null)
  const [notice, setNotice] = useState('')
  /** Milliseconds; from then on a new code may be asked for. */
  const [resendAt, setResendAt] = useState(0)
  const { run, isBusy } = useInFlight()
  const latestView = useLatest(view)
  /** The server may have taken the code although its answer got lost. */
  const codeMayBeUsed = useRef(false)
  const address = email.trim()

  const go = (to: SheetView, news = '') => {
    setView(to)
    setError(null)
    setNotice(news)
    setCode('')
    codeMayBeUsed.current = false
  }
  const fail = (reason: ServiceError | undefined) => {
    setError(reason ?? unknown)
    setNotice('')
  }
  /** One request at a time; `succeed` gets a good answer. */
  const ask = <Told extends object>(
    request: () => Promise<ServiceResult<Told>>,
    succeed: (answer: Told) => void,
  ) =>
    run(async () => {
      setError(null)
      const answer = await request()
      if (answer.ok) succeed(answer)
      else fail(answer.error)
    })
  const startCountdown = (seconds: number) => setResendAt(Date.now() + (seconds || 60) * 1000)
  const waitForCode =
    (kind: CodePurpose) =>
    ({ resendSeconds }: { readonly resendSeconds: number }) => {
      startCountdown(resendSeconds)
      setPurpose(kind)
      go('code')
    }
  const arrive = (news: string) => () => {
    setPassword('')
    go('account', news)
  }

  const checkSignupCode = async (typed: string) => {
    const answer = await authApi.verifySignup(address, typed)
    const failure = answer.ok ? null : answer.error.code
    if (failure === 'offline') codeMayBeUsed.current = true
    if (failure !== 'invalid_code' || !codeMayBeUsed.current || !password) return answer
    const signedIn = await authApi.signIn(address, password)
    return signedIn.ok ? signedIn : answer
  }
  const verify = (typed: string) =>
    run(async () => {
      setError(null)
      setNotice('')
      const isRecovery = purpose === 'recovery'
      const answer = await (isRecovery ? authApi.verifyRecovery(address, typed) : checkSignupCode(typed))
      if (!answer.ok) {
        fail(answer.error)
        setCode('')
      } else if (isRecovery) {
        setPassword('')
        go('newpass')
      } else arrive('Your account is ready. You are signed in.')()
    })

  return {
    view,
    go,
    purpose,
    email,
    setEmail,
    address,
    password,
    setPassword,
    code,
    error,
    notice,
    resendAt,
    isBusy: isBusy(),
    /** What would have to be entered again. */
    holds: view === 'account' ? '' : email + password,

    signIn: () => {
      if (!looksLikeEmail(email)) return fail(noEmail('Enter the email you signed up with.'))
      if (!password) return fail({ code: 'invalid_credentials', message: 'Enter your password.' })
      return void ask(() => authApi.signIn(address, password), arrive('You are signed in.'))
    },
    signUp: () => {
      if (!looksLikeEmail(email)) return fail(noEmail('That does not look like an email address.'))
      if (password.length < MIN_PASSWORD) return fail(weakPassword)
      return void ask(() => authApi.signUp(address, password), waitForCode('signup'))
    },
    /** The last digit sends the code. */
    typeCode: (typed: string) => {
      setCode(typed)
      if (typed.length === CODE_LENGTH && typed !== code) void verify(typed)
    },
    submitCode: () =>
      code.length === CODE_LENGTH
        ? void verify(code)
        : fail({ code: 'invalid_code', message: `Enter all ${CODE_LENGTH} digits.` }),
    resend: () =>
      void ask(
        () => (purpose === 'recovery' ? authApi.forgot(address) : authApi.resendSignup(address)),
        ({ resendSeconds }) => {
          startCountdown(resendSeconds)
          go('code', 'A new code is on its way.')
        },
      ),
    /** For an account that was never confirmed. */
    sendSignupCode: () => void ask(() => authApi.resendSignup(address), waitForCode('signup')),
    forgot: () =>
      looksLikeEmail(email)
        ? void ask(() => authApi.forgot(address), waitForCode('recovery'))
        : fail(noEmail('Enter the email you signed up with.')),
    saveNewPassword: () =>
      password.length < MIN_PASSWORD
        ? fail(weakPassword)
        : void ask(
            () => authApi.setNewPassword(password),
            arrive('Your password is changed. You are signed in.'),
          ),
    signOut: () =>
      void run(async () => {
        const answer = await onSignOut()
        if (answer.ok) onClose()
        else if (!('cancelled' in answer)) fail(answer.error)
      }),
    /** Without a new password the accepted code is worth nothing. */
    close: () => {
      if (latestView.current === 'newpass') void authApi.signOut()
      onClose()
    },
  }
}

export type OpenSheet = ReturnType<typeof useAccountSheet>
