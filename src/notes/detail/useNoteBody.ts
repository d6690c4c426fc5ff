import { useEffect, useRef, useState } from 'react'
import type { Note, NoteBody, StoredBody } from '../note.ts'
import { readBody } from '../noteBodies.ts'
import { autosave, holdOpened, ownSaveOf } from '../notesStore.ts'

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

  const shown = useRef<OpenBody | null>(null)

  useEffect(() => {
    if (shown.current?.id === id && ownSaveOf(id)?.stamp === updated_at) return
    let isCurrent = true
    const read = async () => {
      const stored = await readBody({ id, updated_at })
      if (!isCurrent || !stored) return
      setFailedId(null)
      const typed = autosave.pending(id)?.body
      const before = shown.current?.id === id ? shown.current : null
      if (before) {
        const save = ownSaveOf(id)
        const known = save === before.save ? before.body : { ...before.body, ...save?.body() }
        if (typed || isSameBody(known, stored)) return
      }
      if (!typed) holdOpened(id, stored)
      shown.current = {
        id,
        body: typed ? { ...stored, ...typed(), updated_at: notOnDisk } : stored,
        version: before ? before.version + 1 : 0,
        save: ownSaveOf(id),
      }
      setOpened(shown.current)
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
