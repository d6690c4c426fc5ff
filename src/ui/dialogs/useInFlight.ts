import { useCallback, useMemo, useRef, useState } from 'react'

export type InFlight = {
  /** Whether any work runs, or the work of one key. */
  readonly isBusy: (key?: string) => boolean
  /**
   * Runs the work unless work of the same key is still running; then nothing happens and the answer is `undefined`.
   * A double Enter, a double click or an item ticked twice therefore writes once.
   */
  readonly run: <T>(work: () => T | Promise<T>, key?: string) => Promise<T | undefined>
}

export function useInFlight(): InFlight {
  const running = useRef(new Set<string>())
  const [busyKeys, setBusyKeys] = useState<ReadonlySet<string>>(() => new Set())

  const run = useCallback(async <T>(work: () => T | Promise<T>, key = ''): Promise<T | undefined> => {
    if (running.current.has(key)) return undefined
    running.current.add(key)
    setBusyKeys(new Set(running.current))
    try {
      return await work()
    } finally {
      running.current.delete(key)
      setBusyKeys(new Set(running.current))
    }
  }, [])

  return useMemo(
    () => ({ run, isBusy: (key) => (key === undefined ? busyKeys.size > 0 : busyKeys.has(key)) }),
    [run, busyKeys],
  )
}
