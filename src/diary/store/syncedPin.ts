import { syncApi } from '@/platform/index.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { tryPin } from '../lock/wrongPins.ts'
import { diaryService } from '../diaryService.ts'
import type { NewVault } from '../vaultRowService.ts'
import type { DiaryStore } from './diaryStore.ts'

/** Takes over the diary PIN of the user's other PCs. False when it is not their PIN, or there is none to take over. */
export async function adoptSyncedPin(diary: DiaryStore, pin: string): Promise<boolean> {
  const found = await syncApi.getVaultConflict()
  const adopt = () => diaryService.adoptSyncedVault(found as unknown as NewVault, pin)
  if (!found || !(await tryPin(() => diary.changeProtection(adopt)))) return false
  const answer = await syncApi.resolveVaultConflict({ adopted: found.source })
  const isRefused = 'refused' in answer && Boolean(answer.refused)
  if (isRefused) {
    toastSink()?.(
      'Your diary PIN changed again while you were entering it. Open the Diary again and re-enter the PIN.',
      'error',
    )
  } else {
    void syncApi.now()
    toastSink()?.(
      'This PC now uses the PIN from your other devices. Their recovery code counts here, too.',
      'success',
    )
  }
  await diary.loadDiary()
  return !isRefused
}
