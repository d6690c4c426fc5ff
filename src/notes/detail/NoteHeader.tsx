import { useRef, useState } from 'react'
import { useStore } from 'zustand'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import {
  AlertCircle,
  Archive,
  ArchiveRestore,
  ArrowLeft,
  Check,
  FileDown,
  Link2,
  ListChecks,
  Maximize2,
  Minimize2,
  Palette,
  Pin,
  RotateCcw,
  Tag,
  Trash2,
} from '@/ui/icons/icons.tsx'
import { leadIntoText } from '../editor/leadIntoText.ts'
import type { Note } from '../note.ts'
import {
  changeNote,
  deleteNoteForever,
  restoreNote,
  selectNote,
  toggleArchived,
  trashNote,
} from '../noteActions.ts'
import { autosave, notesPage } from '../notesStore.ts'
import { labelsOfNote, useNoteRows } from '../useNoteRows.ts'
import { useOnePane } from '../useOnePane.ts'
import { exportNote } from './exportNote.ts'
import { LabelsPopover } from './LabelsPopover.tsx'
import { LinkedTasksPopover } from './LinkedTasksPopover.tsx'
import { LinkNoteDialog } from './LinkNoteDialog.tsx'
import { useNoteLinks } from './NoteChips.tsx'
import { NoteColorPicker } from './NoteColorPicker.tsx'
import styles from './NoteDetail.module.css'

export function NoteHeader({ note }: { readonly note: Note }) {
  const isOnePane = useOnePane()
  const focusMode = useStore(notesPage, (state) => state.focusMode)
  return (
    <header className={`column ${styles.header}`}>
      <div className={`row ${styles.top}`}>
        {isOnePane && !focusMode && (
          <IconButton size="sm" label="Back to board" icon={ArrowLeft} onClick={() => selectNote(null)} />
        )}
        <SaveMark />
        <div className={`wrap ${styles.actions}`}>
          {note.trashed_at ? <TrashedActions note={note} /> : <NoteTools note={note} focusMode={focusMode} />}
        </div>
      </div>
      <TitleField note={note} />
    </header>
  )
}

function SaveMark() {
  const status = useStore(autosave.state, (state) => state.status)
  return (
    <span className={`inline caption ${styles.save}`} data-status={status}>
      {status === 'saved' && <Check size={13} />}
      {status === 'failed' && <AlertCircle size={13} />}
      {{ saved: 'Saved', saving: 'Saving…', failed: 'Not saved yet. Trying again…' }[status]}
    </span>
  )
}

const selectAll = (field: HTMLInputElement | null) => field?.select()

/** What is typed stays until the saved title arrives, so that nothing jumps under the caret. */
function TitleField({ note: { id, kind, title, trashed_at } }: { readonly note: Note }) {
  const [isNew] = useState(() => notesPage.getState().newId === id)
  const isNewSketch = isNew && kind === 'sketch'
  const [typed, setTyped] = useState<string | null>(
    // Who goes on behind the date of a template finds the space there.
    () => autosave.pending(id)?.title ?? (isNew && !isNewSketch && title ? `${title.trimEnd()} ` : null),
  )
  const [seen, setSeen] = useState(title)
  if (seen !== title) {
    setSeen(title)
    if (autosave.pending(id)?.title === undefined) setTyped(null)
  }
  return (
    <input
      type="text"
      autoFocus={isNew}
      // Its first name only stands in for one.
      ref={isNewSketch ? selectAll : undefined}
      className={styles.title}
      placeholder="Untitled"
      aria-label="Title"
      autoComplete="off"
      disabled={trashed_at !== null}
      value={typed ?? title}
      onChange={({ target }) => {
        setTyped(target.value)
        notesPage.setState({ newId: null })
        autosave.edit(id, { title: target.value })
      }}
      onKeyDown={leadIntoText}
    />
  )
}

function TrashedActions({ note }: { readonly note: Note }) {
  const confirm = useConfirm()
  const remove = async () => {
    const isSure = await confirm({
      title: `Delete “${note.title.trim() || 'Untitled'}” forever?`,
      body: "It is removed from the Trash, with its labels and links. This can't be undone.",
      tone: 'danger',
      confirmLabel: 'Delete forever',
      cancelLabel: 'Keep in Trash',
    })
    if (isSure) await deleteNoteForever(note.id)
  }
  return (
    <>
      <Button size="sm" icon={RotateCcw} onClick={() => void restoreNote(note.id)}>
        Restore
      </Button>
      <Button size="sm" icon={Trash2} onClick={() => void remove()}>
        Delete forever
      </Button>
    </>
  )
}

type OpenTool = 'labels' | 'color' | 'tasks' | 'link'

function NoteTools({ note, focusMode }: { readonly note: Note; readonly focusMode: boolean }) {
  const [open, setOpen] = useState<OpenTool | null>(null)
  /** Pressing the button may take the selection away. */
  const [selected, setSelected] = useState('')
  const taskLinks = useNoteLinks(note.id).filter((link) => link.target_type === 'task').length
  const { labels, labelsOf } = useNoteRows()
  const labelNames = labelsOfNote(labels, labelsOf.get(note.id)).map(({ name }) => name)
  const { run, isBusy } = useInFlight()
  const close = () => setOpen(null)

  const opens = (tool: OpenTool) => ({
    'aria-expanded': open === tool,
    onMouseDown: () => setSelected(window.getSelection()?.toString().trim() ?? ''),
    onClick: () => setOpen(open === tool ? null : tool),
  })

  const anchor = useRef<HTMLDivElement>(null)
  return (
    <div ref={anchor} className={styles.tools}>
      <IconButton
        size="sm"
        label={note.pinned ? 'Unpin' : 'Pin to top'}
        icon={Pin}
        aria-pressed={Boolean(note.pinned)}
        onClick={() => void changeNote(note.id, { pinned: note.pinned ? 0 : 1 })}
      />
      <IconButton size="sm" label="Labels" icon={Tag} {...opens('labels')} />
      <IconButton size="sm" label="Color" icon={Palette} {...opens('color')} />
      <Button
        size="sm"
        variant="quiet"
        icon={ListChecks}
        className={styles.tasks}
        title="Tasks linked to this note"
        aria-label="Tasks linked to this note"
        {...opens('tasks')}
      >
        <span className={styles.word}>Tasks</span>
        {taskLinks > 0 && <small>{taskLinks}</small>}
      </Button>
      <IconButton size="sm" label="Link to a goal or task" icon={Link2} {...opens('link')} />
      <IconButton
        size="sm"
        label={focusMode ? 'Exit focus mode (Esc)' : 'Focus mode'}
        icon={focusMode ? Minimize2 : Maximize2}
        aria-pressed={focusMode}
        onClick={() => notesPage.setState({ focusMode: !focusMode })}
      />
      <IconButton
        size="sm"
        label="Export as PDF"
        icon={FileDown}
        busy={isBusy()}
        onClick={() => void run(() => exportNote(note, labelNames))}
      />
      <IconButton
        size="sm"
        label={note.archived ? 'Unarchive' : 'Archive'}
        icon={note.archived ? ArchiveRestore : Archive}
        onClick={() => void toggleArchived(note)}
      />
      <IconButton size="sm" label="Move to Trash" icon={Trash2} onClick={() => void trashNote(note.id)} />

      {open === 'labels' && <LabelsPopover note={note} anchor={anchor} onClose={close} />}
      {open === 'color' && (
        <NoteColorPicker
          anchor={anchor}
          value={note.color ?? ''}
          onPick={(color) => {
            close()
            void changeNote(note.id, { color: color || null })
          }}
          onClose={close}
        />
      )}
      {open === 'tasks' && (
        <LinkedTasksPopover note={note} anchor={anchor} selectionText={selected} onClose={close} />
      )}
      <LinkNoteDialog noteId={note.id} isOpen={open === 'link'} onClose={close} />
    </div>
  )
}
