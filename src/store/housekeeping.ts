import { useEffect, useState } from 'react'
import type { SyncStatus } from '@bridge/status.ts'
import { onSyncStatus, syncApi } from '@/platform/syncApi.ts'
import { accountCopy } from './accountCopy.ts'
import { isClockSteady } from './steadyClock.ts'

// When a write that nobody asked for may happen. Ask just before it, and mark its statements with `unasked`.

/**
 * What goes after a time waits for a clock that can be believed, and for news of the account: the row, or the setting, may
 * have changed elsewhere.
 */
export const mayTidy = async (): Promise<boolean> => isClockSteady() && (await accountCopy()) === 'current'

/** Rows arrive table by table and page by page: what seems to be missing then may be on its way. */
export const isHalfHere = ({ copy, state }: SyncStatus): boolean =>
  copy === 'downloading' || (copy === 'behind' && state === 'syncing')

/** What only adds goes on offline, and waits only while this PC catches up. */
export const mayAdd = async (): Promise<boolean> => !isHalfHere(await syncApi.status())

/** For an effect that must run again when the waiting is over. False until the main process has answered. */
export function useMayAdd(): boolean {
  const [may, setMay] = useState(false)
  useEffect(() => {
    void mayAdd().then(setMay)
    return onSyncStatus((status) => setMay(!isHalfHere(status)))
  }, [])
  return may
}

/** No account is in play. At a start the state is "off" for a moment also where one is. */
export const isAlone = ({ copy, state }: SyncStatus): boolean => state === 'off' && copy === 'current'
