import { useEffect, useState } from 'react'
import type { SyncStatus } from '@bridge/status.ts'
import { onSyncApplied, onSyncStatus, syncApi } from '@/platform/index.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { diaryDesk } from '../desk/diaryDesk.ts'
import { adoptSyncedPin } from '../desk/syncedPin.ts'
import type { OtherPin } from './Panels.tsx'

const diaryTables = ['*', 'diary_entries', 'diary_vault', 'stickers']

const otherPinOf = ({ vaultConflict, vaultOffer }: SyncStatus): OtherPin =>
  vaultConflict ? 'conflict' : vaultOffer ? 'offer' : 'none'

/** What the user's other PCs mean for this diary. */
export function useDiarySync() {
  const [otherPin, setOtherPin] = useState<OtherPin>('none')
  const { run, isBusy } = useInFlight()
  useEffect(() => {
    const take = (status: SyncStatus) => setOtherPin(otherPinOf(status))
    void syncApi.status().then(take)
    const stops = [
      onSyncStatus(take),
      onSyncApplied((tables) => {
        if (tables.some((table) => diaryTables.includes(table)))
          diaryDesk.reloadAfterSync().catch(() => undefined)
      }),
    ]
    return () => stops.forEach((stop) => stop())
  }, [])
  return {
    otherPin,
    isSyncing: isBusy(),
    syncNow: () =>
      void run(async () => {
        await syncApi.now()
        await diaryDesk.loadDiary()
      }).catch(() => undefined),
    adopt: async (pin: string): Promise<boolean> => {
      const isAdopted = await adoptSyncedPin(diaryDesk, pin)
      if (isAdopted) setOtherPin('none')
      return isAdopted
    },
  }
}
