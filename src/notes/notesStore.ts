import { createStore } from 'zustand/vanilla'
import { isLater } from '@/platform/index.ts'
import { createAutosave } from '@/store/autosave.ts'
import { withFields } from '@/store/drafts.ts'
import { oneOf } from '@/store/parsers.ts'
import { createRowStore } from '@/store/rowStore.ts'
import { storedValue } from '@/store/storedValue.ts'
import { toastSink } from '@/ui/toasts/toastSink.ts'
import type { NoteSort, NotesView } from './list/noteViews.ts'
import type { Label, Note, NoteBody, NoteLabel, NoteLink, StoredBody } from './note.ts'
import { forgetBody } from './noteBodies.ts'
import { notesService } from './notesService.ts'
import { htmlOfBlocks, longText, type TextBlock } from './textBlocks.ts'

type NotesRows = {
  readonly notes: readonly Note[]
  readonly labels: readonly Label[]
  readonly noteLabels: readonly NoteLabel[]
  readonly links: readonly NoteLink[]
}

const firstNotes = 60
let known: readonly Note[] = []

/** A note that another PC deletes stays open under the words that are just being typed: saving them brings it back. */
function withThoseBeingWritten(notes: readonly Note[]): readonly Note[] {
  const written = known.filter(({ id }) => autosave.pending(id))
  const gone = written.filter(({ id }) => !notes.some((note) => note.id === id))
  return gone.length > 0 ? [...gone, ...notes] : notes
}

/** Lives as long as the window, so that the page opens with what it showed last. */
export const notesStore = createRowStore<NotesRows>({
  tables: ['notes', 'labels', 'note_labels', 'note_links'],
  async read(showFirst) {
    const [labels, noteLabels, links] = await Promise.all([
      notesService.getLabels(),
      notesService.getNoteLabels(),
      notesService.getLinks(),
    ])
    const rest = { labels, noteLabels, links }
    // Thousands of notes take a moment, and whoever opens the page meanwhile should not find it empty.
    if (known.length === 0) showFirst({ notes: await notesService.getFirst(firstNotes), ...rest })
    known = withThoseBeingWritten(await notesService.getAll(known))
    return { notes: known, ...rest }
  },
  empty: { notes: [], labels: [], noteLabels: [], links: [] },
  onFailed: () => toastSink()?.('Could not save that. Nothing was changed.', 'error'),
})

/** Of a text note only the text, of a sketch note both. */
type TypedBody = Pick<NoteBody, 'content'> & Partial<NoteBody>

/** A text as this window knows that it is stored. */
type Save = {
  readonly stamp: string | null
  readonly body: () => TypedBody
  readonly blocks: readonly TextBlock[] | undefined
}
const saves = new Map<string, Save>()

/** What this window read or wrote last. */
export const ownSaveOf = (id: string): Save | null => saves.get(id) ?? null

/** Answers whether the text that was found in the note is another one: then it came from elsewhere. */
export function holdOpened(id: string, { content, sketch, updated_at: stamp }: StoredBody): boolean {
  const last = ownSaveOf(id)
  for (const other of saves.keys()) if (!autosave.pending(other)) saves.delete(other)
  const known = last?.body()
  const isNew = known?.content !== content || (known.sketch ?? null) !== sketch
  saves.set(
    id,
    last && !isNew ? { ...last, stamp } : { stamp, body: () => ({ content, sketch }), blocks: undefined },
  )
  return isNew
}

/** What stands in an open note: what was typed last, or else what was read. */
export const openBody = (id: string): TypedBody => (autosave.pending(id)?.body ?? saves.get(id)!.body)()

/** A long text that was opened as it stands on the disk need not be sent whole after the first key. */
export function holdBlocks(id: string, readBlocks: () => readonly TextBlock[]): void {
  const save = ownSaveOf(id)
  const content = save?.body().content ?? ''
  if (!save || content.length < longText) return
  const blocks = readBlocks()
  if (htmlOfBlocks(blocks) === content) saves.set(id, { ...save, blocks })
}

/** Somebody deleted the note while it was written in: the words are worth more than the deletion. */
async function bringBack(id: string, title: string | undefined, body: TypedBody): Promise<void> {
  const { kind = 'note', color = null, title: lastTitle = '' } = known.find((note) => note.id === id) ?? {}
  await notesService.create({ kind, color, title: title ?? lastTitle, ...body }, id)
  toastSink()?.(
    'This note was deleted elsewhere while you were writing. It is back, with your words.',
    'info',
  )
}

/** What was typed into one note. */
type NoteEdit = {
  readonly title?: string
  readonly body?: () => TypedBody
  /** The same text in blocks, so that of a long one only the changed part has to be written. */
  readonly blocks?: () => readonly TextBlock[]
}

export const autosave = createAutosave<NoteEdit>({
  async write(id, { title, body, blocks: readBlocks }) {
    const last = ownSaveOf(id)
    const blocks = readBlocks?.()
    const titled = title === undefined ? {} : { title }
    const shown = known.find((note) => note.id === id)?.updated_at ?? ''
    const seen = last?.stamp && isLater(last.stamp, shown) ? last.stamp : shown
    const stamp = blocks
      ? await notesService.saveText(id, blocks, titled, last, seen)
      : await notesService.update(id, { ...titled, ...body?.() }, { seen })
    forgetBody(id)
    if (body) saves.set(id, { stamp, body, blocks })
    const text = body ?? last?.body
    if (text && !(await notesService.isStored(id))) await bringBack(id, title, text())
    // The list must not fall back to the old title until it has been read again.
    if (title !== undefined)
      void notesStore.change(withFields('notes', [id], { title }), () => Promise.resolve())
  },
  onFailed: () =>
    toastSink()?.('Could not save your note. Your text stays here, and saving is tried again.', 'error'),
})

/** What is open on the notes page. */
export const notesPage = createStore<{
  readonly selectedId: string | null
  /** Made a moment ago: its title waits for the first words. */
  readonly newId: string | null
  /** Opened with the keyboard: its text takes the caret. */
  readonly caretIn: string | null
  readonly search: string
  /** Only the note, over the whole page. */
  readonly focusMode: boolean
  /** The capture field was asked for from elsewhere and takes the focus. */
  readonly wantsCapture: boolean
}>(() => ({
  selectedId: null,
  newId: null,
  caretIn: null,
  search: '',
  focusMode: false,
  wantsCapture: false,
}))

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
