/*
 * Shows one note: header and chips from its row, then the body as a drawing or as text once it has
 * been read, then the notes that mention it. Both kinds of body hand their changes to the shared
 * autosave as functions, which are called only when the edit is written. The text editor can also
 * open linked notes and send a line to the tasks. A separate view fills the place while no note is
 * open.
 */
import { Suspense, useCallback, useEffect, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { systemName } from '@/platform/index.ts'
import { useSettings } from '@/settings/SettingsProvider.tsx'
import { comboOfAccelerator, comboParts } from '@/settings/keyboard/keyCaps.ts'
import { useTasks } from '@/tasks/tasksStore.tsx'
import { taskPriority } from '@/tasks/task.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Kbd } from '@/ui/controls/Kbd.tsx'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { AlertCircle, StickyNote } from '@/ui/icons/icons.tsx'
import { useToast } from '@/ui/toasts/toasts.tsx'
import { LazyEditor } from '../editor/lazyEditor.ts'
import { leadBackToRow } from '../editor/leadIntoText.ts'
import type { Note } from '../note.ts'
import { createNote, createSketch, openNote, selectNote } from '../noteActions.ts'
import { notesService } from '../notesService.ts'
import { autosave, holdBlocks, notesPage, notesStore, openBody } from '../notesStore.ts'
import { SketchCanvas } from '../sketch/SketchCanvas.tsx'
import { sketchNoteContent, type SketchStroke } from '../sketch/strokes.ts'
import { useNoteRows } from '../useNoteRows.ts'
import { Mentions } from './Mentions.tsx'
import type { TextBlock } from '../textBlocks.ts'
import { NoteChips } from './NoteChips.tsx'
import styles from './NoteDetail.module.css'
import { NoteHeader } from './NoteHeader.tsx'
import { useNoteBody, type OpenText } from './useNoteBody.ts'

export function NoteDetail({ note }: { readonly note: Note }) {
  // Header and chips do not wait for the text. The body and the mentions appear once `text` is
  // there, and a failed read offers another try.
  const { text, hasFailed, retry } = useNoteBody(note)
  // The keys on header and body remount them for another note, so local state of one note can't
  // show up in the next. A drawing is also keyed by the version of its text, because the canvas
  // takes its strokes only as initial ones and has to be remounted to show others.
  return (
    <article
      className={`grow ${styles.detail}`}
      aria-label={note.title || 'Untitled'}
      onKeyDown={leadBackToRow}
    >
      <NoteHeader key={note.id} note={note} />
      <NoteChips note={note} />
      {hasFailed && (
        <EmptyState
          icon={AlertCircle}
          title="This note could not be read."
          action={<Button onClick={retry}>Try again</Button>}
        />
      )}
      {text && (
        <div className={`grow ${styles.body}`} key={`body ${note.id}`}>
          {note.kind === 'sketch' ? (
            <SketchBody key={text.version} id={note.id} />
          ) : (
            <Suspense>
              <TextBody note={note} text={text} />
            </Suspense>
          )}
        </div>
      )}
      {text && <Mentions id={note.id} />}
    </article>
  )
}

function SketchBody({ id }: { readonly id: string }) {
  // Read once on mount, so later saves do not feed back into the canvas. A note without a stored
  // drawing starts from an empty list of strokes.
  const [begun] = useState(() => openBody(id).sketch ?? '[]')
  // A ref and not state, because `save` may be called from an old closure after the unmount and
  // has to see the present value.
  const isOpen = useRef(true)
  useEffect(() => {
    // Set again here because React may run the cleanup and then the effect once more on the same
    // instance, for example in Strict Mode; the ref would otherwise stay false.
    isOpen.current = true
    return () => {
      isOpen.current = false
    }
  }, [])
  const save = (strokes: readonly SketchStroke[]) => {
    // Turning the strokes into text is put off until the edit is written. A later stroke replaces
    // the waiting function, so of several quick strokes only the last drawing is converted.
    const drawn = () => ({ sketch: JSON.stringify(strokes), content: sketchNoteContent(strokes) })
    // An Undo from a toast, after another note was opened: what shows this drawing now has to read it again.
    if (!isOpen.current) return notesService.update(id, drawn())
    // While the drawing is open the autosave takes over and there is nothing to wait for; the
    // branch above gives back the promise of its write.
    autosave.edit(id, { body: drawn })
    return undefined
  }
  return (
    <div className={styles.sketch}>
      <SketchCanvas initialStrokes={begun} onChange={save} />
    </div>
  )
}

function TextBody({ note: { id }, text }: { readonly note: Note; readonly text: OpenText }) {
  const { notes } = useNoteRows()
  const addTask = useTasks(({ addTask }) => addTask)
  const toast = useToast()
  // Selects a yes or no instead of the id, so the editor renders again only when the answer for
  // this note changes.
  const takesCaret = useStore(notesPage, ({ caretIn }) => caretIn === id)
  const { run } = useInFlight()

  // Neither reader is called here, so typing does not cost a full read of the text each time. The
  // callback stays the same for as long as the note does.
  const save = useCallback(
    (readHtml: () => string, blocks: () => readonly TextBlock[]) =>
      autosave.edit(id, { body: () => ({ content: readHtml() }), blocks }),
    [id],
  )
  // A link in the text can outlast its note. A missing target gives a message, a trashed one is
  // opened through `openNote`, and any other is selected directly.
  const follow = (target: string) => {
    const linked = notes.find((note) => note.id === target)
    if (!linked) toast?.showToast('That note was deleted.', 'info')
    else if (linked.trashed_at) openNote(target)
    else selectNote(target)
  }
  const sendToTasks = async (line: string) => {
    // Looks the title up in the store at the moment of sending. An empty title or a missing row
    // gives "Untitled" in the task's description.
    const title = notesStore.rows().notes.find((note) => note.id === id)?.title || 'Untitled'
    try {
      // The line becomes the title, and the link back to this note is made from the id of the new
      // task.
      await addTask(
        {
          title: line,
          category: 'Inbox',
          priority: taskPriority.MEDIUM,
          description: `From note "${title}".`,
        },
        (task) => [notesService.linkStatement(id, 'task', task.id)],
      )
      // Shown only after the task was added; a failure goes to the catch below and ends in a
      // message of its own.
      toast?.showToast(`Sent to Tasks (Inbox): ${line}`, 'success')
    } catch {
      toast?.showToast('Could not send that to Tasks. Please try again.', 'error')
    }
  }
  return (
    <LazyEditor
      text={text}
      takesCaret={takesCaret}
      currentId={id}
      notes={notes}
      onChange={save}
      onOpened={(readBlocks) => holdBlocks(id, readBlocks)}
      onOpenNote={follow}
      onSendTaskItem={(line) => void run(() => sendToTasks(line))}
    />
  )
}

export function NoNoteOpen() {
  // The shortcut in the hint is read from the settings, so it names the one that is set there.
  const { settings } = useSettings()
  return (
    <div className={`centred ${styles.none}`}>
      <EmptyState
        icon={StickyNote}
        title="Pick a note, or start one"
        text={
          <>
            Capture now and sort later. Press{' '}
            <Kbd keys={comboParts(comboOfAccelerator(settings.notes.captureHotkey))} /> anywhere in{' '}
            {systemName} for a quick note.
          </>
        }
        action={
          <div className={styles.start}>
            <Button onClick={() => void createNote()}>New note</Button>
            <Button onClick={() => void createSketch()}>New sketch</Button>
          </div>
        }
      />
    </div>
  )
}
