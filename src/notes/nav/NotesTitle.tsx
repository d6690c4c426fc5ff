import { useDeferredValue } from 'react'
import { useStore } from 'zustand'
import { useStored } from '@/store/storedValue.ts'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { labelOfView } from '../list/noteViews.ts'
import { notesPage, notesView } from '../notesStore.ts'
import { useNoteRows } from '../useNoteRows.ts'

const titles: Readonly<Record<string, string>> = {
  inbox: 'Inbox',
  all: 'All notes',
  sketches: 'Sketches',
  archive: 'Archive',
  trash: 'Trash',
}

/** Names what the list shows. */
export function NotesTitle() {
  const { labels } = useNoteRows()
  const [view] = useStored(notesView)
  const isSearching = useDeferredValue(useStore(notesPage, ({ search }) => search.trim() !== ''))
  const title = titles[view] ?? labels.find(({ id }) => id === labelOfView(view))?.name ?? 'Label'
  return <PageHeader title={isSearching ? 'Search results' : title} />
}
