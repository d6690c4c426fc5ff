import { useEffect, useState } from 'react'
import type { AccountCopy } from '@bridge/status.ts'
import { onSyncStatus, syncApi } from '@/platform/syncApi.ts'

/** Ask just before a write that nobody asked for: a PC that wakes from its sleep is behind without being told. */
export const accountCopy = async (): Promise<AccountCopy> => (await syncApi.status()).copy

/** Null until the main process has answered. */
export function useAccountCopy(): AccountCopy | null {
  const [copy, setCopy] = useState<AccountCopy | null>(null)
  useEffect(() => {
    void accountCopy().then(setCopy)
    return onSyncStatus((status) => setCopy(status.copy))
  }, [])
  return copy
}
