import { setTimeout as wait } from 'node:timers/promises'
import type { SupabaseClient } from '@supabase/supabase-js'
import type { AccountSession, SessionListener, StartBackend } from './AccountBackend.ts'
import { cloudFetch } from './cloudFetch.ts'
import type { SessionStorage } from './sessionStorage.ts'

export type CloudAddress = { readonly url: string; readonly key: string }

const RESEND_SECONDS = 60
/** How long a sign-out waits for the server to hear of it. */
const SIGN_OUT_WAIT_MS = 3000

/** The client insists on a way to open web sockets. */
class NoRealtime {
  constructor() {
    throw new Error('Realtime is not used in Pellmora')
  }
}

/** Accounts on the hosted project. Its client keeps the session, refreshes it and says when it has ended. */
export async function makeReal(cloud: CloudAddress, storage: SessionStorage): Promise<StartBackend> {
  // A large package: a PC without a hosted project never reads it.
  const { createClient } = await import('@supabase/supabase-js')
  // Of this project only: on another one nobody is signed in yet.
  const sessionKey = `session ${cloud.url}`

  const openClient = (drawer: Drawer) => {
    const client = createClient(cloud.url, cloud.key, {
      auth: { storage: drawer, storageKey: sessionKey, detectSessionInUrl: false },
      realtime: { transport: NoRealtime as unknown as typeof WebSocket },
      global: { fetch: cloudFetch },
    })
    // Sync and Grove try again in their own time.
    Object.assign(client['rest'], { retry: false })
    return client
  }

  return (onSession) => {
    const connect = () => {
      const drawer = openDrawer(storage, sessionKey)
      const client = openClient(drawer)
      return { client, drawer, stopHearing: hear(client, onSession) }
    }
    let connection = connect()
    const auth = () => connection.client.auth

    return {
      resendSeconds: RESEND_SECONDS,
      get client() {
        return connection.client
      },
      storedSession: () => readSession(storage.getItem(sessionKey)),
      signUp: (email, password) => auth().signUp({ email, password }),
      checkCode: (type, email, token) => auth().verifyOtp({ type, email, token }),
      resendSignupCode: (email) => auth().resend({ type: 'signup', email }),
      signIn: (email, password) => auth().signInWithPassword({ email, password }),
      requestRecovery: (email) => auth().resetPasswordForEmail(email),
      changePassword: (password) => auth().updateUser({ password }),
      // A client that waits for the server, perhaps for a fresh token, would bring the session back once it has it. So
      // it leaves with what it needs to say goodbye, and the next person gets a new one.
      signOut: async () => {
        const { client, drawer, stopHearing } = connection
        stopHearing()
        drawer.takeAway()
        connection = connect()
        void client.auth.stopAutoRefresh()
        const told = client.auth.signOut({ scope: 'local' }).finally(drawer.empty)
        await Promise.race([told, wait(SIGN_OUT_WAIT_MS, undefined, { ref: false })])
      },
    }
  }
}

function hear({ auth }: SupabaseClient, onSession: SessionListener): () => void {
  const { subscription } = auth.onAuthStateChange((event, session) => {
    if (session || event === 'SIGNED_OUT') onSession(session)
  }).data
  return () => subscription.unsubscribe()
}

type Drawer = ReturnType<typeof openDrawer>

/** What one client sees of the storage, until its session is taken away from there. */
function openDrawer(storage: SessionStorage, sessionKey: string) {
  let own: Map<string, string> | null = null
  return {
    getItem: (key: string) => (own ? (own.get(key) ?? null) : storage.getItem(key)),
    setItem: async (key: string, value: string) =>
      own ? void own.set(key, value) : storage.setItem(key, value),
    removeItem: async (key: string) => (own ? void own.delete(key) : storage.removeItem(key)),
    takeAway() {
      own = new Map([[sessionKey, storage.getItem(sessionKey) ?? 'null']])
      void storage.removeItem(sessionKey)
    },
    empty: () => own?.clear(),
  }
}

function readSession(stored: string | null): AccountSession | null {
  try {
    const session = JSON.parse(stored ?? 'null') as AccountSession | null
    return session?.user ? session : null
  } catch {
    return null
  }
}
