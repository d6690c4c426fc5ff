import type { AuthAnswers, AuthOperation } from '@bridge/account.ts'
import type { Unsubscribe } from '@bridge/appBridge.ts'
import type { AccountStatus, ServiceFailure, ServiceResult } from '@bridge/status.ts'
import { getBridge } from './bridge.ts'

const unavailable: ServiceFailure = {
  ok: false,
  error: {
    code: 'unavailable',
    message: 'Accounts work in the desktop app. Your data stays on this device.',
  },
}

export const signedOutStatus: AccountStatus = {
  signedIn: false,
  email: null,
  userId: null,
  resendSeconds: 60,
}

async function ask<Operation extends AuthOperation>(
  operation: Operation,
  payload: Record<string, unknown> = {},
): Promise<ServiceResult<AuthAnswers[Operation]>> {
  try {
    return (await getBridge()?.auth?.[operation]?.(payload)) ?? unavailable
  } catch {
    return unavailable
  }
}

/** The page's client of the account service. It never rejects: every failure is an answer with a message to show. */
export const authApi = {
  signUp: (email: string, password: string) => ask('signUp', { email, password }),
  verifySignup: (email: string, token: string) => ask('verifySignup', { email, token }),
  resendSignup: (email: string) => ask('resendSignup', { email }),
  signIn: (email: string, password: string) => ask('signIn', { email, password }),
  forgot: (email: string) => ask('forgot', { email }),
  verifyRecovery: (email: string, token: string) => ask('verifyRecovery', { email, token }),
  setNewPassword: (password: string) => ask('setNewPassword', { password }),
  signOut: () => ask('signOut'),
  async status(): Promise<AccountStatus> {
    try {
      return (await getBridge()?.auth?.status?.()) ?? signedOutStatus
    } catch {
      return signedOutStatus
    }
  },
}

/** False where nobody can have an account: outside the desktop app, or without a hosted project. */
export async function accountsAvailable(): Promise<boolean> {
  try {
    return (await getBridge()?.auth?.available?.()) ?? false
  } catch {
    return false
  }
}

export const onAuthChanged = (listener: (status: AccountStatus) => void): Unsubscribe =>
  getBridge()?.auth?.onChanged?.(listener) ?? (() => {})
