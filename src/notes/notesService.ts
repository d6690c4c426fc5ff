import type { Statement } from '@bridge/appBridge.ts'
import { newId, runQuery, runTogether } from '@/platform/index.ts'
import { restoreService, type CapturedRows } from '@/platform/restoreService.ts'
import { insertRow, insertStatement } from '@/platform/writeRows.ts'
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

const linkTo = (noteId: string, targetType: NoteTarget, targetId: string) => ({
  id: newId(),
  note_id: noteId,
  target_type: targetType,
  target_id: targetId,
  created_at: new Date().toISOString(),
})

function noteStatements(
  id: string,
  { title = '', content = '', inbox = 0, kind = 'note', sketch = null, color = null, labelIds = [] }: NewNote,
): readonly Statement[] {
  const now = new Date().toISOString()
  const note = {
    id,
    title,
    content,
    plain_text: htmlToPlainText(content),
    color,
    pinned: 0,
    archived: 0,
    trashed_at: null,
    inbox: inbox ? 1 : 0,
    kind,
    sketch,
    created_at: now,
    updated_at: now,
  }
  const labels = [...new Set(labelIds)].map((label_id) =>
    insertStatement('note_labels', { note_id: id, label_id }),
  )
  return [insertStatement('notes', note), ...labels]
}

/** The pages' only writer of notes, their labels and their links. Callers see the database's error. */
export const notesService = {
  async create(note: NewNote): Promise<string> {
    const id = newId()
    await runTogether(noteStatements(id, note))
    return id
  },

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

  async createLinked({
    title,
    content,
    targetType,
    targetId,
  }: {
    readonly title: string
    readonly content: string
    readonly targetType: NoteTarget
    readonly targetId: string
  }): Promise<string> {
    const id = newId()
    await runTogether([
      ...noteStatements(id, { title, content }),
      insertStatement('note_links', linkTo(id, targetType, targetId)),
    ])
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
