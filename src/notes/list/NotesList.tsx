import { useDeferredValue, useEffect, useMemo, useRef } from 'react'
import { useStore } from 'zustand'
import { lineField } from '@/store/lineField.ts'
import { useStored } from '@/store/storedValue.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { CouldNotRead } from '@/ui/controls/EmptyState.tsx'
import { Kbd } from '@/ui/controls/Kbd.tsx'
import { Segmented } from '@/ui/controls/Segmented.tsx'
import { Select } from '@/ui/controls/Select.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { useConfirm } from '@/ui/dialogs/confirm.tsx'
import { Inbox, LayoutGrid, LayoutList, Search, X } from '@/ui/icons/icons.tsx'
import { useMoreOnScroll } from '@/ui/page/useMoreOnScroll.ts'
import { useToday } from '@/ui/page/useToday.ts'
import { countLabel } from '@/dates/dates.ts'
import type { Label, Note } from '../note.ts'
import { captureNote, emptyTrash, showLayout } from '../noteActions.ts'
import { notesPage, notesLayout, notesSort, notesStore, notesView } from '../notesStore.ts'
import { labelsOfNote, useNoteRows } from '../useNoteRows.ts'
import { EmptyList } from './EmptyList.tsx'
import { NewNoteMenu } from './NewNoteMenu.tsx'
import { NoteEntry } from './NoteRow.tsx'
import styles from './NotesList.module.css'
import {
  isInView,
  noteSortOptions,
  searchNotes,
  sortNotes,
  type LabelsOfNotes,
  type NoteSort,
} from './noteViews.ts'
import { ResurfacedNote } from './ResurfacedNote.tsx'

/** Above this many captures the page offers to sort a few. */
const inboxNudgeLimit = 10

const layouts = [
  { value: 'list', label: 'List', icon: LayoutList },
  { value: 'board', label: 'Board', icon: LayoutGrid },
] as const

type NotesListProps = {
  /** Opens the sorting of the inbox, all of it or the oldest few. */
  readonly onSort: (limit: number | null) => void
}

export function NotesList({ onSort }: NotesListProps) {
  const { notes, labels, labelsOf } = useNoteRows()
  const isLoading = useStore(notesStore.state, (state) => state.loading)
  const error = useStore(notesStore.state, (state) => state.error)
  const { search, selectedId } = useStore(notesPage)
  const [view] = useStored(notesView)
  const [layout] = useStored(notesLayout)
  const [sort, setSort] = useStored(notesSort)
  const query = useDeferredValue(search.trim())

  const shown = useMemo(() => {
    const found = query
      ? searchNotes(notes, query, labels, labelsOf)
      : notes.filter((note) => isInView(note, view, labelsOf))
    return sortNotes(found, sort, { ignorePins: view === 'trash' && !query })
  }, [notes, labels, labelsOf, query, view, sort])

  const isBoard = layout === 'board'
  const canCapture = view !== 'trash' && view !== 'archive'

  return (
    <section className={`column ${styles.column}`} aria-label="List">
      <div className="row">
        <TextInput
          type="search"
          icon={Search}
          placeholder="Search notes"
          aria-label="Search all notes and labels"
          title="Searches all notes and labels"
          value={search}
          onChange={(text) => notesPage.setState({ search: text })}
        />
        {search && (
          <IconButton label="Clear search" icon={X} onClick={() => notesPage.setState({ search: '' })} />
        )}
        <NewNoteMenu />
      </div>
      {canCapture && <QuickCapture />}
      <div className={`row ${styles.order}`}>
        <Select
          size="sm"
          aria-label="Sort"
          className={styles.sort}
          value={sort}
          options={noteSortOptions}
          onChange={(value) => setSort(value as NoteSort)}
        />
        <Segmented
          iconsOnly
          size="sm"
          label="Layout"
          value={layout}
          options={layouts}
          onChange={showLayout}
        />
      </div>
      {!isLoading && !query && view === 'inbox' && <InboxBanner count={shown.length} onSort={onSort} />}
      {!isLoading && view === 'trash' && <TrashBanner notes={notes} />}
      {!isLoading && !query && (view === 'all' || view === 'inbox') && <ResurfacedNote notes={notes} />}

      {error && notes.length === 0 ? (
        <CouldNotRead what="Your notes" onRetry={notesStore.reload} />
      ) : shown.length === 0 ? (
        !isLoading && <EmptyList view={view} query={query} />
      ) : (
        <Entries
          key={`${view} ${isBoard}`}
          notes={shown}
          labels={labels}
          labelsOf={labelsOf}
          query={query}
          selectedId={selectedId}
          asCards={isBoard}
        />
      )}
    </section>
  )
}

type EntriesProps = {
  readonly notes: readonly Note[]
  readonly labels: readonly Label[]
  readonly labelsOf: LabelsOfNotes
  readonly query: string
  readonly selectedId: string | null
  readonly asCards: boolean
}

const noLabels: readonly Label[] = []

function Entries({ notes, labels, labelsOf, query, selectedId, asCards }: EntriesProps) {
  const { count, end } = useMoreOnScroll(notes.length, 40)
  const { today } = useToday()
  /** The same list for the same note, so that rows that stay as they are are not drawn again. */
  const labelRows = useMemo(
    () => new Map([...labelsOf].map(([id, ids]) => [id, labelsOfNote(labels, ids)])),
    [labels, labelsOf],
  )
  return (
    <div className={asCards ? styles.cards : `column ${styles.rows}`}>
      {notes.slice(0, count).map((note) => (
        <NoteEntry
          key={note.id}
          note={note}
          labels={labelRows.get(note.id) ?? noLabels}
          query={query}
          today={today}
          selected={note.id === selectedId}
          asCard={asCards}
        />
      ))}
      <span ref={end} />
    </div>
  )
}

const useLine = lineField()

function QuickCapture() {
  const isWanted = useStore(notesPage, (state) => state.wantsCapture)
  const { text, setText, onKeyDown } = useLine(captureNote)
  const field = useRef<HTMLInputElement>(null)
  useEffect(() => {
    if (!isWanted) return
    field.current?.focus()
    notesPage.setState({ wantsCapture: false })
  }, [isWanted])
  return (
    <div className={styles.capture}>
      <TextInput
        ref={field}
        icon={Inbox}
        placeholder="Quick capture to Inbox"
        aria-label="Quick capture"
        value={text}
        onChange={setText}
        onKeyDown={onKeyDown}
      />
      {text.trim() && <Kbd keys={['Enter']} className={styles.enter} />}
    </div>
  )
}

function InboxBanner({
  count,
  onSort,
}: {
  readonly count: number
  readonly onSort: NotesListProps['onSort']
}) {
  if (count === 0) return null
  const isFull = count > inboxNudgeLimit
  return (
    <div className={`row ${styles.banner}`}>
      <p>
        {isFull
          ? `Your Inbox has ${count} notes. Sort 5 in about 2 minutes?`
          : 'Captures wait here until you decide where they go.'}
      </p>
      <Button size="sm" variant="soft" onClick={() => onSort(isFull ? 5 : null)}>
        {isFull ? 'Sort 5' : 'Sort inbox'}
      </Button>
    </div>
  )
}

function TrashBanner({ notes }: { readonly notes: readonly Note[] }) {
  const confirm = useConfirm()
  const count = notes.filter((note) => note.trashed_at).length
  if (count === 0) return null
  const empty = async () => {
    const isSure = await confirm({
      title: 'Empty the Trash?',
      body: `${countLabel(count, 'note')} will be deleted forever. This can't be undone.`,
      tone: 'danger',
      confirmLabel: 'Empty trash',
      cancelLabel: 'Keep in Trash',
    })
    if (isSure) await emptyTrash()
  }
  return (
    <div className={`row ${styles.banner}`}>
      <p>Notes stay here for 30 days, then they're deleted.</p>
      <Button size="sm" onClick={() => void empty()}>
        Empty trash
      </Button>
    </div>
  )
}
