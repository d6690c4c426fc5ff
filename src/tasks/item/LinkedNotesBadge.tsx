/*
 * Shows how many notes are linked to a task and leads to them. With one note a click opens it
 * directly; with several it opens a menu, anchored to the button, where each entry opens its note.
 * Without notes nothing is rendered.
 */
import { useState } from 'react'
import { useNavigate } from 'react-router-dom'
import { ActionMenu, type Anchor } from '@/ui/menus/ActionMenu.tsx'
import { FileText } from '@/ui/icons/icons.tsx'
import styles from './LinkedNotesBadge.module.css'
import { useTaskNoteLinks } from './taskNotesService.ts'

export function LinkedNotesBadge({ taskId }: { readonly taskId: string }) {
  const notes = useTaskNoteLinks(taskId)
  const navigate = useNavigate()
  const [anchor, setAnchor] = useState<Anchor | null>(null)
  const [first] = notes
  // This return has to stay below the hooks, which React needs in the same order on each render,
  // also when the number of notes drops to zero.
  if (!first) return null

  // The id is encoded so that characters such as "&" cannot break the query.
  const openNote = (id: string) => void navigate(`/notes?note=${encodeURIComponent(id)}`)
  const label =
    notes.length === 1 ? `Open note: ${first.title || 'Untitled'}` : `${notes.length} linked notes`
  return (
    <>
      <button
        type="button"
        className={`caption inline ${styles.badge}`}
        title={label}
        aria-label={label}
        aria-haspopup={notes.length > 1 ? 'menu' : undefined}
        // The badge may stand on a card that is dragged or opened.
        onPointerDown={(event) => event.stopPropagation()}
        onClick={(event) => {
          // Stopping the pointer press does not stop the click that follows, so each needs its own
          // call.
          event.stopPropagation()
          if (notes.length === 1) openNote(first.note_id)
          else setAnchor({ rect: event.currentTarget.getBoundingClientRect() })
        }}
      >
        <FileText size={13} />
        {notes.length}
      </button>
      {anchor && (
        <ActionMenu
          caption="Linked notes"
          anchor={anchor}
          align="left"
          items={notes.map((note) => ({
            label: note.title || 'Untitled',
            icon: FileText,
            onSelect: () => openNote(note.note_id),
          }))}
          onClose={() => setAnchor(null)}
        />
      )}
    </>
  )
}
