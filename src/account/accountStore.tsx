import { createContext, useContext } from 'react'
import type { AccountStatus, ServiceResult, SyncStatus } from '@bridge/status.ts'
import { offlineSyncStatus, signedOutStatus } from '@/platform/index.ts'

export type AccountView = 'auto' | 'signin' | 'signup' | 'account'

/** The person changed their mind in one of the questions. */
export type SignOutAnswer = ServiceResult | { readonly ok: false; readonly cancelled: true }

export type AccountValue = {
  /** False while nobody can sign in here; screens then offer no account. */
  readonly available: boolean
  readonly status: AccountStatus
  /** Whose sign-in has ended without their doing, until they sign in again or let it be. */
  readonly endedFor: string | null
  readonly syncStatus: SyncStatus
  readonly syncBusy: boolean
  openAccount(view?: AccountView): void
  /** Asks what should become of this PC's copy, then signs out. */
  signOut(): Promise<SignOutAnswer>
  /** No more mention of the sign-in that has ended. */
  staySignedOut(): void
  syncNow(): Promise<SyncStatus>
  /** Asks what to do with the data that another account has left on this PC. */
  askDecision(email?: string | null): void
  /** Opens the settings at a row, by default the account's. */
  goToSyncSettings(row?: string): void
}

const noAccount: AccountValue = {
  available: false,
  status: signedOutStatus,
  endedFor: null,
  syncStatus: offlineSyncStatus,
  syncBusy: false,
  openAccount: () => {},
  signOut: async () => ({
    ok: false,
    error: { code: 'not_signed_in', message: 'Nobody is signed in on this PC.' },
  }),
  staySignedOut: () => {},
  syncNow: async () => offlineSyncStatus,
  askDecision: () => {},
  goToSyncSettings: () => {},
}

export const AccountContext = createContext<AccountValue>(noAccount)
export const useAccount = (): AccountValue => useContext(AccountContext)

/** Whether a screen may say that something stays on this computer. */
export const useStaysHere = (): boolean => useAccount().syncStatus.state === 'off'
