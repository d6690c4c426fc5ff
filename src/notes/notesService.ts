import type { Statement } from '@bridge/appBridge.ts'
import { dayMs } from '@/dates/milliseconds.ts'
import { newId, runQuery, runTogether, stampAfter } from '@/platform/index.ts'
import { readStoredJson, removeStored } from '@/platform/pageStorage.ts'
import { restoreService, type CapturedRows } from '@/store/restoreService.ts'
import { deleteStatement, insertStatement, unasked } from '@/platform/writeRows.ts'
import { mayTidy } from '@/store/housekeeping.ts'
import { readChanged } from '@/store/readChanged.ts'
import {
  noteAddress,
  trashDays,
  type Note,
  type NoteBody,
  type StoredBody,
  type NoteFields,
  type NoteTarget,
} from './note.ts'
import { firstPicture, htmlToPlainText } from './noteText.ts'
import { labelOperations, labelStatement } from './labelsService.ts'
import { linkOperations, linkStatement, linkTo, unlinkStatement } from './linksService.ts'
import { charactersIn, htmlOfBlocks, longText, spliceBetween, type TextBlock } from './textBlocks.ts'

export { htmlToPlainText, plainTextToHtml, splitCaptureText } from './noteText.ts'

export type { NoteTarget } from './note.ts'

export type NewNote = {
  readonly title?: string
  readonly content?: string
  readonly inbox?: boolean | 0 | 1
  readonly kind?: 'note' | 'sketch'
  readonly sketch?: string | null
  readonly color?: string | null
  readonly labelIds?: readonly string[]
}

/** Everything that one step of the sorting decides about a capture. */
export type Sorting = {
  /** By id: those that were put on, and those that were taken off. */
  readonly labels: Readonly<Record<string, boolean>>
  readonly goalId: string | null
  readonly taskId?: string
  readonly isArchived?: boolean
}

function newRow(
  id: string,
  { title = '', content = '', inbox = 0, kind = 'note', sketch = null, color = null }: NewNote,
  now: string,
) {
  return {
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
    edited_at: now,
  }
}

/** A note that is created at `now`, as it will be read: its row of the list and its text. */
export function noteToBe(id: string, fields: NewNote, now: string): { note: Note; body: StoredBody } {
  const { content, sketch, ...row } = newRow(id, fields, now)
  return {
    note: { ...row, has_sketch: content.includes('data-sketch') ? 1 : 0 },
    body: { content, sketch, updated_at: now },
  }
}

function noteStatements(id: string, note: NewNote, now = new Date().toISOString()): readonly Statement[] {
  const labels = [...new Set(note.labelIds)].map((label_id) =>
    insertStatement('note_labels', { note_id: id, label_id }),
  )
  return [insertStatement('notes', newRow(id, note, now)), ...labels]
}

const noteFields = [
  'title',
  'content',
  'plain_text',
  'color',
  'pinned',
  'archived',
  'trashed_at',
  'inbox',
  'kind',
  'sketch',
] as const satisfies readonly (keyof NoteFields)[]

/** Notes of earlier versions have no `edited_at`. */
const lastEdited = 'ifnull(edited_at, updated_at)'
/** For statements that change a note, but not its words. */
const stillEdited = `edited_at = ${lastEdited}`

const listColumns = `id, title, plain_text, color, pinned, archived, trashed_at, inbox, kind, created_at, updated_at,
  ${lastEdited} AS edited_at,
  instr(ifnull(content, ''), 'data-sketch') > 0 AS has_sketch,
  CASE WHEN plain_text IS NULL THEN content END AS unread_content`

type ListRow = Omit<Note, 'plain_text'> & {
  readonly plain_text: string | null
  /** The text of a row that an older version wrote without its plain copy. */
  readonly unread_content: string | null
}

const noteOfRow = ({ unread_content, ...row }: ListRow): Note => ({
  ...row,
  title: row.title ?? '',
  kind: row.kind || 'note',
  plain_text: row.plain_text ?? htmlToPlainText(unread_content),
})

const removalOf = (id: string): readonly Statement[] => [
  deleteStatement('note_labels', 'note_id', id),
  deleteStatement('note_links', 'note_id', id),
  deleteStatement('notes', 'id', id),
]

async function purgeTrash(): Promise<void> {
  if (!(await mayTidy())) return
  const cutoff = new Date(Date.now() - trashDays * dayMs).toISOString()
  const expired = await runQuery<{ id: string }>('SELECT id FROM notes WHERE trashed_at < ?', [cutoff])
  await runTogether(expired.flatMap(({ id }) => removalOf(id)).map(unasked))
}

let pinsMoved = false

/** Older versions kept the pins in page storage. */
async function movePins(): Promise<void> {
  if (pinsMoved) return
  pinsMoved = true
  const ids = readStoredJson('pinned_notes')
  if (!Array.isArray(ids)) return
  try {
    await runTogether(
      ids.map((id) =>
        unasked({
          sql: `UPDATE notes SET pinned = 1, ${stillEdited} WHERE id = ?`,
          params: [String(id)],
        }),
      ),
    )
    removeStored('pinned_notes')
    removeStored('note_draft')
  } catch {
    // The pins stay where they are until the next start.
  }
}

/** The pages' only writer of notes, their labels and their links. Callers see the database's error. */
export const notesService = {
  ...labelOperations,
  ...linkOperations,

  /** What nobody has to ask for: pins of an older version move into their rows, and old notes leave the Trash. */
  async tidy(): Promise<void> {
    await movePins()
    await purgeTrash()
  },

  /** Every note, the last edited first. Rows of `known` that have not changed since are not read again. */
  async getAll(known: readonly Note[] = []): Promise<Note[]> {
    if (known.length === 0) {
      const all = await runQuery<ListRow>(`SELECT ${listColumns} FROM notes ORDER BY updated_at DESC`)
      return all.map(noteOfRow)
    }
    const stamps = await runQuery<Pick<Note, 'id' | 'updated_at'>>(
      'SELECT id, updated_at FROM notes ORDER BY updated_at DESC',
    )
    return readChanged(stamps, known, async (ids) => {
      const rows = await runQuery<ListRow>(
        `SELECT ${listColumns} FROM notes WHERE id IN (SELECT value FROM json_each(?))`,
        [JSON.stringify(ids)],
      )
      return rows.map(noteOfRow)
    })
  },

  /** What a list begins with: the pinned ones and the last edited. */
  async getFirst(count: number): Promise<Note[]> {
    const rows = await runQuery<ListRow>(
      `SELECT ${listColumns} FROM notes
       WHERE pinned = 1 OR id IN (SELECT id FROM notes ORDER BY updated_at DESC LIMIT ?)
       ORDER BY updated_at DESC`,
      [count],
    )
    return rows.map(noteOfRow)
  },

  /** The last edited ones that are sorted and neither archived nor in the Trash. */
  async getRecent(count: number): Promise<Note[]> {
    const rows = await runQuery<ListRow>(
      `SELECT ${listColumns} FROM notes WHERE id IN (
        SELECT id FROM notes WHERE trashed_at IS NULL AND ifnull(archived, 0) = 0 AND ifnull(inbox, 0) = 0
        ORDER BY ${lastEdited} DESC LIMIT ?)
      ORDER BY ${lastEdited} DESC`,
      [count],
    )
    return rows.map(noteOfRow)
  },

  async getBody(id: string): Promise<StoredBody | undefined> {
    const [body] = await runQuery<StoredBody>(
      "SELECT ifnull(content, '') AS content, sketch, updated_at FROM notes WHERE id = ?",
      [id],
    )
    return body
  },

  /** The notes whose text links to this one. */
  async mentionsOf(id: string): Promise<string[]> {
    const notes = await runQuery<{ id: string }>(
      `SELECT id FROM notes WHERE instr(content, ?) > 0 AND id <> ? AND trashed_at IS NULL
       ORDER BY updated_at DESC`,
      [noteAddress(id), id],
    )
    return notes.map((note) => note.id)
  },

  /**
   * Writes only known columns. Without `touch` the note does not count as edited. Answers the time that the note now
   * carries: never one before `seen`, or the older text of a PC whose clock is ahead would win over this one.
   */
  async update(id: string, fields: NoteFields, { touch = true, seen = '' } = {}): Promise<string | null> {
    const given: NoteFields =
      fields.content === undefined ? fields : { ...fields, plain_text: htmlToPlainText(fields.content) }
    const columns = noteFields.filter((column) => given[column] !== undefined)
    if (columns.length === 0) return null
    const now = stampAfter(seen)
    const sets = columns.map((column) => `${column} = ?`)
    sets.push(...(touch ? ['updated_at = ?', 'edited_at = ?'] : [stillEdited]))
    await runQuery(`UPDATE notes SET ${sets.join(', ')} WHERE id = ?`, [
      ...columns.map((column) => given[column]!),
      ...(touch ? [now, now] : []),
      id,
    ])
    return touch ? now : null
  },

  /** Of a long text only the changed part is sent, provided that the row still holds what was saved last. */
  async saveText(
    id: string,
    blocks: readonly TextBlock[],
    titled: { readonly title?: string },
    last: { readonly stamp: string | null; readonly blocks: readonly TextBlock[] | undefined } | null,
    seen = last?.stamp ?? '',
  ): Promise<string | null> {
    if (last?.blocks && charactersIn(last.blocks) > longText) {
      const now = stampAfter(seen)
      const { kept, removed, added } = spliceBetween(last.blocks, blocks)
      const words = htmlToPlainText(blocks.map((block) => block.light).join(''))
      await runQuery(
        `UPDATE notes SET content = substr(content, 1, ?) || ? || substr(content, ?),
           plain_text = ?, title = ifnull(?, title), updated_at = ?, edited_at = ?
         WHERE id = ? AND updated_at = ? AND length(content) = ?`,
        [
          kept,
          added,
          kept + removed + 1,
          words,
          titled.title ?? null,
          now,
          now,
          id,
          last.stamp,
          charactersIn(last.blocks),
        ],
      )
      // Another window may have written at this very moment: then the text has another length.
      const [saved] = await runQuery(
        'SELECT id FROM notes WHERE id = ? AND updated_at = ? AND length(content) = ?',
        [id, now, charactersIn(blocks)],
      )
      if (saved) return now
    }
    return notesService.update(id, { ...titled, content: htmlOfBlocks(blocks) }, { seen })
  },

  async isStored(id: string): Promise<boolean> {
    return (await runQuery('SELECT id FROM notes WHERE id = ?', [id])).length > 0
  },

  /** A trashed note loses its pin. */
  trash: (id: string) =>
    notesService.update(id, { trashed_at: new Date().toISOString(), pinned: 0 }, { touch: false }),
  /** Another PC may have emptied it away meanwhile: its labels and links count as changed with it, and come back too. */
  restore: (id: string) =>
    runTogether([
      { sql: `UPDATE notes SET trashed_at = NULL, ${stillEdited} WHERE id = ?`, params: [id] },
      { sql: 'UPDATE note_labels SET note_id = note_id WHERE note_id = ?', params: [id] },
      { sql: 'UPDATE note_links SET note_id = note_id WHERE note_id = ?', params: [id] },
    ]),
  deleteForever: (id: string) => runTogether(removalOf(id)),

  async emptyTrash(): Promise<void> {
    const trashed = await runQuery<{ id: string }>('SELECT id FROM notes WHERE trashed_at IS NOT NULL')
    await runTogether(trashed.flatMap(({ id }) => removalOf(id)))
  },

  /** Deletes a note in which nothing was ever written, drawn or linked; answers whether it did. */
  async discardIfEmpty(id: string): Promise<boolean> {
    const [note] = await runQuery<NoteBody & { kind: string; title: string; links: number }>(
      `SELECT kind, title, content, sketch,
         (SELECT count(*) FROM note_links WHERE note_id = notes.id) AS links
       FROM notes WHERE id = ? AND ifnull(length(content), 0) < ?`,
      // Nothing that long is empty, and reading it would hold up the note that opens now.
      [id, longText],
    )
    if (!note || note.kind === 'sketch' || note.links > 0 || note.title?.trim()) return false
    if (htmlToPlainText(note.content) || firstPicture(note.content)) return false
    await runTogether(removalOf(id).map(unasked))
    return true
  },

  /** Takes a capture out of the inbox. */
  sortingStatements: (id: string, { labels, goalId, taskId, isArchived }: Sorting): readonly Statement[] => [
    ...Object.entries(labels).map(([labelId, on]) => labelStatement(id, labelId, on)),
    ...(taskId ? [linkStatement(id, 'task', taskId)] : []),
    ...(goalId ? [linkStatement(id, 'goal', goalId)] : []),
    {
      sql: `UPDATE notes SET inbox = 0, ${isArchived ? 'archived = 1, ' : ''}${stillEdited} WHERE id = ?`,
      params: [id],
    },
  ],
  keepSorted: (id: string, sorting: Sorting) => runTogether(notesService.sortingStatements(id, sorting)),
  /** Puts it back into the inbox, without what the sorting has changed. */
  unsort: (id: string, { labels, goalId, isArchived }: Sorting) =>
    runTogether([
      ...Object.entries(labels).map(([labelId, on]) => labelStatement(id, labelId, !on)),
      ...(goalId ? [unlinkStatement(id, 'goal', goalId)] : []),
      {
        sql: `UPDATE notes SET inbox = 1, ${isArchived ? 'archived = 0, ' : ''}${stillEdited} WHERE id = ?`,
        params: [id],
      },
    ]),

  async create(note: NewNote, id = newId(), now?: string): Promise<string> {
    await runTogether(noteStatements(id, note, now))
    return id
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

  restoreCaptured: (captured: CapturedRows) => restoreService.restoreRows(captured),
}
