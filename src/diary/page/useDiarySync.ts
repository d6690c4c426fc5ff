import { useEffect, useState } from 'react'
import type { SyncStatus } from '@bridge/status.ts'
import { onSyncStatus, syncApi } from '@/platform/index.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { diaryStore } from '../store/diaryStore.ts'
import { adoptSyncedPin } from '../store/syncedPin.ts'
import type { OtherPin } from './Panels.tsx'

const otherPinOf = ({ vaultConflict, vaultOffer }: SyncStatus): OtherPin =>
  vaultConflict ? 'conflict' : vaultOffer ? 'offer' : 'none'

/** What the user's other PCs mean for this diary. */
export function useDiarySync() {
  const [otherPin, setOtherPin] = useState<OtherPin>('none')
  const { run, isBusy } = useInFlight()
  useEffect(() => {
    const take = (status: SyncStatus) => setOtherPin(otherPinOf(status))
    void syncApi.status().then(take)
    return onSyncStatus(take)
  }, [])
  return {
    otherPin,
    isSyncing: isBusy(),
    syncNow: () => void run(syncApi.now).catch(() => undefined),
    adopt: async (pin: string): Promise<boolean> => {
      const isAdopted = await adoptSyncedPin(diaryStore, pin)
      if (isAdopted) setOtherPin('none')
      return isAdopted
    },
  }
}
