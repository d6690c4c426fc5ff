import { useSettings } from '@/settings/SettingsProvider.tsx'
import { comboOfAccelerator, comboParts } from '@/settings/keyboard/keyCaps.ts'
import { Button } from '@/ui/controls/Button.tsx'
import { EmptyState } from '@/ui/controls/EmptyState.tsx'
import { Archive, Inbox, Search, StickyNote, Trash2 } from '@/ui/icons/icons.tsx'
import { createNote } from '../noteActions.ts'
import type { NotesView } from './noteViews.ts'

export function EmptyList({ view, query }: { readonly view: NotesView; readonly query: string }) {
  const { settings } = useSettings()
  const hotkey = comboParts(comboOfAccelerator(settings.notes.captureHotkey)).join(' + ')
  if (query) return <EmptyState compact icon={Search} title={`No notes match "${query}".`} />
  if (view === 'inbox')
    return (
      <EmptyState
        compact
        icon={Inbox}
        title="Inbox zero."
        text={`Capture anything with the box above or ${hotkey} from anywhere.`}
      />
    )
  if (view === 'trash') return <EmptyState compact icon={Trash2} title="Trash is empty." />
  if (view === 'archive')
    return (
      <EmptyState
        compact
        icon={Archive}
        title="Nothing archived."
        text="Archive notes you're done with but want to keep."
      />
    )
  return (
    <EmptyState
      compact
      icon={StickyNote}
      title="No notes here yet."
      action={<Button onClick={() => void createNote()}>New note</Button>}
    />
  )
}
