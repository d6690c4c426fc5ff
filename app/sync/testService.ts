/*
 * Starts the real sync service, and the grove on request, on a real store with a made-up shell and
 * made-up accounts. `registerSync` puts its handlers into a map, and `ask` calls them from there
 * as a page would. What the service tells the pages gathers in `told`. The test steers through the
 * returned `pc` and `signIn`, whose state the accounts and the shell read afresh at each call.
 */
import type { SupabaseClient } from '@supabase/supabase-js'
import { expect, onTestFinished } from 'vitest'
import type { SocialOperation } from '@bridge/appBridge.ts'
import type { GroveStatus, ServiceResult, SyncStatus } from '@bridge/status.ts'
import type { Accounts } from '../accounts/accounts.ts'
import { openStore } from '../database/testStore.ts'
import type { ServiceHost } from '../ServiceHost.ts'
import type { Handler, Shell } from '../shell/Shell.ts'
import { registerGrove } from '../social/register.ts'
import { registerSync } from './register.ts'
import type { SyncCloud } from './transport.ts'

/** A busy machine takes its time. */
export const patience = { timeout: 20_000 }

/**
 * Joins the shapes of several answers, so that a test can read a field without narrowing first;
 * nothing checks it at run time.
 */
type Answer = SyncStatus & { readonly status: SyncStatus } & ServiceResult
type User = { readonly userId: string; readonly client?: SupabaseClient }

/**
 * These two have no client, so they suit tests that pass their own cloud.
 */
export const ada: User = { userId: 'ada' }
export const bob: User = { userId: 'bob' }

/** The whole service on a real store, and a user who signs in and out as the test says. */
export async function startService({
  user,
  cloud,
  hasGrove = false,
  isFull = false,
}: {
  readonly user: User | null
  /**
   * Left out, `registerSync` builds its own transport on the user's client.
   */
  readonly cloud?: SyncCloud
  readonly hasGrove?: boolean
  /** As on a full disk, the store is read but takes no write. */
  readonly isFull?: boolean
}) {
  const store = await openStore()
  // The order counts: after `query_only` the update itself would be refused.
  if (isFull) store._exec("UPDATE sync_state SET value = '1' WHERE key = 'enabled'; PRAGMA query_only = ON")
  const pc = { user, online: true, beforeSignOut: async () => {} }
  const told: { readonly event: string; readonly payload: unknown }[] = []
  const handlers = new Map<string, Handler>()
  const sessionListeners: (() => void)[] = []

  const session = () =>
    pc.user && {
      ...pc.user,
      client: pc.user.client as SupabaseClient,
      email: `${pc.user.userId}@example.test`,
    }
  // The user changes before the listeners hear of it, because they may ask for the session at
  // once.
  const signIn = (next: User | null) => {
    pc.user = next
    for (const listener of sessionListeners) listener()
  }
  const accounts: Accounts = {
    known: Promise.resolve(),
    getSyncSession: session,
    // Without the grove there is no social session, even for a signed-in user.
    getSocialSession: () => {
      const current = hasGrove && session()
      return current ? { ...current, fake: false } : null
    },
    onSessionChange: (listener) => {
      sessionListeners.push(listener)
      return () => {}
    },
    onBeforeSignOut: () => () => {},
    signOut: async () => {
      // Runs while the user is still signed in, so a test can act or fail at that moment.
      await pc.beforeSignOut()
      signIn(null)
      return { ok: true, status: { signedIn: false, email: null, userId: null, resendSeconds: 60 } }
    },
  }
  const shell: Partial<Shell> = {
    userData: store.storageInfo().folder,
    messages: { handle: (channel, handler) => void handlers.set(channel, handler) },
    secrets: async () => null,
    forgetRemovedValues: async () => {},
    isOnline: () => pc.online,
  }
  const host: ServiceHost = {
    store,
    shell: shell as Shell,
    tell: (event, payload) => void told.push({ event, payload }),
    isVisible: () => true,
    onEnd: (stop) => onTestFinished(stop),
  }
  const sync = registerSync(host, accounts, cloud)
  if (hasGrove) registerGrove(host, accounts, sync)

  // A channel without a handler answers undefined instead of throwing.
  const ask = async (channel: string, ...payload: unknown[]) =>
    (await handlers.get(`sync:${channel}`)?.(null as never, ...(payload as never[]))) as Answer
  const askGrove = async (operation: SocialOperation, payload?: object | boolean) =>
    (await handlers.get(`social:${operation}`)?.(null as never, payload as never)) as ServiceResult &
      GroveStatus
  return {
    store,
    pc,
    ask,
    askGrove,
    signIn,
    events: (event: string) => told.filter((one) => one.event === event).map(({ payload }) => payload),
    // Asks again and again until the status fits, for up to 20 seconds.
    reaches: (status: Partial<SyncStatus>) =>
      expect.poll(() => ask('status'), patience).toMatchObject(status),
  }
}
