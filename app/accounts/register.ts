/*
 * Connects the account messages to one AccountService and picks its backend. The choice between
 * the fake, the hosted project and none falls at registration, but the backend is built later,
 * inside open, which has to wait for the secrets. Requests come in through handle, and changes of
 * status go out through tell.
 */
import { authOperations } from '@bridge/account.ts'
import cloudConfig from '../config/cloud.json'
import { environment } from '../environment.ts'
import type { ServiceHost } from '../ServiceHost.ts'
import { AccountService, type Opened } from './AccountService.ts'
import type { Accounts } from './accounts.ts'
import { makeReal, type CloudAddress } from './hostedBackend.ts'
import { makeStorage } from './sessionStorage.ts'
import { makeFake, type FakeAccounts, type FakeCommand } from './simulatedBackend.ts'

function cloudAddress(): CloudAddress | null {
  const url = environment.cloud.url ?? cloudConfig.SUPABASE_URL
  const key = environment.cloud.key ?? cloudConfig.SUPABASE_PUBLISHABLE_KEY
  // An empty text counts as missing too. Since ?? passes over null and undefined only, an empty
  // url or key in the environment hides the one in the config file and leaves no hosted project.
  return url && key ? { url, key } : null
}

/** The service answers at once; who is signed in is known once the system has given its key for secrets. */
export function registerAccounts({ shell, tell }: ServiceHost): Accounts {
  const { handle } = shell.messages
  const cloud = environment.fakeAccounts ? null : cloudAddress()
  let fake: FakeAccounts | null = null

  const open = async (): Promise<Opened> => {
    if (!cloud && !environment.fakeAccounts) return null
    const storage = makeStorage(shell.userData, await shell.secrets())
    if (cloud) return { storage, start: await makeReal(cloud, storage) }
    fake = makeFake(storage)
    return { storage, start: fake.start }
  }
  const accounts = new AccountService(open, (status) => tell('auth:changed', status))

  handle('auth:status', () => accounts.status())
  handle('auth:available', () => cloud !== null || environment.fakeAccounts)
  for (const operation of authOperations)
    handle(`auth:${operation}`, (_sender, payload?: Record<string, unknown>) =>
      accounts.operations[operation](payload ?? {}),
    )
  if (environment.fakeAccounts)
    handle('test-fake-auth', async (_sender, command?: FakeCommand) => {
      // fake stays null until open has built it, hence the wait and the optional call.
      await accounts.known
      return fake?.control(command ?? {})
    })
  return accounts
}
