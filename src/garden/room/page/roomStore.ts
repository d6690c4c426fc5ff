import { createRowStore, type RowStore } from '@/store/rowStore.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { roomService, type RoomItem } from '../roomService.ts'

export type RoomRows = { readonly items: readonly RoomItem[] }

/** Everything that the user owns for the room, oldest first. One for each visit, so that nothing old is ever shown. */
export const createRoomStore = (): RowStore<RoomRows> =>
  createRowStore<RoomRows>({
    tables: ['room_items'],
    read: async () => {
      await roomService.ensureStarter()
      return { items: await roomService.list() }
    },
    empty: { items: [] },
    onFailed: () => toastSink()?.('Could not save that. Nothing was changed.', 'error'),
  })
