import { useEffect } from 'react'
import { useStore } from 'zustand'
import { useLatest } from '@/ui/page/useLatest.ts'
import { heldVault } from '../vaultCrypto.ts'

const savers = new Set<() => unknown>()

/** Before the key goes. Whatever becomes of them, the diary locks. */
export const saveLastWords = (): Promise<unknown> =>
  Promise.allSettled([...savers].map(async (save) => save()))

/**
 * For a page that writes into the diary: whether a PIN has opened it. When it locks, `saveWords` puts away what somebody
 * has begun to type for it: it must neither be lost nor stay there to be read.
 */
export function useDiaryKey(saveWords?: () => unknown): boolean {
  const latest = useLatest(saveWords)
  useEffect(() => {
    const save = () => latest.current?.()
    savers.add(save)
    return () => void savers.delete(save)
  }, [latest])
  return useStore(heldVault, ({ key }) => key !== null)
}
