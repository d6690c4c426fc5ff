import {
  CODE_LENGTH,
  looksLikeEmail,
  MIN_PASSWORD,
  type AuthAnswers,
  type AuthOperation,
} from '@bridge/account.ts'
import type { AccountStatus, ServiceResult } from '@bridge/status.ts'
import type { AccountBackend, AccountSession, BackendAnswer, StartBackend } from './AccountBackend.ts'
import { fail, mapError } from './accountErrors.ts'
import type { Accounts, SocialSession, SyncSession } from './accounts.ts'
import type { SessionStorage } from './sessionStorage.ts'

/** Stored while a new password is still to be chosen. */
const RECOVERY_FLAG = 'pellmora-recovery-pending'
const RESEND_SECONDS_WITHOUT_SERVICE = 60
const LONGEST_EMAIL = 254

type Payload = Readonly<Record<string, unknown>>
type Operations = {
  readonly [Operation in AuthOperation]: (payload: Payload) => Promise<ServiceResult<AuthAnswers[Operation]>>
}
type Signed = ServiceResult<AuthAnswers['signIn']>
type Person = { readonly userId: string | null; readonly email: string | null }
/** Null where there are no accounts: without a hosted project, for example. */
export type Opened = { readonly storage: SessionStorage; readonly start: StartBackend } | null

const isEmail = (value: unknown): value is string =>
  typeof value === 'string' && value.length <= LONGEST_EMAIL && looksLikeEmail(value)
const cleanEmail = (email: string) => email.trim().toLowerCase()
const isCode = (value: unknown): value is string =>
  typeof value === 'string' && new RegExp(`^[0-9]{${CODE_LENGTH}}$`).test(value.trim())
const isLongEnough = (value: unknown): value is string =>
  typeof value === 'string' && value.length >= MIN_PASSWORD

const reasonOf = (error: unknown) => (error instanceof Error ? error.message : String(error))

/** Who is signed in on this PC. Tokens stay with the backend; pages learn no more than the `AccountStatus`. */
export class AccountService implements Accounts {
  readonly known: Promise<void>
  #backend: AccountBackend | null = null
  #storage: SessionStorage | null = null
  #person: Person | null = null
  /** The server has accepted a recovery code, but for the application nobody is signed in before the new password. */
  #isRecovering = false
  /** A new password that may have arrived although its answer did not. */
  #unsurePassword: string | null = null
  #told: AccountStatus | null = null
  readonly #listeners = new Set<() => void>()
  readonly #hooks = new Set<() => Promise<void>>()

  constructor(
    open: () => Promise<Opened>,
    private readonly tell: (status: AccountStatus) => void,
  ) {
    this.known = this.#start(open).catch((error: unknown) =>
      console.warn('[auth] could not start the account service:', reasonOf(error)),
    )
  }

  async status(): Promise<AccountStatus> {
    await this.known
    return this.#status()
  }

  getSyncSession(): SyncSession | null {
    const session = this.getSocialSession()
    return session?.client ? session : null
  }

  getSocialSession(): SocialSession | null {
    const { userId = null, email = null } = this.#person ?? {}
    if (!this.#backend || !userId || this.#isRecovering) return null
    const { client } = this.#backend
    return client ? { client, userId, email, fake: false } : { client, userId, email, fake: true }
  }

  onSessionChange(listener: () => void) {
    this.#listeners.add(listener)
    return () => void this.#listeners.delete(listener)
  }

  onBeforeSignOut(hook: () => Promise<void>) {
    this.#hooks.add(hook)
    return () => void this.#hooks.delete(hook)
  }

  async signOut(): Promise<Signed> {
    await this.known
    const backend = this.#backend
    if (!backend) return fail('unavailable')
    for (const hook of this.#hooks) await hook().catch(() => {})
    await this.#leave(backend)
    return { ok: true, status: this.#status() }
  }

  /** What the pages ask for. Each operation checks its input before it asks the server. */
  readonly operations: Operations = {
    signUp: async ({ email, password }) => {
      if (!isEmail(email)) return fail('invalid_email')
      if (!isLongEnough(password)) return fail('weak_password')
      return this.#ask(
        (backend) => backend.signUp(cleanEmail(email), password),
        ({ data }, { resendSeconds }) =>
          data?.user?.identities?.length === 0
            ? fail('user_exists')
            : { ok: true, email: cleanEmail(email), resendSeconds },
      )
    },

    verifySignup: async ({ email, token }) => {
      if (!isEmail(email)) return fail('invalid_email')
      if (!isCode(token)) return fail('invalid_code')
      return this.#ask(
        (backend) => backend.checkCode('signup', cleanEmail(email), token.trim()),
        () => this.#endRecovery(),
      )
    },

    resendSignup: async ({ email }) => {
      if (!isEmail(email)) return fail('invalid_email')
      return this.#ask(
        (backend) => backend.resendSignupCode(cleanEmail(email)),
        (_answer, { resendSeconds }) => ({ ok: true, resendSeconds }),
      )
    },

    signIn: async ({ email, password }) => {
      if (!isEmail(email)) return fail('invalid_email')
      if (typeof password !== 'string' || !password) return fail('invalid_credentials')
      return this.#ask(
        (backend) => backend.signIn(cleanEmail(email), password),
        () => this.#endRecovery(),
      )
    },

    // The answer does not tell whether the address has an account.
    forgot: async ({ email }) => {
      if (!isEmail(email)) return fail('invalid_email')
      return this.#ask(
        (backend) => backend.requestRecovery(cleanEmail(email)),
        (_answer, { resendSeconds }) => ({ ok: true, email: cleanEmail(email), resendSeconds }),
      )
    },

    verifyRecovery: async ({ email, token }) => {
      if (!isEmail(email)) return fail('invalid_email')
      if (!isCode(token)) return fail('invalid_code')
      const answer = await this.#ask(
        async (backend) => {
          // Before the code goes out: a program that ends right after it must not start signed in.
          await this.#setRecovering(true)
          return backend.checkCode('recovery', cleanEmail(email), token.trim())
        },
        () => ({ ok: true }),
      )
      if (!answer.ok) await this.#setRecovering(false)
      return answer
    },

    setNewPassword: async ({ password }) => {
      if (!isLongEnough(password)) return fail('weak_password')
      const answer = await this.#ask(
        (backend) => backend.changePassword(password),
        () => this.#endRecovery(),
      )
      if (answer.ok) return answer
      const { code } = answer.error
      if (code === 'same_password' && this.#unsurePassword === password) return this.#endRecovery()
      if (code === 'offline') this.#unsurePassword = password
      return answer
    },

    signOut: () => this.signOut(),
  }

  async #start(open: () => Promise<Opened>) {
    const opened = await open()
    if (!opened) return
    this.#storage = opened.storage
    this.#isRecovering = opened.storage.getItem(RECOVERY_FLAG) === '1'
    const backend = opened.start((session) => this.#take(session))
    this.#backend = backend
    if (this.#isRecovering) void this.#leave(backend)
    else this.#take(backend.storedSession())
  }

  async #ask<Answer extends BackendAnswer, Told extends object>(
    call: (backend: AccountBackend) => Promise<Answer>,
    succeed: (answer: Answer, backend: AccountBackend) => ServiceResult<Told> | Promise<ServiceResult<Told>>,
  ): Promise<ServiceResult<Told>> {
    await this.known
    const backend = this.#backend
    if (!backend) return fail('unavailable')
    try {
      const answer = await call(backend)
      return answer.error ? fail(mapError(answer.error)) : await succeed(answer, backend)
    } catch (error) {
      return fail(mapError(error))
    }
  }

  #status(): AccountStatus {
    const person = this.#isRecovering ? null : this.#person
    return {
      signedIn: person !== null,
      email: person?.email ?? null,
      userId: person?.userId ?? null,
      resendSeconds: this.#backend?.resendSeconds ?? RESEND_SECONDS_WITHOUT_SERVICE,
      ...(this.#storage?.survives === false && { noKeyring: true }),
    }
  }

  #take(session: AccountSession | null) {
    const user = session?.user
    this.#person = user ? { userId: user.id ?? null, email: user.email ?? null } : null
    this.#spread()
  }

  /** Listeners also hear a refresh; the pages hear only what they can see. */
  #spread() {
    const status = this.#status()
    const told = this.#told
    if (
      !told ||
      Object.entries(status).some(([field, value]) => told[field as keyof AccountStatus] !== value)
    ) {
      this.#told = status
      this.tell(status)
    }
    for (const listener of this.#listeners)
      try {
        listener()
      } catch (error) {
        console.warn('[auth] listener:', reasonOf(error))
      }
  }

  async #setRecovering(isRecovering: boolean) {
    this.#isRecovering = isRecovering
    this.#unsurePassword = null
    if (isRecovering) await this.#storage?.setItem(RECOVERY_FLAG, '1')
    else if (this.#storage?.getItem(RECOVERY_FLAG)) await this.#storage.removeItem(RECOVERY_FLAG)
  }

  async #endRecovery(): Promise<Signed> {
    await this.#setRecovering(false)
    this.#spread()
    return { ok: true, status: this.#status() }
  }

  /** The person wants to leave, whatever the server says: this PC forgets the session first. */
  async #leave(backend: AccountBackend) {
    const left = backend.signOut()
    this.#take(null)
    this.#isRecovering = false
    this.#unsurePassword = null
    await this.#storage?.clear()
    await left.catch((error: unknown) => console.warn('[auth] sign out:', reasonOf(error)))
  }
}
