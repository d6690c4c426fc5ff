import type { Statement } from '@bridge/appBridge.ts'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { deleteStatement, insertRow } from '@/platform/writeRows.ts'
import { restoreService, type CapturedRows } from '@/store/restoreService.ts'
import type { Label, NoteLabel } from './note.ts'

/** Labels that stay are not written again. */
export const labelStatements = (id: string, labelIds: readonly string[]): readonly Statement[] => [
  {
    sql: 'DELETE FROM note_labels WHERE note_id = ? AND label_id NOT IN (SELECT value FROM json_each(?))',
    params: [id, JSON.stringify(labelIds)],
  },
  ...labelIds.map((labelId) => ({
    sql: 'INSERT OR IGNORE INTO note_labels (note_id, label_id) VALUES (?, ?)',
    params: [id, labelId],
  })),
]

/** The part of `notesService` that keeps the labels and which notes carry them. */
export const labelOperations = {
  getLabels: (): Promise<Label[]> =>
    runQuery<Label>('SELECT id, name, color FROM labels ORDER BY name COLLATE NOCASE'),
  getNoteLabels: (): Promise<NoteLabel[]> => runQuery<NoteLabel>('SELECT note_id, label_id FROM note_labels'),

  async createLabel(name: string): Promise<string> {
    const id = newId()
    await insertRow('labels', { id, name: name.trim(), color: null, created_at: new Date().toISOString() })
    return id
  },
  renameLabel: (id: string, name: string) =>
    runQuery('UPDATE labels SET name = ? WHERE id = ?', [name.trim(), id]),
  deleteLabel: (id: string) =>
    runTogether([deleteStatement('note_labels', 'label_id', id), deleteStatement('labels', 'id', id)]),

  /** Replaces the whole set. */
  setNoteLabels: (id: string, labelIds: readonly string[]) => runTogether(labelStatements(id, labelIds)),

  captureLabel: (id: string): Promise<CapturedRows> =>
    restoreService.captureRows([
      ['labels', 'id = ?', [id]],
      ['note_labels', 'label_id = ?', [id]],
    ]),
}
