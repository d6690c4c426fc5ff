import { formatDistance } from 'date-fns'
import { dayKey } from '@/dates/dates.ts'
import { useMemo } from 'react'
import { useStored } from '@/store/storedValue.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { Sparkles, X } from '@/ui/icons/icons.tsx'
import { useNow } from '@/ui/page/useNow.ts'
import type { Note } from '../note.ts'
import { selectNote } from '../noteActions.ts'
import { resurfaceHiddenOn } from '../notesStore.ts'
import { pickResurfacedNote } from './noteViews.ts'
import styles from './NotesList.module.css'
import { noteSnippet } from './snippets.ts'

/** One old note a day, to come across again. */
export function ResurfacedNote({ notes }: { readonly notes: readonly Note[] }) {
  const [hiddenOn, setHiddenOn] = useStored(resurfaceHiddenOn)
  const now = useNow()
  const today = dayKey(now)
  const note = useMemo(() => pickResurfacedNote(notes, new Date(`${today}T12:00:00Z`)), [notes, today])
  if (!note || hiddenOn === today) return null
  return (
    <div className={styles.resurfaced}>
      <button type="button" className="column grow" onClick={() => selectNote(note.id)}>
        <span className={`row caption ${styles.from}`}>
          <Sparkles size={13} />
          From your notes · {formatDistance(new Date(note.edited_at), now)} ago
        </span>
        <b className="truncate name">{note.title || 'Untitled'}</b>
        <span className="truncate hint">{noteSnippet(note.plain_text, '', 110)}</span>
      </button>
      <IconButton size="sm" label="Hide for today" icon={X} onClick={() => setHiddenOn(today)} />
    </div>
  )
}
