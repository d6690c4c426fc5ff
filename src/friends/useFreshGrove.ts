import { useEffect } from 'react'
import { socialApi } from '@/platform/index.ts'
import { useGrove } from './groveStore.tsx'

const everyMs = 6000

/** While somebody looks at what they share, what a friend does there shows within seconds. */
export function useFreshGrove(isShared: boolean): void {
  const { state } = useGrove().status
  // After a failure the main process decides when to try again.
  const isWanted = isShared && state === 'ready'
  useEffect(() => {
    if (!isWanted) return
    const timer = setInterval(() => {
      if (!document.hidden) void socialApi.refresh()
    }, everyMs)
    return () => clearInterval(timer)
  }, [isWanted])
}
