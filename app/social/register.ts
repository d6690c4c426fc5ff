import { socialOperations } from '@bridge/appBridge.ts'
import type { Accounts } from '../accounts/accounts.ts'
import { nobody } from '../accounts/nobody.ts'
import { isSharedTable } from '../database/tables.ts'
import { environment } from '../environment.ts'
import type { ServiceHost } from '../ServiceHost.ts'
import type { HearAccount } from './engine/ground.ts'
import { createGroveService } from './GroveService.ts'
import { createHostedCloud } from './hostedCloud.ts'
import { createFakeWorld, type FakeCommand } from './simulated/createFakeWorld.ts'

/** Puts Grove together and answers its channels. */
export function registerGrove(
  host: ServiceHost,
  accounts: Accounts | null,
  sync: { readonly hearAccount: HearAccount } | null,
): void {
  startGrove(host, accounts ?? nobody, sync?.hearAccount)
}

function startGrove(host: ServiceHost, accounts: Accounts, hearAccount?: HearAccount): void {
  const session = () => accounts.getSocialSession()
  const userId = () => session()?.userId ?? null
  const world = environment.fakeGrove ? createFakeWorld(userId) : null
  const cloud = world?.cloud ?? createHostedCloud(() => session()?.client ?? null, userId)
  const engineOptions = hearAccount && { hearAccount }
  const service = createGroveService({ host, accounts, cloud, isHosted: world === null, engineOptions })
  for (const operation of socialOperations)
    host.shell.messages.handle(`social:${operation}`, (_sender, payload: unknown) =>
      service.handlers[operation](payload),
    )
  if (world)
    host.shell.messages.handle('test-fake-social', (_sender, command?: FakeCommand) => {
      const answer = world.control(command)
      // As the network check does it when the network is back.
      if (command?.offline === false) service.scheduler.now()
      return answer
    })
  // A partner sees a changed goal within seconds, and what sync brings of a goal that has moved is put in its place.
  const stopHearing = host.store.onChanged(({ tables }) => {
    if (tables.some(isSharedTable)) service.nudge()
  })
  host.onEnd(() => {
    stopHearing()
    return service.end()
  })
  accounts.known
    .then(service.start)
    .catch((error: unknown) => console.error('Grove could not start (the app works without it):', error))
}
