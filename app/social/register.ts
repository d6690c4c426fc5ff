import { socialOperations } from '@bridge/appBridge.ts'
import type { GroveStatus, ServiceFailure } from '@bridge/status.ts'
import type { DatabaseManager } from '../database/DatabaseManager.ts'
import type { Shell } from '../shell/Shell.ts'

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

export type Grove = { nudge(): void }

/** Without an account, Grove answers that nobody is signed in; the choice to use it is kept. */
export function registerGrove(shell: Shell, store: DatabaseManager): Grove {
  const status = (): GroveStatus =>
    store.getSyncState('grove_enabled') === '0' ? { ...signedOut, state: 'off' } : signedOut
  status()
  for (const operation of socialOperations) shell.messages.handle(`social:${operation}`, () => notSignedIn)
  for (const operation of ['status', 'refresh']) shell.messages.handle(`social:${operation}`, status)
  shell.messages.handle('social:setEnabled', (_sender, wanted: unknown) => {
    store.setSyncState('grove_enabled', wanted ? '1' : '0')
    return status()
  })
  return { nudge: () => {} }
}
