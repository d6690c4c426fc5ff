import { notesService } from '@/notes/notesService.ts'
import { createRowStore } from '@/store/rowStore.ts'

const shownNotes = 3

/** Lives as long as the window, so that the page opens with what it showed last. */
export const recentNotes = createRowStore({
  tables: ['notes'],
  read: async () => ({ notes: await notesService.getRecent(shownNotes) }),
  empty: { notes: [] },
})
