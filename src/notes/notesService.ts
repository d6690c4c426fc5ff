import { newId, runQuery } from '@/platform/index.ts'
import { restoreService, type CapturedRows } from '@/platform/restoreService.ts'
import { htmlToPlainText } from './noteText.ts'

export { htmlToPlainText, plainTextToHtml, splitCaptureText } from './noteText.ts'

export type NoteTarget = 'task' | 'goal' | 'event'

export type NewNote = {
  readonly title?: string
  readonly content?: string
  readonly inbox?: boolean | 0 | 1
  readonly kind?: 'note' | 'sketch'
  readonly sketch?: string | null
  readonly color?: string | null
  readonly labelIds?: readonly string[]
}

export type LinkedNote = {
  readonly id: string
  readonly title: string
  readonly plain_text: string | null
  readonly updated_at: string
}
export type TaskLink = { readonly task_id: string; readonly note_id: string; readonly title: string }

/** The pages' only writer of notes, their labels and their links. Callers see the database's error. */
export const notesService = {
  async create({
    title = '',
    content = '',
    inbox = 0,
    kind = 'note',
    sketch = null,
    color = null,
    labelIds = [],
  }: NewNote): Promise<string> {
    const id = newId()
    const now = new Date().toISOString()
    await runQuery(
      `INSERT INTO notes (id, title, content, plain_text, color, pinned, archived, trashed_at, inbox, kind, sketch,
         created_at, updated_at)
       VALUES (?, ?, ?, ?, ?, 0, 0, NULL, ?, ?, ?, ?, ?)`,
      [id, title, content, htmlToPlainText(content), color, inbox ? 1 : 0, kind, sketch, now, now],
    )
    for (const labelId of labelIds) {
      await runQuery('INSERT OR IGNORE INTO note_labels (note_id, label_id) VALUES (?, ?)', [id, labelId])
    }
    return id
  },

  /** Answers the link that is already there when the note and the target are linked. */
  async addLink(noteId: string, targetType: NoteTarget, targetId: string): Promise<string> {
    const [known] = await runQuery<{ id: string }>(
      'SELECT id FROM note_links WHERE note_id = ? AND target_type = ? AND target_id = ?',
      [noteId, targetType, targetId],
    )
    if (known) return known.id
    const id = newId()
    await runQuery(
      'INSERT INTO note_links (id, note_id, target_type, target_id, created_at) VALUES (?, ?, ?, ?, ?)',
      [id, noteId, targetType, targetId, new Date().toISOString()],
    )
    return id
  },

  async createLinked(note: {
    readonly title: string
    readonly content: string
    readonly targetType: NoteTarget
    readonly targetId: string
  }): Promise<string> {
    const id = await notesService.create({ title: note.title, content: note.content })
    await notesService.addLink(id, note.targetType, note.targetId)
    return id
  },

  notesFor: (targetType: NoteTarget, targetId: string): Promise<LinkedNote[]> =>
    runQuery<LinkedNote>(
      `SELECT DISTINCT n.id, n.title, n.plain_text, n.updated_at
       FROM notes n JOIN note_links l ON l.note_id = n.id
       WHERE l.target_type = ? AND l.target_id = ? AND n.trashed_at IS NULL
       ORDER BY n.updated_at DESC`,
      [targetType, targetId],
    ),

  taskLinks: (): Promise<TaskLink[]> =>
    runQuery<TaskLink>(
      `SELECT l.target_id AS task_id, l.note_id, n.title
       FROM note_links l JOIN notes n ON n.id = l.note_id
       WHERE l.target_type = 'task' AND n.trashed_at IS NULL
       ORDER BY l.created_at ASC`,
    ),

  captureLabel: (id: string): Promise<CapturedRows> =>
    restoreService.captureRows([
      ['labels', 'id = ?', [id]],
      ['note_labels', 'label_id = ?', [id]],
    ]),

  captureLink: (id: string): Promise<CapturedRows> =>
    restoreService.captureRows([['note_links', 'id = ?', [id]]]),

  restoreCaptured: (captured: CapturedRows) => restoreService.restoreRows(captured),
}
