/*
 * Carries out what the user does to notes, labels and links. Most changes hand notesStore.change a
 * draft, which alters the rows shown, together with the service call that writes them; succeeds
 * then turns the outcome into true or false. Which note is open lives in notesPage and the chosen
 * view in notesView, and several actions move both so that the open note still fits the list. Text
 * waiting in autosave is flushed before a note is left, trashed or archived.
 */
import { newId } from '@/platform/index.ts'
import { removeRows, withFields, withoutRows, withRow } from '@/store/drafts.ts'
import { succeeds } from '@/store/succeeds.ts'
import { changeWithUndo } from '@/store/takeBack.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { countLabel } from '@/dates/dates.ts'
import { labelOfView, type NotesView } from './list/noteViews.ts'
import type { Note, NoteFields, NoteTarget } from './note.ts'
import { holdBody } from './noteBodies.ts'
import { notesService, noteToBe, splitCaptureText, type NewNote } from './notesService.ts'
import { autosave, notesLayout, notesPage, notesStore, notesView } from './notesStore.ts'
import { isOnePane } from './useOnePane.ts'

/** What can be done to notes. Whatever fails has been told by the time these answer. */

const tell = (message: string, type: 'success' | 'info' = 'info') => toastSink()?.(message, type)

/**
 * Does not count as an edit: touch is false, so archiving a note doesn't move it up among the
 * recently edited ones.
 */
const setFields = (id: string, fields: NoteFields) =>
  notesStore.change(withFields('notes', [id], fields), () =>
    notesService.update(id, fields, { touch: false }),
  )
export const changeNote = (id: string, fields: NoteFields): Promise<boolean> =>
  succeeds(setFields(id, fields))

/**
 * For work whose result can't be drawn beforehand, such as a row whose id the service makes. The
 * draft hands the rows back unchanged.
 */
const write = (work: () => Promise<unknown>) => succeeds(notesStore.change((rows) => rows, work))

/** A note that was opened and left without a word goes again. */
async function leave(id: string): Promise<void> {
  await autosave.flush()
  // The flush takes time. By now the note may be open again, or its text may still be waiting to
  // be written, and then it must not be thrown away.
  if (autosave.pending(id) || notesPage.getState().selectedId === id) return
  // A failed clean-up is not worth telling: the empty note just stays.
  await notesService.discardIfEmpty(id).catch(() => false)
}

/**
 * Every opening and closing that goes through here clears the caret unless the caller sets it. The
 * note left behind is read before the state changes, and leaving runs afterwards, because leave
 * stops when that note is still selected.
 */
function goTo(page: Partial<ReturnType<typeof notesPage.getState>>): void {
  const { selectedId } = notesPage.getState()
  notesPage.setState({ caretIn: null, ...page })
  if (selectedId && selectedId !== page.selectedId) void leave(selectedId)
}

/**
 * Passing null closes the open note. With toWrite the caret is asked for in the note that opens.
 */
export const selectNote = (id: string | null, { toWrite = false } = {}) =>
  goTo({ selectedId: id, newId: null, caretIn: toWrite ? id : null })

/** Opens a note in the view in which it stands. */
export function openNote(id: string): boolean {
  const note = notesStore.rows().notes.find((entry) => entry.id === id)
  if (!note) return false
  // Trash wins over archive, so a note that is both archived and trashed opens in the Trash.
  notesView.set(note.trashed_at ? 'trash' : note.archived ? 'archive' : 'all')
  // Not awaited, so the note opens at once.
  void autosave.flush()
  goTo({ selectedId: id, search: '' })
  return true
}

/** A note that lies over the list makes way for it. */
export function showView(view: NotesView): void {
  notesView.set(view)
  notesPage.setState({ search: '', focusMode: false })
  if (isOnePane()) selectNote(null)
}

export function showLayout(layout: 'list' | 'board'): void {
  notesLayout.set(layout)
  // Asked after the layout is set, since the board itself leaves no room for a note beside it.
  if (isOnePane()) selectNote(null)
}

/** The note is open before it is on the disk: whoever asks for one is about to type. */
export async function createNote(fields: NewNote = {}): Promise<void> {
  const view = notesView.get()
  const label = labelOfView(view)
  const id = newId()
  void autosave.flush()
  // The same id and time go into the row shown, the held body and the stored note. readBody
  // compares updated_at, so a second time stamp would make it fetch the text again.
  const now = new Date().toISOString()
  const { note, body } = noteToBe(id, fields, now)
  holdBody(id, body)
  // Started here but awaited only at the end, so the note opens while it is still being written.
  const created = notesStore.change(withRow('notes', note), () =>
    notesService.create({ ...fields, labelIds: label ? [label] : [] }, id, now),
  )
  // Moves on from views in which the new note would not stand. From Sketches, a text note leads to
  // All notes while a sketch stays. A label view is kept, because the note is given that label.
  if (['trash', 'archive', 'inbox'].includes(view) || (view === 'sketches' && fields.kind !== 'sketch'))
    notesView.set('all')
  goTo({ selectedId: id, newId: id, search: '' })
  // When the write fails, the note is closed again, unless another one has been opened meanwhile.
  if (!(await succeeds(created))) unselect(id)
}

/**
 * Starts with an empty list of strokes. The kind lets createNote stay in the Sketches view.
 */
export const createSketch = () => createNote({ title: 'Sketch', kind: 'sketch', sketch: '[]' })

/**
 * Unlike createNote, this leaves the open note and the view alone; the text goes to the Inbox.
 */
export async function captureNote(text: string): Promise<boolean> {
  const isDone = await write(() => notesService.create({ ...splitCaptureText(text), inbox: 1 }))
  if (isDone) tell('Saved to Inbox. Sort it later.', 'success')
  return isDone
}

/**
 * Closes the note only if it is still the open one, so a late answer can't close another. It
 * bypasses goTo, so no check for an empty note follows.
 */
const unselect = (id: string) => {
  if (notesPage.getState().selectedId === id) notesPage.setState({ selectedId: null })
}

export async function trashNote(id: string): Promise<boolean> {
  // What was typed last must be written before the note is closed and moved.
  await autosave.flush()
  const trashed_at = new Date().toISOString()
  return succeeds(
    changeWithUndo({
      message: 'Moved to Trash. Kept for 30 days.',
      change: async () => {
        unselect(id)
        await notesStore.change(withFields('notes', [id], { trashed_at, pinned: 0 }), () =>
          notesService.trash(id),
        )
      },
      restore: () => takeOutOfTrash(id),
    }),
  )
}

/**
 * Used for both undo and restore. It is not wrapped in succeeds, so changeWithUndo receives the
 * failure itself and not an answer of false.
 */
const takeOutOfTrash = (id: string) =>
  notesStore.change(withFields('notes', [id], { trashed_at: null }), () => notesService.restore(id))
export const restoreNote = (id: string): Promise<boolean> => succeeds(takeOutOfTrash(id))

/** Answers whether the notes are gone. */
const removeForever = (ids: readonly string[], remove: () => Promise<unknown>): Promise<boolean> =>
  succeeds(autosave.removing(ids, () => notesStore.change(withoutRows('notes', ids), remove)))

export async function deleteNoteForever(id: string): Promise<void> {
  // The note is closed only after it is gone; on failure it stays open.
  if (!(await removeForever([id], () => notesService.deleteForever(id)))) return
  unselect(id)
  tell('Note deleted forever.')
}

export async function emptyTrash(): Promise<void> {
  // The ids are collected first, since the draft takes these rows out of the store and autosave
  // has to know which notes are going.
  const ids = notesStore
    .rows()
    .notes.filter((note) => note.trashed_at)
    .map((note) => note.id)
  if (!(await removeForever(ids, () => notesService.emptyTrash()))) return
  notesPage.setState({ selectedId: null })
  tell('Trash emptied.')
}

export async function toggleArchived(note: Note): Promise<void> {
  await autosave.flush()
  // With archived at 1 this gives 0, and the note stays open under "Back in your notes". With 0 it
  // gives 1, and the note closes unless the Archive is the view shown. Either way it counts as
  // sorted and leaves the Inbox.
  const archived = note.archived ? 0 : 1
  if (!(await changeNote(note.id, { archived, inbox: 0 }))) return
  if (archived && notesView.get() !== 'archive') unselect(note.id)
  tell(archived ? 'Archived' : 'Back in your notes')
}

/**
 * The pair is taken out before it may be added, so switching a label on twice still leaves one
 * pair.
 */
export const setLabel = (noteId: string, labelId: string, on: boolean): Promise<boolean> =>
  succeeds(
    notesStore.change(
      (rows) => ({
        ...rows,
        noteLabels: [
          ...rows.noteLabels.filter((entry) => entry.note_id !== noteId || entry.label_id !== labelId),
          ...(on ? [{ note_id: noteId, label_id: labelId }] : []),
        ],
      }),
      () => notesService.setLabel(noteId, labelId, on),
    ),
  )

/**
 * Given a note, the service gets its id along with the name.
 */
export const createLabel = (name: string, noteId?: string): Promise<boolean> =>
  write(() => notesService.createLabel(name, noteId))

export const renameLabel = (id: string, name: string) =>
  succeeds(
    notesStore.change(withFields('labels', [id], { name: name.trim() }), () =>
      notesService.renameLabel(id, name),
    ),
  )

export async function deleteLabel(id: string, name: string): Promise<void> {
  // Counted before the deletion. At 0 the message ends right after "deleted", with no mention of
  // notes.
  const count = notesStore.rows().noteLabels.filter((entry) => entry.label_id === id).length
  const from = count > 0 ? `, removed from ${countLabel(count, 'note')}` : ''
  const isDone = await succeeds(
    removeRows(notesStore, {
      draft: withoutRows('labels', [id]),
      capture: () => notesService.captureLabel(id),
      remove: () => notesService.deleteLabel(id),
      message: `Label "${name}" deleted${from}.`,
    }),
  )
  // The view of a deleted label has nothing left to show. Any other view stays.
  if (isDone && labelOfView(notesView.get()) === id) notesView.set('all')
}

/** Who links several presses one after the other: the next one comes under the same button. */
export function linkNote(noteId: string, type: NoteTarget, targetId: string): Promise<boolean> {
  const isKnown = notesStore
    .rows()
    .links.some((link) => link.note_id === noteId && link.target_id === targetId)
  // An existing link counts as success, without a write or a message.
  if (isKnown) return Promise.resolve(true)
  // Filled once the service has made the link. The undo reads it when it is called, so it finds
  // the real id.
  let linkId = ''
  return succeeds(
    changeWithUndo({
      message: 'Linked.',
      change: () =>
        notesStore.change(
          (rows) => rows,
          async () => {
            linkId = await notesService.addLink(noteId, type, targetId)
          },
        ),
      restore: () => notesStore.change(withoutRows('links', [linkId]), () => notesService.removeLink(linkId)),
    }),
  )
}

/**
 * The link is captured before removal so that an undo can bring it back.
 */
export const unlinkNote = (linkId: string): Promise<boolean> =>
  succeeds(
    removeRows(notesStore, {
      draft: withoutRows('links', [linkId]),
      capture: () => notesService.captureLink(linkId),
      remove: () => notesService.removeLink(linkId),
      message: 'Link removed.',
    }),
  )
