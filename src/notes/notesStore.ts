import { createStore } from 'zustand/vanilla'
import { onAppHidden } from '@/platform/index.ts'
import { withFields } from '@/store/drafts.ts'
import { oneOf } from '@/store/parsers.ts'
import { createRowStore } from '@/store/rowStore.ts'
import { storedValue } from '@/store/storedValue.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import { createAutosave } from './autosave.ts'
import type { NoteSort, NotesView } from './list/noteViews.ts'
import type { Label, Note, NoteBody, NoteLabel, NoteLink, StoredBody } from './note.ts'
import { notesService } from './notesService.ts'
import { htmlOfBlocks, longText, type TextBlock } from './textBlocks.ts'

type NotesRows = {
  readonly notes: readonly Note[]
  readonly labels: readonly Label[]
  readonly noteLabels: readonly NoteLabel[]
  readonly links: readonly NoteLink[]
}

let known: readonly Note[] = []

/** Lives as long as the window, so that the page opens with what it showed last. */
export const notesStore = createRowStore<NotesRows>({
  tables: ['notes', 'labels', 'note_labels', 'note_links'],
  async read() {
    const [notes, labels, noteLabels, links] = await Promise.all([
      notesService.getAll(known),
      notesService.getLabels(),
      notesService.getNoteLabels(),
      notesService.getLinks(),
    ])
    known = notes
    return { notes, labels, noteLabels, links }
  },
  empty: { notes: [], labels: [], noteLabels: [], links: [] },
  onFailed: () => toastSink()?.('Could not save that. Nothing was changed.', 'error'),
})

type Save = {
  readonly id: string
  readonly stamp: string | null
  readonly body: () => Partial<NoteBody>
  /** Known only as long as the stored text is surely this one. */
  readonly blocks: readonly TextBlock[] | undefined
}
let lastSave: Save | null = null

/** What this window wrote last into a note: anything else that is found there came from elsewhere. */
export const ownSaveOf = (id: string): Save | null => (lastSave?.id === id ? lastSave : null)

/** A long text that was opened as it stands on the disk need not be sent whole after the first key. */
export function holdOpened(
  id: string,
  { content, updated_at }: StoredBody,
  readBlocks: () => readonly TextBlock[],
): void {
  if (ownSaveOf(id) || content.length < longText) return
  const blocks = readBlocks()
  if (htmlOfBlocks(blocks) === content)
    lastSave = { id, stamp: updated_at, body: () => ({ content }), blocks }
}

export const autosave = createAutosave({
  async write(id, { title, body, blocks: readBlocks }) {
    const last = ownSaveOf(id)
    const blocks = readBlocks?.()
    const titled = title === undefined ? {} : { title }
    const stamp = blocks
      ? await notesService.saveText(id, blocks, titled, last)
      : await notesService.update(id, { ...titled, ...body?.() })
    lastSave = { id, stamp, body: body ?? last?.body ?? (() => ({})), blocks }
    // The list must not fall back to the old title until it has been read again.
    if (title !== undefined)
      void notesStore.change(withFields('notes', [id], { title }), () => Promise.resolve())
  },
  onFailed: () =>
    toastSink()?.('Could not save your note. Your text stays here, and saving is tried again.', 'error'),
})

// A window that goes away takes what is still in it along.
if (typeof window !== 'undefined') {
  const saveNow = () => void autosave.flush()
  onAppHidden(saveNow)
  window.addEventListener('pagehide', saveNow)
  window.addEventListener('visibilitychange', () => {
    if (document.visibilityState === 'hidden') saveNow()
  })
}

/** What is open on the notes page. */
export const desk = createStore<{
  readonly selectedId: string | null
  /** Made a moment ago: its title waits for the first words. */
  readonly newId: string | null
  readonly search: string
  /** Only the note, over the whole page. */
  readonly focusMode: boolean
  /** The capture field was asked for from elsewhere and takes the focus. */
  readonly wantsCapture: boolean
}>(() => ({ selectedId: null, newId: null, search: '', focusMode: false, wantsCapture: false }))

const views = oneOf('inbox', 'all', 'sketches', 'archive', 'trash')
const isLabelView = (stored: unknown): stored is NotesView =>
  typeof stored === 'string' && stored.startsWith('label:')

export const notesView = storedValue<NotesView>({
  key: 'notes_view',
  fallback: 'all',
  parse: (stored) => (isLabelView(stored) ? stored : views(stored)),
})
export const notesLayout = storedValue<'list' | 'board'>({
  key: 'notes_layout',
  fallback: 'list',
  parse: oneOf('list', 'board'),
})
export const notesSort = storedValue<NoteSort>({
  key: 'notes_sort',
  fallback: 'edited',
  parse: oneOf('edited', 'created', 'title'),
})
/** The UTC date on which the old note of the day was put away. */
export const resurfaceHiddenOn = storedValue<string>({
  key: 'notes_resurface_hidden',
  fallback: '',
  parse: (stored) => (typeof stored === 'string' ? stored : undefined),
})
