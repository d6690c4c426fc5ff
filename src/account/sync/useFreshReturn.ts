import { useEffect } from 'react'
import type { SyncStatus } from '@bridge/status.ts'
import { syncApi } from '@/platform/index.ts'
import { onSignOfLife } from '@/ui/page/onSignOfLife.ts'
import { useLatest } from '@/ui/page/useLatest.ts'

/** Nobody has written a word on another PC in less. */
const QUIET_MS = 10_000

/**
 * Whoever comes back to this window, perhaps from another PC, finds what was written there without waiting. The window may
 * have stayed in front, and then only the mouse or a key tells of them.
 */
export function useFreshReturn(status: SyncStatus): void {
  const latest = useLatest(status)
  useEffect(() => {
    let lastSign = Date.now()
    const look = () => {
      const quiet = Date.now() - lastSign
      lastSign = Date.now()
      // A cloud that fails keeps its longer waits.
      if (quiet > QUIET_MS && ['synced', 'syncing'].includes(latest.current.state)) void syncApi.now()
    }
    const stop = onSignOfLife(look)
    window.addEventListener('focus', look)
    return () => {
      stop()
      window.removeEventListener('focus', look)
    }
  }, [latest])
}
