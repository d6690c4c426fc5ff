/*
 * Shows the page title for the current view, and on narrow screens a button that opens the
 * navigation in a popover. The title follows the same stores that the navigation writes to, so
 * choosing an entry there changes it without any callback. The popover closes both when a place is
 * chosen and when sorting starts.
 */
import { useDeferredValue, useRef, useState } from 'react'
import { useStore } from 'zustand'
import { useStored } from '@/store/storedValue.ts'
import { IconButton } from '@/ui/controls/Button.tsx'
import { Layers } from '@/ui/icons/icons.tsx'
import { menuRule } from '@/ui/menus/placement.ts'
import { Popover } from '@/ui/menus/Popover.tsx'
import { PageHeader } from '@/ui/page/PageHeader.tsx'
import { useMediaQuery } from '@/ui/page/useMediaQuery.ts'
import { labelOfView } from '../list/noteViews.ts'
import { notesPage, notesView } from '../notesStore.ts'
import { useNoteRows } from '../useNoteRows.ts'
import { laterPlaces, NotesNav, places } from './NotesNav.tsx'
import styles from './NotesNav.module.css'

/** Names what the list shows. Where the column beside it has no room, a button opens it. */
export function NotesTitle({ onSort }: { readonly onSort: () => void }) {
  const { labels } = useNoteRows()
  const [view] = useStored(notesView)
  // Deferred, so the switch to "Search results" may come a moment after the key press and doesn't
  // hold up typing.
  const isSearching = useDeferredValue(useStore(notesPage, ({ search }) => search.trim() !== ''))
  const place = [...places, ...laterPlaces].find((one) => one.view === view)
  // Fixed places come first, then the label that the view names. The last fallback covers a label
  // that isn't among the rows, for instance while they load.
  const title = place?.label ?? labels.find(({ id }) => id === labelOfView(view))?.name ?? 'Label'
  const hasNoColumn = useMediaQuery('(max-width: 980px)')
  return (
    <PageHeader title={isSearching ? 'Search results' : title}>
      {hasNoColumn && <NavButton onSort={onSort} />}
    </PageHeader>
  )
}

/**
 * The open state lives here, so it is gone when the window grows past 980 pixels and this button
 * is taken away.
 */
function NavButton({ onSort }: { readonly onSort: () => void }) {
  const [isOpen, setOpen] = useState(false)
  // The popover is placed against this button.
  const trigger = useRef<HTMLButtonElement>(null)
  const close = () => setOpen(false)
  return (
    <>
      <IconButton
        ref={trigger}
        icon={Layers}
        label="Inbox, labels, Trash"
        aria-haspopup="dialog"
        aria-expanded={isOpen}
        onClick={() => setOpen(!isOpen)}
      />
      {isOpen && (
        <Popover
          role="dialog"
          aria-label="Notes"
          className={styles.floating}
          anchor={trigger}
          rule={menuRule('end')}
          firstFocus={(box) => box.querySelector('[aria-current]')}
          onClose={close}
        >
          <NotesNav
            onSort={() => {
              // Closes first, so the popover isn't left lying over whatever sorting opens.
              close()
              onSort()
            }}
            onChosen={close}
          />
        </Popover>
      )}
    </>
  )
}
