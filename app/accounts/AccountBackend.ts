import type { SupabaseClient } from '@supabase/supabase-js'

/** Tokens belong to the client and are none of the application's business. */
export type AccountSession = { readonly user?: { readonly id?: string; readonly email?: string } }
export type CodeKind = 'signup' | 'recovery'

/** A call that failed says why in `error`; it may also throw. */
export type BackendAnswer = { readonly error: unknown }
export type SignUpAnswer = BackendAnswer & {
  readonly data: { readonly user: { readonly identities?: readonly unknown[] } | null } | null
}

/** Whoever keeps the accounts: the hosted project, or a simulation of it. */
export type AccountBackend = {
  /** Seconds before the person may ask for another code. */
  readonly resendSeconds: number
  /** Null with simulated accounts. After a sign-out it is another one. */
  readonly client: SupabaseClient | null
  /** The session kept on this PC, without asking the network. */
  storedSession(): AccountSession | null
  /** A user without identities: the address has an account already. */
  signUp(email: string, password: string): Promise<SignUpAnswer>
  checkCode(kind: CodeKind, email: string, code: string): Promise<BackendAnswer>
  resendSignupCode(email: string): Promise<BackendAnswer>
  signIn(email: string, password: string): Promise<BackendAnswer>
  requestRecovery(email: string): Promise<BackendAnswer>
  changePassword(password: string): Promise<BackendAnswer>
  /**
   * Ends this PC's session; other devices stay signed in. The session is gone from this PC when the call returns, and
   * the promise only tells when the server has been told.
   */
  signOut(): Promise<void>
}

/** Hears every session, refreshed ones too; null when there is none any more. */
export type SessionListener = (session: AccountSession | null) => void
export type StartBackend = (onSession: SessionListener) => AccountBackend
