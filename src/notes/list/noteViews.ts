import { dayMs } from '@/dates/milliseconds.ts'
import type { Label, Note } from '../note.ts'
import { searchText } from '../noteText.ts'

export type NotesView = 'inbox' | 'all' | 'sketches' | 'archive' | 'trash' | `label:${string}`
export type NoteSort = 'edited' | 'created' | 'title'

export const noteSortOptions: readonly { readonly value: NoteSort; readonly label: string }[] = [
  { value: 'edited', label: 'Last edited' },
  { value: 'created', label: 'Created' },
  { value: 'title', label: 'Title' },
]

/** The ids of each note's labels. */
export type LabelsOfNotes = ReadonlyMap<string, readonly string[]>

export const labelOfView = (view: NotesView): string | null =>
  view.startsWith('label:') ? view.slice('label:'.length) : null

const isLive = (note: Note) => note.trashed_at === null
const isCurrent = (note: Note) => isLive(note) && !note.archived

export function isInView(note: Note, view: NotesView, labels: LabelsOfNotes): boolean {
  switch (view) {
    case 'inbox':
      return isCurrent(note) && note.inbox === 1
    case 'all':
      return isCurrent(note)
    case 'sketches':
      return isCurrent(note) && (note.kind === 'sketch' || note.has_sketch === 1)
    case 'archive':
      return isLive(note) && Boolean(note.archived)
    case 'trash':
      return !isLive(note)
    default:
      return isCurrent(note) && Boolean(labels.get(note.id)?.includes(labelOfView(view)!))
  }
}

export function viewCounts(
  notes: readonly Note[],
  labels: LabelsOfNotes,
): Readonly<Record<string, number | undefined>> {
  const counts: Record<string, number> = {}
  const count = (view: NotesView) => (counts[view] = (counts[view] ?? 0) + 1)
  for (const note of notes) {
    for (const view of ['inbox', 'all', 'sketches', 'archive', 'trash'] as const)
      if (isInView(note, view, labels)) count(view)
    if (isCurrent(note)) for (const id of labels.get(note.id) ?? []) count(`label:${id}`)
  }
  return counts
}

/** Searches everything but the Trash, whatever is shown. */
export function searchNotes(
  notes: readonly Note[],
  query: string,
  labels: readonly Label[],
  labelsOf: LabelsOfNotes,
): readonly Note[] {
  const words = query.trim().toLowerCase()
  const named = new Set(
    labels.filter(({ name }) => name.toLowerCase().includes(words)).map((label) => label.id),
  )
  return notes.filter(
    (note) =>
      isLive(note) &&
      (searchText(note).includes(words) || labelsOf.get(note.id)?.some((id) => named.has(id))),
  )
}

const byTitle = new Intl.Collator(undefined, { sensitivity: 'base' })
const newest = (a: string, b: string) => (a < b ? 1 : a > b ? -1 : 0)

const compare: Readonly<Record<NoteSort, (a: Note, b: Note) => number>> = {
  edited: (a, b) => newest(a.edited_at, b.edited_at),
  created: (a, b) => newest(a.created_at, b.created_at),
  title: (a, b) => byTitle.compare(a.title, b.title),
}

export const sortNotes = (
  notes: readonly Note[],
  sort: NoteSort,
  { ignorePins = false } = {},
): readonly Note[] =>
  notes.toSorted((a, b) => (ignorePins ? 0 : (b.pinned ?? 0) - (a.pinned ?? 0)) || compare[sort](a, b))

const quietMs = 14 * dayMs

/** An old note to come across again: another one each day, the same all day long. */
export function pickResurfacedNote(notes: readonly Note[], now: Date = new Date()): Note | null {
  const latest = new Date(now.getTime() - quietMs).toISOString()
  const old = notes.filter(
    (note) => isCurrent(note) && !note.inbox && note.edited_at <= latest && (note.title || note.plain_text),
  )
  const seed = now
    .toISOString()
    .slice(0, 10)
    .split('-')
    .reduce((sum, part) => sum * 31 + Number(part), 7)
  return old[seed % old.length] ?? null
}
