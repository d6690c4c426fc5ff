import { useEffect, useState } from 'react'
import type { Note, NoteBody } from '../note.ts'
import { notesService } from '../notesService.ts'
import { autosave, ownSaveOf } from '../notesStore.ts'

export type OpenBody = {
  readonly id: string
  readonly body: NoteBody
  /** Another number needs a new editor: the text was changed elsewhere. */
  readonly version: number
}

const isSameBody = (a: NoteBody, b: NoteBody) => a.content === b.content && a.sketch === b.sketch

/** The text of the open note, read anew when somebody else has changed it and nothing typed here is waiting. */
export function useNoteBody({ id, updated_at }: Note) {
  const [opened, setOpened] = useState<OpenBody | null>(null)
  const [failedId, setFailedId] = useState<string | null>(null)
  const [attempt, setAttempt] = useState(0)

  useEffect(() => {
    if (ownSaveOf(id)?.stamp === updated_at) return
    let isCurrent = true
    const read = async () => {
      const stored = await notesService.getBody(id)
      if (!isCurrent || !stored) return
      const typed = autosave.pending(id)?.body
      setFailedId(null)
      setOpened((before) => {
        if (before?.id !== id) return { id, body: { ...stored, ...typed?.() }, version: 0 }
        const shown = { ...before.body, ...ownSaveOf(id)?.body }
        return typed || isSameBody(shown, stored) ? before : { id, body: stored, version: before.version + 1 }
      })
    }
    read().catch(() => isCurrent && setFailedId(id))
    return () => {
      isCurrent = false
    }
  }, [id, updated_at, attempt])

  return {
    opened: opened?.id === id ? opened : null,
    hasFailed: failedId === id,
    retry: () => setAttempt(attempt + 1),
  }
}
