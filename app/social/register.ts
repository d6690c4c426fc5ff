import { socialOperations } from '@bridge/appBridge.ts'
import type { GroveStatus, ServiceFailure } from '@bridge/status.ts'
import type { Accounts } from '../accounts/accounts.ts'
import type { ServiceHost } from '../ServiceHost.ts'

const signedOut: GroveStatus = {
  state: 'signedOut',
  me: null,
  counts: { requests: 0, invites: 0, leaves: 0 },
  pendingShared: 0,
  queued: 0,
  lastRefreshedAt: null,
  error: null,
}

const notSignedIn: ServiceFailure = {
  ok: false,
  error: { code: 'not_signed_in', message: 'Grove needs a free account. Sign in or create one to use it.' },
}

/** Without an account, Grove answers that nobody is signed in; the choice to use it is kept. */
export function registerGrove({ shell, store }: ServiceHost, _accounts: Accounts | null): void {
  const status = (): GroveStatus =>
    store.getSyncState('grove_enabled') === '0' ? { ...signedOut, state: 'off' } : signedOut
  status()
  for (const operation of socialOperations) shell.messages.handle(`social:${operation}`, () => notSignedIn)
  for (const operation of ['status', 'refresh']) shell.messages.handle(`social:${operation}`, status)
  shell.messages.handle('social:setEnabled', (_sender, wanted: unknown) => {
    store.setSyncState('grove_enabled', wanted ? '1' : '0')
    return status()
  })
}
