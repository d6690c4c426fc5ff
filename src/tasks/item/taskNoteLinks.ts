import { notesService, type TaskLink } from '@/notes/notesService.ts'
import { createRowStore } from '@/store/rowStore.ts'
import { useRows } from '@/store/useRows.ts'

/** Read once for every badge of the page and not once per task. */
const store = createRowStore({
  tables: ['notes', 'note_links'],
  read: async () => ({ links: await notesService.taskLinks() }),
  empty: { links: [] as readonly TaskLink[] },
})

/** The notes that belong to the task. */
export const useTaskNoteLinks = (taskId: string): readonly TaskLink[] =>
  useRows(store, ({ links }) => links.filter((link) => link.task_id === taskId))
