import { onSyncStatus, syncApi } from '@/platform/index.ts'

type SealingOptions = {
  /** Answers how many entries it has encrypted. */
  readonly encrypt: () => Promise<number>
  readonly readAgain: () => Promise<void>
}

/**
 * Seals entries that stand in the clear under a vault: they were written before it was there, here or elsewhere. What
 * cannot be sealed now is tried again the next time it is seen.
 */
export function createSealing({ encrypt, readAgain }: SealingOptions) {
  let running: Promise<void> | null = null
  let stopWaitingForSync = () => {}

  async function seal(): Promise<void> {
    // Not in the middle of a pull: where another PC has turned the PIN off, the vault goes after the last entry.
    stopWaitingForSync()
    stopWaitingForSync = onSyncStatus(({ state }) => {
      if (state === 'syncing') return
      stopWaitingForSync()
      void readAgain()
    })
    if ((await syncApi.status()).state === 'syncing') return
    stopWaitingForSync()
    const sealed = await encrypt().catch(() => 0)
    if (sealed > 0) await readAgain()
  }

  return {
    begin: (): Promise<void> =>
      (running ??= seal().finally(() => {
        running = null
      })),
    /** Once what has begun has ended. */
    over: (): Promise<void> => running ?? Promise.resolve(),
  }
}
