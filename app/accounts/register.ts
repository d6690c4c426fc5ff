import { authOperations } from '@bridge/appBridge.ts'
import type { AccountStatus, ServiceFailure } from '@bridge/status.ts'
import type { ServiceHost } from '../ServiceHost.ts'
import type { Accounts } from './accounts.ts'

const signedOut: AccountStatus = { signedIn: false, email: null, userId: null, resendSeconds: 0 }

const unavailable: ServiceFailure = {
  ok: false,
  error: {
    code: 'unavailable',
    message: 'Accounts are not available right now. Your data is safe on this PC.',
  },
}

/** This build knows no account server, so everybody is signed out. */
export function registerAccounts({ shell }: ServiceHost): Accounts {
  shell.messages.handle('auth:status', () => signedOut)
  for (const operation of authOperations) shell.messages.handle(`auth:${operation}`, () => unavailable)
  return {
    known: Promise.resolve(),
    getSyncSession: () => null,
    getSocialSession: () => null,
    onSessionChange: () => () => {},
    onBeforeSignOut: () => () => {},
    signOut: async () => unavailable,
  }
}
