import { runQuery } from '@/platform/index.ts'
import { createRowStore } from '@/store/rowStore.ts'
import { useRows } from '@/store/useRows.ts'

type TaskNote = { readonly task_id: string; readonly note_id: string; readonly title: string }

export const readTaskNotes = (): Promise<TaskNote[]> =>
  runQuery<TaskNote>(
    `SELECT l.target_id AS task_id, l.note_id, n.title
     FROM note_links l JOIN notes n ON n.id = l.note_id
     WHERE l.target_type = 'task' AND n.trashed_at IS NULL
     ORDER BY l.created_at ASC`,
  )

/** Read once for every badge of the page and not once per task. */
const store = createRowStore({
  tables: ['notes', 'note_links'],
  read: async () => ({ links: await readTaskNotes() }),
  empty: { links: [] as readonly TaskNote[] },
})

/** The notes that belong to the task. */
export const useTaskNoteLinks = (taskId: string): readonly TaskNote[] =>
  useRows(store, ({ links }) => links.filter((link) => link.task_id === taskId))
