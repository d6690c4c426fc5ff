import type { ServiceFailure, SyncStatus } from '@bridge/status.ts'
import type { Accounts } from '../accounts/accounts.ts'
import type { ServiceHost } from '../ServiceHost.ts'

const off: SyncStatus = {
  state: 'off',
  pending: 0,
  lastSyncedAt: null,
  error: null,
  diary: 'off',
  vaultConflict: false,
  vaultOffer: false,
  email: null,
  needsDecision: false,
}

const notSignedIn: ServiceFailure = {
  ok: false,
  error: { code: 'auth', message: 'Sign in first.' },
}

/** Without an account, sync stays off; the settings stamp and the device id answer all the same. */
export function registerSync({ shell, store }: ServiceHost, _accounts: Accounts | null): void {
  // A store that did not open fails here, not at the first request.
  store.getSyncState('device_id')
  const { handle } = shell.messages
  let settingsAt = ''

  for (const name of ['status', 'now', 'decide', 'clearDiaryPassphrase', 'resolveVaultConflict'])
    handle(`sync:${name}`, () => off)
  for (const name of ['signOut', 'setDiaryPassphrase', 'resetDiaryCloud'])
    handle(`sync:${name}`, () => notSignedIn)
  for (const name of ['getVaultConflict', 'getSettings']) handle(`sync:${name}`, () => null)
  handle('sync:deviceId', () => store.getSyncState('device_id'))
  handle('sync:pushSettings', (_sender, payload: { data?: unknown; at?: unknown } | undefined) => {
    const { data, at } = payload ?? {}
    if (typeof data !== 'object' || data === null || typeof at !== 'string' || at <= settingsAt) return false
    settingsAt = at
    return true
  })
}
