/*
 * Lists the notes whose text links to the open one, and draws nothing when there are none. The
 * service answers with ids only; titles and trash state come from the shared rows.
 */
import { useEffect, useState } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import { StickyNote } from '@/ui/icons/icons.tsx'
import { selectNote } from '../noteActions.ts'
import { notesService } from '../notesService.ts'
import { useNoteRows } from '../useNoteRows.ts'
import styles from './NoteDetail.module.css'

/** The notes whose text links here. */
export function Mentions({ id }: { readonly id: string }) {
  const { notes } = useNoteRows()
  /** Moves on when any other note is written, and stays while somebody types in this one. */
  const lastOther = notes.find((note) => note.id !== id)?.updated_at
  // The answer keeps the id it was asked for, so it can't appear under another note.
  const [found, setFound] = useState<{ readonly id: string; readonly by: readonly string[] } | null>(null)
  useEffect(() => {
    // Drops an answer that arrives after the effect was cleaned up. A failed lookup is ignored and
    // leaves the earlier answer standing.
    let isShown = true
    notesService.mentionsOf(id).then(
      (by) => isShown && setFound({ id, by }),
      () => undefined,
    )
    return () => {
      isShown = false
    }
  }, [id, lastOther])
  // During a repeated lookup for the same note the old answer stays visible; after a change of
  // note it counts as empty until the new one is there.
  const by = found?.id === id ? found.by : []
  // Trash is checked on each render, so a note that is put there disappears without a new lookup.
  const mentions = by.length > 0 ? notes.filter((note) => by.includes(note.id) && !note.trashed_at) : []
  if (mentions.length === 0) return null
  return (
    <footer className={`row ${styles.mentions}`}>
      <h2 className="caption">Mentioned in</h2>
      {mentions.map((note) => (
        <Button key={note.id} size="sm" variant="soft" icon={StickyNote} onClick={() => selectNote(note.id)}>
          {note.title || 'Untitled'}
        </Button>
      ))}
    </footer>
  )
}
