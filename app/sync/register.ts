/*
 * Builds the transport, the diary, the engine and the service on one host, and lets the pages
 * reach them over `sync:` channels. The parts get functions that ask `accounts` anew, so a sign-in
 * or a change of account needs no rebuilding. The variable `fake` decides for each request in the
 * `answers` table whether the simulation or the real service replies. The channels stand before
 * `service.start` runs, which waits for the accounts and the diary's key.
 */
import type { Accounts } from '../accounts/accounts.ts'
import { removeOldCopies } from '../database/oldDiaries.ts'
import { nobody } from '../accounts/nobody.ts'
import { IS_TEST } from '../environment.ts'
import type { ServiceHost } from '../ServiceHost.ts'
import { createDiary } from './diary/diaryCloud.ts'
import { createKeyStorage } from './diary/keyStorage.ts'
import { rewriteFile } from './diary/remnants.ts'
import { createEngine } from './engine.ts'
import { createFakeSync, type FakeCommand, type FakeSync } from './fakeSync.ts'
import { keepDefault } from './meeting.ts'
import * as settingsSync from './settingsSync.ts'
import { createSyncService, type SyncService } from './SyncService.ts'
import { createTransport, type SyncCloud } from './transport.ts'

/** Puts sync together and answers its channels. */
export function registerSync(
  host: ServiceHost,
  given: Accounts | null,
  ownCloud?: SyncCloud,
): Pick<SyncService, 'hearAccount'> {
  const accounts = given ?? nobody
  const cloud = ownCloud ?? createTransport(() => accounts.getSyncSession()?.client)
  const { store, shell, tell } = host
  // A store that did not open fails here, not at the first request.
  store.getSyncState('device_id')
  const diary = createDiary({
    store,
    storage: createKeyStorage(shell.userData, shell.secrets),
    getUserId: () => accounts.getSyncSession()?.userId ?? null,
  })
  const engine = createEngine({
    store,
    cloud,
    diary,
    getUser: () => accounts.getSyncSession(),
    // Nobody waits for the shell's promise: the pages are told first, and a failure there ends in
    // a warning.
    onWiped: () => {
      removeOldCopies(store)
      rewriteFile(store)
      tell('sync:applied', ['*'])
      shell
        .forgetRemovedValues()
        .catch((error: unknown) => console.warn('[sync] removed values may stay in page storage:', error))
    },
  })
  let fake: FakeSync | null = null
  const service = createSyncService({
    host,
    accounts,
    cloud,
    diary,
    engine,
    // A function, not a value, because `fake` changes after the service has been built.
    isSimulated: () => fake !== null,
  })

  const { handle } = shell.messages
  const answers: Readonly<Record<string, (...payload: never[]) => unknown>> = {
    status: () => service.set(),
    now: service.now,
    decide: service.decide,
    signOut: service.signOut,
    setDiaryPassphrase: service.setDiaryPassphrase,
    clearDiaryPassphrase: service.clearDiaryPassphrase,
    resetDiaryCloud: service.resetDiaryCloud,
    getVaultConflict: diary.adoptable,
    resolveVaultConflict: (payload: { adopted?: unknown } | undefined) =>
      service.resolveVaultConflict(payload?.adopted),
  }
  // `fake` is looked up at each request, so switching it needs no new handlers. It gets the first
  // argument only.
  for (const [name, answer] of Object.entries(answers))
    handle(`sync:${name}`, (_sender, ...payload) =>
      fake ? fake.handle(name, payload[0]) : answer(...payload),
    )

  // Registered apart from `answers`: these four reach the real service or store even while a fake
  // is on.
  handle(
    'sync:pushSettings',
    (_sender, payload: { data?: unknown; at?: unknown; before?: unknown } | undefined) =>
      service.pushSettings(payload?.data, payload?.at, payload?.before),
  )
  handle('sync:tellDefault', (_sender, payload: { name?: unknown; value?: unknown } | undefined) =>
    keepDefault(store, payload?.name, payload?.value),
  )
  handle('sync:getSettings', () => settingsSync.remote(store))
  handle('sync:deviceId', () => store.getSyncState('device_id'))

  if (IS_TEST)
    handle('test-fake-sync', (_sender, command: FakeCommand = {}) => {
      // `fake` goes first, so that `isSimulated` already says false when `service.set()` runs.
      if (command.off) {
        fake = null
        service.set()
        return { ok: true }
      }
      // Later commands reach the same fake, which lasts until `off`.
      fake ??= createFakeSync(tell, accounts)
      return fake.control(command)
    })

  // Stands before the wait, so that an end during it still reaches `service.end`.
  host.onEnd(service.end)
  // Both may wait until the user has opened the system's keyring.
  Promise.all([accounts.known, diary.load()])
    .then(service.start)
    .catch((error: unknown) => console.error('Sync could not start (the app works without it):', error))
  return service
}
