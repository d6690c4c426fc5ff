/*
 * Draws the navigation of the notes page: fixed places, labels that can be added, renamed and
 * deleted, and the later places below them. Each entry goes through one helper, which sets the
 * shared view, marks the current one and shows its count. The view, the search and the rows live
 * in stores outside, so this component can be drawn in a column or in a popover and show the same
 * state. Its own state is just which label name is being written.
 */
import { useMemo, useState } from 'react'
import { useStore } from 'zustand'
import { hasBridge } from '@/platform/index.ts'
import { useStored } from '@/store/storedValue.ts'
import { Button, IconButton } from '@/ui/controls/Button.tsx'
import { Pill } from '@/ui/controls/Pill.tsx'
import { drawIcon, type IconSlot } from '@/ui/icons/iconSlot.tsx'
import { Archive, Inbox, Mic, PenLine, Pencil, Plus, StickyNote, Tag, Trash2 } from '@/ui/icons/icons.tsx'
import { viewCounts, type NotesView } from '../list/noteViews.ts'
import { createLabel, deleteLabel, renameLabel, showView } from '../noteActions.ts'
import { notesPage, notesStore, notesView } from '../notesStore.ts'
import { useNoteRows } from '../useNoteRows.ts'
import { CaptureHotkeyPicker } from './CaptureHotkeyPicker.tsx'
import { LabelNameField } from './LabelNameField.tsx'
import styles from './NotesNav.module.css'

/**
 * The const assertion keeps each view as a literal type, so it can be handed to showView as a
 * NotesView. NotesTitle looks its titles up in the same list, so a label changed here changes the
 * page title as well.
 */
export const places = [
  { view: 'inbox', label: 'Inbox', icon: Inbox },
  { view: 'all', label: 'All notes', icon: StickyNote },
  { view: 'sketches', label: 'Sketches', icon: PenLine },
] as const
/**
 * Kept apart from the first list because these are drawn below the labels and without a Sort
 * button.
 */
export const laterPlaces = [
  { view: 'archive', label: 'Archive', icon: Archive },
  { view: 'trash', label: 'Trash', icon: Trash2 },
] as const

type NotesNavProps = {
  /**
   * Called by the Sort button, which stands beside the Inbox only while its count is above zero.
   */
  readonly onSort: () => void
  /** One of its places is shown. */
  readonly onChosen?: () => void
}

/**
 * A single state value says which name is being written, so a rename and a new label can't be open
 * together. Null shows no field; an id swaps that label's row for the field, along with its rename
 * and delete buttons.
 */
export function NotesNav({ onSort, onChosen }: NotesNavProps) {
  const { notes, labels, labelsOf } = useNoteRows()
  const [view] = useStored(notesView)
  // Blanks alone are no search. The selector gives a boolean, so typing further letters into a
  // running search doesn't draw the navigation again on its account.
  const isSearching = useStore(notesPage, ({ search }) => search.trim() !== '')
  const isLoading = useStore(notesStore.state, (state) => state.loading)
  // While the rows load there are no counts at all, which also hides the Sort button. Otherwise
  // the counts are worked out again only when the notes or their labels change, not when a name is
  // being edited.
  const counts = useMemo(() => (isLoading ? {} : viewCounts(notes, labelsOf)), [isLoading, notes, labelsOf])
  /** The label whose name is being written; empty for a new one. */
  const [edited, setEdited] = useState<string | null>(null)

  // A plain function rather than a component, so it reads the view, the search and the counts of
  // this render. During a search no entry is marked as current, because the list then shows
  // results instead of the chosen view. A count of zero is left out.
  const entry = (target: NotesView, label: string, icon: IconSlot) => (
    <button
      type="button"
      className={`row grow ${styles.entry}`}
      aria-current={target === view && !isSearching ? 'page' : undefined}
      onClick={() => {
        // The view is set before the owner hears of it, so a popover that closes on onChosen
        // leaves the new view behind it.
        showView(target)
        onChosen?.()
      }}
    >
      {drawIcon(icon, 17)}
      <span className="truncate grow">{label}</span>
      {counts[target] ? <span className={`caption ${styles.count}`}>{counts[target]}</span> : null}
    </button>
  )

  return (
    <nav className={`column ${styles.nav}`} aria-label="Notes">
      <ul>
        {places.map(({ view: target, label, icon }) => (
          <li key={target} className={styles.row}>
            {entry(target, label, icon)}
            {target === 'inbox' && counts.inbox ? (
              <Button size="sm" variant="quiet" className={styles.sort} onClick={onSort}>
                Sort
              </Button>
            ) : null}
          </li>
        ))}
      </ul>

      <div className={styles.heading}>
        <h2 className="caption">Labels</h2>
        <IconButton size="sm" label="New label" icon={Plus} iconSize={15} onClick={() => setEdited('')} />
      </div>
      {labels.length === 0 && edited === null && (
        <p className={`caption ${styles.hint}`}>Labels work like folders, but a note can have several.</p>
      )}
      <ul>
        {labels.map(({ id, name }) => (
          <li key={id} className={styles.row}>
            {edited === id ? (
              <LabelNameField
                value={name}
                onSave={(next) => renameLabel(id, next)}
                onClose={() => setEdited(null)}
              />
            ) : (
              <>
                {entry(`label:${id}`, name, Tag)}
                <span className={styles.actions}>
                  <IconButton
                    size="sm"
                    label={`Rename ${name}`}
                    icon={Pencil}
                    iconSize={14}
                    tooltip={false}
                    onClick={() => setEdited(id)}
                  />
                  <IconButton
                    size="sm"
                    label={`Delete ${name}`}
                    icon={Trash2}
                    iconSize={14}
                    tooltip={false}
                    onClick={() => void deleteLabel(id, name)}
                  />
                </span>
              </>
            )}
          </li>
        ))}
        {edited === '' && (
          <li className={styles.row}>
            <LabelNameField value="" onSave={createLabel} onClose={() => setEdited(null)} />
          </li>
        )}
      </ul>

      <ul className={styles.later}>
        {laterPlaces.map(({ view: target, label, icon }) => (
          <li key={target} className={styles.row}>
            {entry(target, label, icon)}
          </li>
        ))}
      </ul>

      <div className={`column ${styles.foot}`}>
        {hasBridge() && <CaptureHotkeyPicker />}
        <button
          type="button"
          className={`row grow ${styles.entry}`}
          disabled
          title="Voice capture arrives with the speech engine."
        >
          <Mic size={17} />
          <span className="truncate grow">Voice capture</span>
          <Pill>Soon</Pill>
        </button>
      </div>
    </nav>
  )
}
