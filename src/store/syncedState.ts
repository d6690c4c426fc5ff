import { keepSpareRoom } from '@/platform/pageStorage.ts'
import { createSyncedStore } from './syncedStore.ts'

/** The one store of this page. */
export const syncedStore = createSyncedStore()
if (typeof window !== 'undefined') {
  keepSpareRoom()
  syncedStore.start()
}
