import type { Statement } from '@bridge/appBridge.ts'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { deleteStatement, insertStatement } from '@/platform/writeRows.ts'
import { restoreService, type CapturedRows } from '@/store/restoreService.ts'
import type { Label, NoteLabel } from './note.ts'

/** Puts one label on a note, or takes it off: the others may have changed on another PC meanwhile. */
export const labelStatement = (id: string, labelId: string, on: boolean): Statement => ({
  sql: on
    ? 'INSERT OR IGNORE INTO note_labels (note_id, label_id) VALUES (?, ?)'
    : 'DELETE FROM note_labels WHERE note_id = ? AND label_id = ?',
  params: [id, labelId],
})

/** The part of `notesService` that keeps the labels and which notes carry them. */
export const labelOperations = {
  getLabels: (): Promise<Label[]> =>
    runQuery<Label>('SELECT id, name, color FROM labels ORDER BY name COLLATE NOCASE'),
  getNoteLabels: (): Promise<NoteLabel[]> => runQuery<NoteLabel>('SELECT note_id, label_id FROM note_labels'),

  /** With a note it stands there, too: both are saved, or neither. */
  async createLabel(name: string, noteId?: string): Promise<string> {
    const id = newId()
    const row = { id, name: name.trim(), color: null, created_at: new Date().toISOString() }
    await runTogether([insertStatement('labels', row), ...(noteId ? [labelStatement(noteId, id, true)] : [])])
    return id
  },
  renameLabel: (id: string, name: string) =>
    runQuery('UPDATE labels SET name = ? WHERE id = ?', [name.trim(), id]),
  deleteLabel: (id: string) =>
    runTogether([deleteStatement('note_labels', 'label_id', id), deleteStatement('labels', 'id', id)]),

  setLabel: (id: string, labelId: string, on: boolean) => runTogether([labelStatement(id, labelId, on)]),

  captureLabel: (id: string): Promise<CapturedRows> =>
    restoreService.captureRows([
      ['labels', 'id = ?', [id]],
      ['note_labels', 'label_id = ?', [id]],
    ]),
}
