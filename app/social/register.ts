import { socialOperations } from '@bridge/appBridge.ts'
import type { Accounts } from '../accounts/accounts.ts'
import { nobody } from '../accounts/nobody.ts'
import { isSharedTable } from '../database/tables.ts'
import type { ServiceHost } from '../ServiceHost.ts'
import { createGroveService } from './GroveService.ts'
import { createHostedCloud } from './hostedCloud.ts'

/** Puts Grove together and answers its channels. */
export function registerGrove(host: ServiceHost, accounts: Accounts | null): void {
  startGrove(host, accounts ?? nobody)
}

function startGrove(host: ServiceHost, accounts: Accounts): void {
  const session = () => accounts.getSocialSession()
  const cloud = createHostedCloud(
    () => session()?.client ?? null,
    () => session()?.userId ?? null,
  )
  const service = createGroveService({ host, accounts, cloud, isHosted: true })
  for (const operation of socialOperations)
    host.shell.messages.handle(`social:${operation}`, (_sender, payload: unknown) =>
      service.handlers[operation](payload),
    )
  // A partner sees a changed goal within seconds.
  const stopHearing = host.store.onChanged(({ recorded }) => {
    if (recorded.some(isSharedTable)) service.nudge()
  })
  host.onEnd(() => {
    stopHearing()
    service.end()
  })
  void accounts.known.then(service.start)
}
