import { useEffect, useRef, useState } from 'react'
import type { Note, NoteBody, StoredBody } from '../note.ts'
import { notesService } from '../notesService.ts'
import { autosave, ownSaveOf } from '../notesStore.ts'

export type OpenBody = {
  readonly id: string
  readonly body: StoredBody
  /** Another number needs a new editor: the text was changed elsewhere. */
  readonly version: number
  /** The last save of this window when the text was read. */
  readonly save: ReturnType<typeof ownSaveOf>
}

/** No row carries it. */
const notOnDisk = ''

const isSameBody = (a: NoteBody, b: NoteBody) => a.content === b.content && a.sketch === b.sketch

/** The text of the open note, read anew when somebody else has changed it and nothing typed here is waiting. */
export function useNoteBody({ id, updated_at }: Note) {
  const [opened, setOpened] = useState<OpenBody | null>(null)
  const [failedId, setFailedId] = useState<string | null>(null)
  const [attempt, setAttempt] = useState(0)

  const shownId = useRef<string | null>(null)

  useEffect(() => {
    if (shownId.current === id && ownSaveOf(id)?.stamp === updated_at) return
    let isCurrent = true
    const read = async () => {
      const stored = await notesService.getBody(id)
      if (!isCurrent || !stored) return
      const typed = autosave.pending(id)?.body
      shownId.current = id
      setFailedId(null)
      const save = ownSaveOf(id)
      setOpened((before) => {
        if (before?.id !== id)
          return {
            id,
            body: typed ? { ...stored, ...typed(), updated_at: notOnDisk } : stored,
            version: 0,
            save,
          }
        if (typed) return before
        const shown = save === before.save ? before.body : { ...before.body, ...save?.body() }
        return isSameBody(shown, stored) ? before : { id, body: stored, version: before.version + 1, save }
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
