import type { SupabaseClient } from '@supabase/supabase-js'
import type { AccountStatus, ServiceResult } from '@bridge/status.ts'

/** Who is signed in on this PC, as sync sees it. */
export type SyncSession = {
  /** Calls the hosted project in the account's name. Ask for it anew in every piece of work, and never keep it. */
  readonly client: SupabaseClient
  readonly userId: string
  readonly email: string | null
}

/** Who is signed in on this PC, as Grove sees it. */
export type SocialSession =
  | (SyncSession & { readonly fake: false })
  /** The simulated service signs people in without any hosted project. */
  | { readonly client: null; readonly userId: string; readonly email: string | null; readonly fake: true }

type Unsubscribe = () => void

/** What the account service offers to the rest of the main process. Pages ask over the `auth:` channels. */
export type Accounts = {
  /**
   * Settles when it is known whether somebody is signed in; the system's keyring may ask the person for a password
   * first. Until then the sessions are null, which does not mean signed out.
   */
  readonly known: Promise<void>
  /** Null while nobody is signed in, while a new password is still to be chosen, and with simulated accounts. */
  getSyncSession(): SyncSession | null
  /** As `getSyncSession`, but also answers for a simulated account. */
  getSocialSession(): SocialSession | null
  /**
   * Runs after every sign-in, sign-out and refresh, also when the same account stays signed in. The listener reads the
   * session itself and must not wait for the client: the client is waiting for the listener.
   */
  onSessionChange(listener: () => void): Unsubscribe
  /**
   * Runs before the person signs out, while the session still works; the sign-out waits for it. A session that ends by
   * itself, because the server no longer knows it, runs no hook.
   */
  onBeforeSignOut(hook: () => Promise<void>): Unsubscribe
  /** Signs out on this PC only. */
  signOut(): Promise<ServiceResult<{ readonly status: AccountStatus }>>
}
