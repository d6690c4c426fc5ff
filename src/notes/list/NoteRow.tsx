import { memo, useEffect, useState } from 'react'
import { useStore } from 'zustand'
import { PenLine, Pin } from '@/ui/icons/icons.tsx'
import { itemColors } from '@/ui/theme/itemColors.ts'
import { leadsFromRow } from '../editor/leadIntoText.ts'
import { selectNote } from '../noteActions.ts'
import type { Label, Note } from '../note.ts'
import { readBodyAhead } from '../noteBodies.ts'
import { notesService } from '../notesService.ts'
import { autosave } from '../notesStore.ts'
import { firstPicture } from '../noteText.ts'
import styles from './NoteRow.module.css'
import { MarkedText, SnippetText } from './SnippetText.tsx'
import { noteDateLabel, noteSnippet } from './snippets.ts'

type NoteEntryProps = {
  readonly note: Note
  readonly labels: readonly Label[]
  readonly query: string
  readonly today: Date
  readonly selected: boolean
  readonly asCard: boolean
}

/** What is being typed shows at once. */
const useTitle = ({ id, title }: Note): string =>
  useStore(autosave.state, ({ edits }) => edits[id]?.title) ?? title

/** One note of the list, or one card of the board. */
export const NoteEntry = memo(function NoteEntry({
  note,
  labels,
  query,
  today,
  selected,
  asCard,
}: NoteEntryProps) {
  const title = useTitle(note) || 'Untitled'
  // A find stands within the first words, which the narrowest row has room for.
  const snippet = noteSnippet(note.plain_text, query, asCard ? 260 : 120, 10)
  const picture = (asCard || !snippet) && (note.kind === 'sketch' || note.has_sketch === 1)
  return (
    <button
      type="button"
      className={`column hint ${asCard ? styles.card : styles.row}`}
      aria-current={selected || undefined}
      data-hue={itemColors.find((color) => color === note.color)}
      onPointerEnter={() => readBodyAhead(note)}
      onClick={(event) => selectNote(note.id, { toWrite: leadsFromRow(event) })}
    >
      {asCard && picture && <NotePicture note={note} />}
      <span className={`row ${styles.head}`}>
        <span className={`truncate name grow ${styles.title}`}>
          <MarkedText text={title} query={query} />
        </span>
        {note.kind === 'sketch' && !asCard && <PenLine size={13} aria-label="Sketch" />}
        {note.pinned ? <Pin size={13} aria-label="Pinned" /> : null}
        {!asCard && <time className={`caption ${styles.date}`}>{noteDateLabel(note.edited_at, today)}</time>}
      </span>
      {snippet ? (
        <span className={`${asCard ? 'clamp' : 'truncate'} ${styles.snippet}`}>
          <SnippetText text={snippet} query={query} />
        </span>
      ) : asCard ? null : picture ? (
        <NotePicture note={note} />
      ) : (
        <span className={`truncate ${styles.snippet}`}>No text</span>
      )}
      {(labels.length > 0 || asCard) && (
        <span className={styles.labels}>
          {labels.map(({ id, name }) => (
            <span key={id}>{name}</span>
          ))}
          {asCard && <time className={`caption ${styles.date}`}>{noteDateLabel(note.edited_at, today)}</time>}
        </span>
      )}
    </button>
  )
})

/** Read when it is first seen: drawings are the largest part of the notes. */
function NotePicture({ note: { id, updated_at } }: { readonly note: Note }) {
  const [source, setSource] = useState<string | null>(null)
  useEffect(() => {
    let isShown = true
    notesService.getBody(id).then(
      (body) => isShown && setSource(firstPicture(body?.content)),
      () => undefined,
    )
    return () => {
      isShown = false
    }
  }, [id, updated_at])
  return source ? <img src={source} alt="" className={styles.picture} /> : <span className={styles.picture} />
}
