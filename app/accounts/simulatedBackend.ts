/*
 * Plays the account server within the process, for runs without a hosted project. Accounts live in
 * a map by email, while the session is just an email in the given storage, so sessions are worked
 * out anew from both. Requests pass through online, which answers with a network error while the
 * offline switch is on. A successful code or sign-in stores the email and tells the listener;
 * control flips the switch or restores the first account.
 */
import type { AccountBackend, AccountSession, CodeKind, StartBackend } from './AccountBackend.ts'
import type { SessionStorage } from './sessionStorage.ts'

const RESEND_SECONDS = 4
const KNOWN_EMAIL = 'robin@example.com'
/** Right for every account and for both kinds of code. */
const CODE = '904817'
const SESSION_ITEM = 'fake-session'

type Account = { readonly id: string; password: string; confirmed: boolean }

/** What the hosted project answers in the same case. */
const failure = (status: number, code: string, message: string) => ({
  data: null,
  error: { name: 'AuthApiError', code, message, status },
})
const noNetwork = {
  data: null,
  error: { name: 'AuthRetryableFetchError', message: 'fetch failed', status: 0 },
}
const wrongCode = failure(403, 'otp_expired', 'Token has expired or is invalid')
const wrongPassword = failure(400, 'invalid_credentials', 'Invalid login credentials')
const notConfirmed = failure(400, 'email_not_confirmed', 'Email not confirmed')
const shortPassword = failure(422, 'weak_password', 'Password should be at least 8 characters.')
const noSession = failure(401, 'session_not_found', 'Auth session missing!')
const samePassword = failure(422, 'same_password', 'New password should be different from the old password.')
const done = { data: null, error: null }

export type FakeCommand = { readonly offline?: boolean; readonly reset?: boolean }
export type FakeAccounts = {
  readonly start: StartBackend
  control(command: FakeCommand): { readonly offline: boolean }
}

/** Accounts in memory, which send no mail and reach no server. One confirmed account is there from the start. */
export function makeFake(storage: SessionStorage): FakeAccounts {
  const accounts = new Map<string, Account>()
  let offline = false
  const reset = () => {
    accounts.clear()
    accounts.set(KNOWN_EMAIL, { id: 'fake-user-existing', password: 'marigold482', confirmed: true })
  }
  reset()

  const sessionOf = (email: string): AccountSession | null => {
    // The stored email survives a restart and the accounts do not, so a session can name an
    // account that is gone. It then reads as signed out.
    const account = accounts.get(email)
    return account ? { user: { id: account.id, email } } : null
  }
  const storedEmail = (): string => {
    try {
      const { email } = JSON.parse(storage.getItem(SESSION_ITEM) ?? '{}') as { email?: unknown }
      return String(email ?? '')
    } catch {
      return ''
    }
  }
  // Looks at offline on each call, so a command takes effect with the next request. While offline
  // the answer function does not run and no account changes.
  const online =
    <Args extends unknown[], Answer>(answer: (...args: Args) => Answer) =>
    async (...args: Args) =>
      offline ? noNetwork : answer(...args)

  const start: StartBackend = (onSession): AccountBackend => {
    const startSession = (email: string) => {
      // The storage counts a change at once, so nothing waits for the disk here. It comes before
      // the listener, which can then already read the new session.
      void storage.setItem(SESSION_ITEM, JSON.stringify({ email }))
      onSession(sessionOf(email))
      return done
    }
    return {
      resendSeconds: RESEND_SECONDS,
      client: null,
      storedSession: () => sessionOf(storedEmail()),
      signUp: online((email, password) => {
        // A confirmed address gets no error; the empty identities list is what tells the caller
        // that it is taken.
        if (accounts.get(email)?.confirmed) return { data: { user: { identities: [] } }, error: null }
        if (password.length < 8) return shortPassword
        // Signing up again before the code replaces both password and id. With one account there,
        // the first try gets fake-user-2, and a second with the same email gets fake-user-3, as
        // the size now counts the first.
        accounts.set(email, { id: `fake-user-${accounts.size + 1}`, password, confirmed: false })
        return { data: { user: { identities: [{}] } }, error: null }
      }),
      checkCode: online((_kind: CodeKind, email, code) => {
        const account = accounts.get(email)
        if (!account || code !== CODE) return wrongCode
        account.confirmed = true
        return startSession(email)
      }),
      resendSignupCode: online(() => done),
      signIn: online((email, password) => {
        const account = accounts.get(email)
        // An unknown email gives undefined and fails here like a wrong password, so both get the
        // same answer.
        if (account?.password !== password) return wrongPassword
        return account.confirmed ? startSession(email) : notConfirmed
      }),
      requestRecovery: online(() => done),
      changePassword: online((password) => {
        const account = accounts.get(storedEmail())
        if (!account) return noSession
        if (account.password === password) return samePassword
        account.password = password
        return done
      }),
      // Not wrapped in online: signing out also works offline.
      signOut: async () => {
        void storage.removeItem(SESSION_ITEM)
        onSession(null)
      },
    }
  }

  return {
    start,
    control: (command) => {
      // A command without offline leaves the switch as it is. A reset touches only the accounts,
      // not the switch or the stored session.
      if (typeof command.offline === 'boolean') offline = command.offline
      if (command.reset) reset()
      return { offline }
    },
  }
}
