import { withFields } from '@/store/drafts.ts'
import { succeeds } from '@/store/succeeds.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import { notesService, type Sorting } from '../notesService.ts'
import { notesStore } from '../notesStore.ts'

/** Without what the note had before, which an Undo would take off it. */
export function newIn({ labels, goalId, ...others }: Sorting, id: string): Sorting {
  const { noteLabels, links } = notesStore.rows()
  const own = noteLabels.filter((entry) => entry.note_id === id).map((entry) => entry.label_id)
  const isLinked = links.some((link) => link.note_id === id && link.target_id === goalId)
  return {
    ...others,
    labels: Object.fromEntries(Object.entries(labels).filter(([label, on]) => on !== own.includes(label))),
    goalId: isLinked ? null : goalId,
  }
}

export const unsort = (id: string, sorting: Sorting) =>
  notesStore.change(withFields('notes', [id], { inbox: 1, ...(sorting.isArchived && { archived: 0 }) }), () =>
    notesService.unsort(id, sorting),
  )

/** The next capture comes under the button that has sorted one, so that each step can be taken back. */
export function keepSorted(id: string, choices: Sorting): Promise<boolean> {
  const sorting = newIn(choices, id)
  return succeeds(
    changeWithUndo({
      message: sorting.isArchived ? 'Archived.' : 'Kept as a note.',
      change: () =>
        notesStore.change(
          withFields('notes', [id], { inbox: 0, ...(sorting.isArchived && { archived: 1 }) }),
          () => notesService.keepSorted(id, sorting),
        ),
      restore: () => unsort(id, sorting),
    }),
  )
}
