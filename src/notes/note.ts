/** A row of `notes` without its body, which can be large: see `NoteBody`. Times are ISO texts in UTC. */
export type Note = {
  readonly id: string
  readonly title: string
  readonly plain_text: string
  readonly color: string | null
  readonly pinned: number
  readonly archived: number
  readonly trashed_at: string | null
  /** 1 for a capture that nobody has sorted yet. */
  readonly inbox: number
  readonly kind: 'note' | 'sketch'
  /** 1 when the text holds a drawing. */
  readonly has_sketch: number
  readonly created_at: string
  /** The last change of any kind, by which PCs compare their rows. */
  readonly updated_at: string
  /** The last change of title, text or drawing. */
  readonly edited_at: string
}

export type NoteBody = {
  /** The editor's HTML; of a sketch note, one paragraph with the drawing as a picture. */
  readonly content: string
  /** The strokes of a sketch note as JSON. */
  readonly sketch: string | null
}

export type StoredBody = NoteBody & { readonly updated_at: string }

export type Label = { readonly id: string; readonly name: string; readonly color: string | null }
export type NoteLabel = { readonly note_id: string; readonly label_id: string }

export type NoteTarget = 'task' | 'goal' | 'event'
export type NoteLink = {
  readonly id: string
  readonly note_id: string
  readonly target_type: NoteTarget
  readonly target_id: string
  readonly created_at: string
}

export type NoteFields = Partial<{
  title: string
  content: string
  plain_text: string
  color: string | null
  pinned: number
  archived: number
  trashed_at: string | null
  inbox: number
  kind: 'note' | 'sketch'
  sketch: string | null
}>

export const trashDays = 30
export const noteAddress = (id: string): string => `note://${id}`
