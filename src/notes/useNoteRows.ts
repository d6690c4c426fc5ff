import { useMemo } from 'react'
import { useRows } from '@/store/useRows.ts'
import type { LabelsOfNotes } from './list/noteViews.ts'
import type { Label, Note, NoteLabel } from './note.ts'
import { notesStore } from './notesStore.ts'

function labelsByNote(rows: readonly NoteLabel[]): LabelsOfNotes {
  const labels = new Map<string, string[]>()
  for (const { note_id, label_id } of rows) {
    const list = labels.get(note_id)
    if (list) list.push(label_id)
    else labels.set(note_id, [label_id])
  }
  return labels
}

/** The notes with the ids of their labels. */
export function useNoteRows(): {
  readonly notes: readonly Note[]
  readonly labels: readonly Label[]
  readonly labelsOf: LabelsOfNotes
} {
  const { notes, labels, noteLabels } = useRows(notesStore, (rows) => rows)
  const labelsOf = useMemo(() => labelsByNote(noteLabels), [noteLabels])
  return { notes, labels, labelsOf }
}

/** In the order in which the user sees the labels. */
export const labelsOfNote = (
  labels: readonly Label[],
  ids: readonly string[] | undefined,
): readonly Label[] => (ids ? labels.filter(({ id }) => ids.includes(id)) : [])
