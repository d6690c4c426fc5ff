import { networkInterfaces } from 'node:os'

const isLinkLocal = (address: string) =>
  address.startsWith('169.254.') || address.toLowerCase().startsWith('fe80:')

/** Whether this PC has a network at all. A true says nothing about the far end. */
export function isOnline(): boolean {
  return Object.values(networkInterfaces())
    .flatMap((addresses) => addresses ?? [])
    .some(({ internal, address }) => !internal && !isLinkLocal(address))
}
