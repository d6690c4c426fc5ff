import { useEffect } from 'react'
import type { SyncStatus } from '@bridge/status.ts'
import { syncApi } from '@/platform/index.ts'
import { useLatest } from '@/ui/page/useLatest.ts'

const FRESH_MS = 10_000

/** Whoever comes back to this window, perhaps from another PC, finds what was written there without waiting. */
export function useFreshReturn(status: SyncStatus): void {
  const latest = useLatest(status)
  useEffect(() => {
    const look = () => {
      const { state, lastSyncedAt } = latest.current
      if (state === 'synced' && Date.now() - Date.parse(lastSyncedAt ?? '') > FRESH_MS) void syncApi.now()
    }
    window.addEventListener('focus', look)
    return () => window.removeEventListener('focus', look)
  }, [latest])
}
