import { useEffect, useState } from 'react'
import type { Note } from '../note.ts'
import { readBody } from '../noteBodies.ts'
import { autosave, holdOpened, openBody, ownSaveOf } from '../notesStore.ts'

export type OpenText = {
  readonly id: string
  /** Another number is a text that was written elsewhere. */
  readonly version: number
  /** As it was typed last. */
  readonly read: () => string
}

/** The text of the open note once it is known, told anew when somebody else has changed it and nothing typed here waits. */
export function useNoteBody({ id, updated_at }: Note) {
  const [text, setText] = useState<OpenText | null>(null)
  const [failedId, setFailedId] = useState<string | null>(null)
  const [attempt, setAttempt] = useState(0)

  useEffect(() => {
    let isCurrent = true
    const last = ownSaveOf(id)?.stamp
    const open = async () => {
      const stored = last === updated_at ? null : await readBody({ id, updated_at })
      if (!isCurrent || stored === undefined) return
      // What was typed or saved here meanwhile is newer.
      const isOld = autosave.pending(id)?.body !== undefined || ownSaveOf(id)?.stamp !== last
      const isNews = stored !== null && !isOld && holdOpened(id, stored)
      setFailedId(null)
      setText((shown) => {
        const version = shown?.id === id ? shown.version : -1
        return isNews || version < 0 ? { id, version: version + 1, read: () => openBody(id).content } : shown
      })
    }
    open().catch(() => isCurrent && setFailedId(id))
    return () => {
      isCurrent = false
    }
  }, [id, updated_at, attempt])

  return {
    text: text?.id === id ? text : null,
    hasFailed: failedId === id,
    retry: () => setAttempt(attempt + 1),
  }
}
