/*
 * Lays out the notes screen: title, navigation, list and open note, with the inbox sorter when it
 * is asked for. The rows come from `useNoteRows` and the selection from the shared `notesPage`
 * state; the open note is wherever the two meet. Address parameters are turned into that state
 * once the rows have loaded. Leaving the page starts a flush of the autosave and clears selection
 * and search.
 */
import { Activity, useEffect, useState } from 'react'
import { useSearchParams } from 'react-router-dom'
import { useStore } from 'zustand'
import { useEscape } from '@/ui/dialogs/useEscape.ts'
import { NoNoteOpen, NoteDetail } from './detail/NoteDetail.tsx'
import { useEditorAhead } from './editor/lazyEditor.ts'
import { NotesList } from './list/NotesList.tsx'
import { NotesNav } from './nav/NotesNav.tsx'
import { NotesTitle } from './nav/NotesTitle.tsx'
import { openNote, showView } from './noteActions.ts'
import styles from './NotesPage.module.css'
import { autosave, notesPage, notesStore } from './notesStore.ts'
import { InboxSorter } from './sorting/InboxSorter.tsx'
import { useNoteRows } from './useNoteRows.ts'
import { useOnePane } from './useOnePane.ts'
import { useTidyNotes } from './useTidyNotes.ts'

/** Other screens open a note with `?note=` and the capture field with `?capture=1`. */
function useAddress(): void {
  const [params, setParams] = useSearchParams()
  const isLoading = useStore(notesStore.state, (state) => state.loading)
  useEffect(() => {
    const id = params.get('note')
    // Clearing the parameters below runs this effect again, and that second run ends here because
    // neither is left.
    if (isLoading || (!id && !params.has('capture'))) return
    // Replacing the history entry keeps Back from landing on an address that would open the note
    // again.
    setParams({}, { replace: true })
    // A note wins over the capture field: with both `?note=` and `?capture=1` only the note is
    // opened.
    if (!id) {
      showView('all')
      notesPage.setState({ wantsCapture: true })
      return
    }
    // The note may have been written a moment ago, after the rows that are shown.
    if (!openNote(id)) void notesStore.reload().then(() => openNote(id))
  }, [params, setParams, isLoading])
}

export function NotesPage() {
  const { notes } = useNoteRows()
  const { selectedId, focusMode } = useStore(notesPage)
  // Null means the sorter is closed, while `{ limit: null }` means it is open without a limit.
  const [sorting, setSorting] = useState<{ readonly limit: number | null } | null>(null)
  useAddress()
  useEditorAhead()
  useTidyNotes()
  // The selected id may belong to no row, for instance while the rows are loading; the page then
  // counts as having no open note.
  const note = notes.find(({ id }) => id === selectedId)
  const isOpen = note !== undefined
  const isFocused = focusMode && isOpen
  useEscape(isFocused, () => notesPage.setState({ focusMode: false }))

  // It ends with its note, whoever put that away.
  useEffect(() => {
    if (!isOpen) notesPage.setState({ focusMode: false })
  }, [isOpen])
  useEffect(
    () => () => {
      // The empty dependency list ties this to the page going away, not to a change of note.
      // Nothing waits for the write, which carries on after the page is gone.
      void autosave.flush()
      notesPage.setState({ selectedId: null, search: '' })
    },
    [],
  )

  const isOnePane = useOnePane()
  const sortAll = () => setSorting({ limit: null })
  return (
    <div
      className={styles.page}
      data-view={isFocused ? 'focus' : isOnePane ? (isOpen ? 'open' : 'board') : 'list'}
    >
      {!isFocused && <NotesTitle onSort={sortAll} />}
      {!isFocused && <NotesNav onSort={sortAll} />}
      {/* Who comes back to it finds the place that was left. */}
      <Activity mode={isFocused || (isOnePane && isOpen) ? 'hidden' : 'visible'}>
        <NotesList onSort={(limit) => setSorting({ limit })} />
      </Activity>
      {note ? <NoteDetail note={note} /> : !isOnePane && <NoNoteOpen />}
      {sorting && <InboxSorter limit={sorting.limit} onClose={() => setSorting(null)} />}
    </div>
  )
}
