import { useEffect, useEffectEvent, useState, type RefObject } from 'react'
import { Checkbox } from '@/ui/controls/Checkbox.tsx'
import { TextInput } from '@/ui/controls/TextInput.tsx'
import { useEscape } from '@/ui/dialogs/useEscape.ts'
import { useInFlight } from '@/ui/dialogs/useInFlight.ts'
import { Popover } from '@/ui/menus/Popover.tsx'
import { menuRule } from '@/ui/menus/placement.ts'
import type { Note } from '../note.ts'
import { createLabel, setLabels } from '../noteActions.ts'
import { useNoteRows } from '../useNoteRows.ts'
import styles from './popovers.module.css'

type LabelsPopoverProps = {
  readonly note: Note
  readonly anchor: RefObject<HTMLElement | null>
  readonly onClose: () => void
}

export function LabelsPopover({ note: { id }, anchor, onClose }: LabelsPopoverProps) {
  const { labels, labelsOf } = useNoteRows()
  const own = labelsOf.get(id) ?? []
  const [name, setName] = useState('')
  const { run } = useInFlight()
  const add = async () => {
    const label = name.trim() && (await createLabel(name))
    if (label && (await setLabels(id, [...own, label]))) setName('')
  }
  const leave = useEffectEvent(() => void run(add))
  useEffect(() => () => leave(), [])
  useEscape(name !== '', () => setName(''))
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
            onChange={(on) =>
              void setLabels(id, on ? [...own, label.id] : own.filter((entry) => entry !== label.id))
            }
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
        value={name}
        onChange={setName}
        onKeyDown={(event) => {
          if (event.key === 'Enter' && !event.nativeEvent.isComposing) void run(add)
        }}
      />
    </Popover>
  )
}
