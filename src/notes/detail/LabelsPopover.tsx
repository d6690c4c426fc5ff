/*
 * Shows a checkbox for each label and a field that makes a new label for the note. The ticks are
 * derived from the shared rows and not kept here, so a box changes once the rows do.
 */
import { useEffect, useEffectEvent, type RefObject } from 'react'
import { lineField } from '@/store/lineField.ts'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { useEscape } from '@/ui/dialogs/useEscape.ts'
import { Popover } from '@/ui/menus/Popover.tsx'
import { menuRule } from '@/ui/menus/placement.ts'
import type { Note } from '../note.ts'
import { createLabel, setLabel } from '../noteActions.ts'
import { useNoteRows } from '../useNoteRows.ts'
import styles from './popovers.module.css'

type LabelsPopoverProps = {
  readonly note: Note
  readonly anchor: RefObject<HTMLElement | null>
  readonly onClose: () => void
}

/**
 * Called at module level, so that each render uses the same hook.
 */
const useLine = lineField()

export function LabelsPopover({ note: { id }, anchor, onClose }: LabelsPopoverProps) {
  const { labels, labelsOf } = useNoteRows()
  // A note without labels may have no entry in the map.
  const own = labelsOf.get(id) ?? []
  const { text, setText, send, onKeyDown } = useLine((name) => createLabel(name, id), id)
  // An effect event sees the latest `send`. Called directly from the cleanup below, it would be
  // the one from the first render, with the text of that time.
  const leave = useEffectEvent(() => void send())
  // The cleanup runs on unmount, so a name typed without Enter is sent however the popover is
  // closed.
  useEffect(() => () => leave(), [])
  // Escape is claimed only while the field holds text, so the first press empties it and nothing
  // typed is left to send on closing.
  useEscape(text !== '', () => setText(''))
  return (
    <Popover
      role="dialog"
      aria-label="Labels"
      className={`column ${styles.small}`}
      anchor={anchor}
      rule={menuRule('end')}
      firstFocus={(box) => box.querySelector('input')}
      onClose={onClose}
    >
      <h3>Labels</h3>
      <div className={`column ${styles.choices}`}>
        {labels.map((label) => (
          <Checkbox
            key={label.id}
            checked={own.includes(label.id)}
            onChange={(on) => void setLabel(id, label.id, on)}
          >
            {label.name}
          </Checkbox>
        ))}
      </div>
      <TextInput
        size="sm"
        maxLength={30}
        placeholder="New label, press Enter"
        aria-label="New label"
        value={text}
        onChange={setText}
        onKeyDown={onKeyDown}
      />
    </Popover>
  )
}
