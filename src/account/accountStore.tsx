import { createContext, useContext, type ReactNode } from 'react'
import type { AccountStatus, ServiceResult, SyncStatus } from '@bridge/status.ts'
import { hasBridge, offlineSyncStatus, signedOutStatus, syncApi } from '@/platform/index.ts'

export type AccountView = 'auto' | 'signin' | 'signup' | 'account'

export type AccountValue = {
  /** False while nobody can sign in here; screens then offer no account. */
  readonly available: boolean
  readonly status: AccountStatus
  readonly syncStatus: SyncStatus
  readonly syncBusy: boolean
  openAccount(view?: AccountView): void
  signOut(): Promise<ServiceResult>
  syncNow(): Promise<SyncStatus>
  /** Opens the settings at a row, by default the account's. */
  goToSyncSettings(row?: string): void
}

const noAccount: AccountValue = {
  available: false,
  status: signedOutStatus,
  syncStatus: offlineSyncStatus,
  syncBusy: false,
  openAccount: () => {},
  signOut: async () => ({
    ok: false,
    error: { code: 'not_signed_in', message: 'Nobody is signed in on this PC.' },
  }),
  syncNow: () => syncApi.now(),
  goToSyncSettings: () => {},
}

export const AccountContext = createContext<AccountValue>(noAccount)
export const useAccount = (): AccountValue => useContext(AccountContext)

/** The user works without an account; everything stays on this PC. */
export function AccountProvider({ children }: { readonly children: ReactNode }) {
  return <AccountContext value={noAccount}>{children}</AccountContext>
}

/** Shown only while an account is signed in. */
export const SyncIndicator = (): ReactNode => null
/** A settings row that exists only while an account is signed in. */
export const SyncStatusRow = (): ReactNode => null
/** A settings row that exists only while an account is signed in. */
export const DiaryPassphraseForm = (): ReactNode => null

export const AccountButtons = (): ReactNode => (
  <span>{hasBridge() ? 'Your data stays on this PC' : 'Available in the desktop app'}</span>
)
