/*
 * Offers the note colours as a radio group in a popover. Arrow keys move the focus between the
 * swatches, while a colour is picked by pressing its button. The current value comes from the
 * caller, and `onPick` hands the new one back.
 */
import { useRef, type KeyboardEvent, type RefObject } from 'react'
import { arrowStep } from '@/ui/controls/radioKeys.ts'
import { Popover } from '@/ui/menus/Popover.tsx'
import { menuRule } from '@/ui/menus/placement.ts'
import type { ItemColor } from '@/ui/theme/itemColors.ts'
import styles from './popovers.module.css'

/**
 * The order here is also the order of the buttons, which `move` relies on to find one by its
 * index. The empty id stands for no colour.
 */
const noteColors: readonly { readonly id: ItemColor | ''; readonly name: string }[] = [
  { id: '', name: 'No colour' },
  { id: 'amber', name: 'Amber' },
  { id: 'coral', name: 'Coral' },
  { id: 'rose', name: 'Rose' },
  { id: 'violet', name: 'Violet' },
  { id: 'blue', name: 'Blue' },
  { id: 'teal', name: 'Teal' },
  { id: 'green', name: 'Green' },
  { id: 'slate', name: 'Slate' },
]

type NoteColorPickerProps = {
  readonly value: string
  readonly anchor: RefObject<HTMLElement | null>
  readonly onPick: (color: ItemColor | '') => void
  readonly onClose: () => void
}

export function NoteColorPicker({ value, anchor, onPick, onClose }: NoteColorPickerProps) {
  const swatches = useRef<HTMLDivElement>(null)
  const move = (event: KeyboardEvent, from: number) => {
    const step = arrowStep(event.key)
    // A step of 0 leaves the key to its normal behaviour, so Tab, Enter and Space keep working.
    if (step === 0) return
    event.preventDefault()
    // Adding the length keeps the index from going negative. With nine colours, a step of -1 from
    // the first gives (0 - 1 + 9) % 9 = 8, the last; a step of 1 from the last gives 18 % 9 = 0.
    const next = (from + step + noteColors.length) % noteColors.length
    // Only the focus moves. Nothing is reported to the caller until the button is pressed.
    swatches.current?.querySelectorAll('button')[next]?.focus()
  }
  return (
    <Popover
      anchor={anchor}
      rule={menuRule('end')}
      firstFocus={(box) =>
        box.querySelector<HTMLElement>('[aria-checked="true"]') ?? box.querySelector('button')
      }
      onClose={onClose}
    >
      <div ref={swatches} role="radiogroup" aria-label="Note colour" className={styles.swatches}>
        {noteColors.map(({ id, name }, index) => (
          <button
            key={id}
            type="button"
            role="radio"
            aria-checked={id === value}
            aria-label={name}
            title={name}
            data-hue={id || undefined}
            className={`centred pressable ${styles.swatch}`}
            onClick={() => onPick(id)}
            onKeyDown={(event) => move(event, index)}
          />
        ))}
      </div>
    </Popover>
  )
}
