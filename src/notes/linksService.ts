import type { Statement } from '@bridge/appBridge.ts'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { deleteStatement, insertRow } from '@/platform/writeRows.ts'
import { restoreService, type CapturedRows } from '@/store/restoreService.ts'
import type { NoteLink, NoteTarget } from './note.ts'

export type LinkedEvent = { readonly id: string; readonly title: string }
export type LinkedNote = {
  readonly id: string
  readonly title: string
  readonly plain_text: string | null
  readonly updated_at: string
}

export const linkTo = (noteId: string, targetType: NoteTarget, targetId: string) => ({
  id: newId(),
  note_id: noteId,
  target_type: targetType,
  target_id: targetId,
  created_at: new Date().toISOString(),
})

/** Links the note to the target unless it is. */
export const linkStatement = (noteId: string, type: NoteTarget, targetId: string): Statement => ({
  sql: `INSERT INTO note_links (id, note_id, target_type, target_id, created_at) SELECT ?, ?, ?, ?, ?
    WHERE NOT EXISTS (SELECT 1 FROM note_links WHERE note_id = ? AND target_type = ? AND target_id = ?)`,
  params: [...Object.values(linkTo(noteId, type, targetId)), noteId, type, targetId],
})

export const unlinkStatement = (noteId: string, type: NoteTarget, targetId: string): Statement => ({
  sql: 'DELETE FROM note_links WHERE note_id = ? AND target_type = ? AND target_id = ?',
  params: [noteId, type, targetId],
})

/** The part of `notesService` that ties notes to tasks, goals and events. */
export const linkOperations = {
  getLinks: (): Promise<NoteLink[]> =>
    runQuery<NoteLink>(
      'SELECT id, note_id, target_type, target_id, created_at FROM note_links ORDER BY created_at',
    ),

  linkStatement,

  /** Answers the link that is already there when the note and the target are linked. */
  async addLink(noteId: string, targetType: NoteTarget, targetId: string): Promise<string> {
    const [known] = await runQuery<{ id: string }>(
      'SELECT id FROM note_links WHERE note_id = ? AND target_type = ? AND target_id = ?',
      [noteId, targetType, targetId],
    )
    if (known) return known.id
    const link = linkTo(noteId, targetType, targetId)
    await insertRow('note_links', link)
    return link.id
  },

  removeLink: (id: string) => runTogether([deleteStatement('note_links', 'id', id)]),

  notesFor: (targetType: NoteTarget, targetId: string): Promise<LinkedNote[]> =>
    runQuery<LinkedNote>(
      `SELECT DISTINCT n.id, n.title, n.plain_text, n.updated_at
       FROM notes n JOIN note_links l ON l.note_id = n.id
       WHERE l.target_type = ? AND l.target_id = ? AND n.trashed_at IS NULL
       ORDER BY n.updated_at DESC`,
      [targetType, targetId],
    ),

  /** The calendar's events that any note is linked to. */
  linkedEvents: (): Promise<LinkedEvent[]> =>
    runQuery<LinkedEvent>(
      "SELECT id, title FROM events WHERE id IN (SELECT target_id FROM note_links WHERE target_type = 'event')",
    ),

  captureLink: (id: string): Promise<CapturedRows> =>
    restoreService.captureRows([['note_links', 'id = ?', [id]]]),
}
