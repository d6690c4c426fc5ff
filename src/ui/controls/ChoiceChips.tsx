import type { KeyboardEvent } from 'react'
import { focusNextRadio } from './radioKeys.ts'
import styles from './Chip.module.css'
import { classes } from '../page/classes.ts'

export type ChoiceChip<T extends string | number> = {
  readonly value: T
  readonly label: string
  /** For the answer that is none. */
  readonly quiet?: boolean
  /** Choosing it takes the focus elsewhere, so the arrow keys only pass over it. */
  readonly movesFocus?: boolean
}

export type ChoiceChipsProps<T extends string | number> = {
  readonly options: readonly ChoiceChip<T>[]
  /** Null while nothing is chosen. */
  readonly value: T | null
  readonly onChoose: (value: T) => void
  /** The accessible name of the group. */
  readonly label: string
  readonly describedBy?: string | undefined
  /** The form waits for an answer. */
  readonly waiting?: boolean
}

/** One of a few answers, each a chip. */
export function ChoiceChips<T extends string | number>({
  options,
  value,
  onChoose,
  label,
  describedBy,
  waiting = false,
}: ChoiceChipsProps<T>) {
  const chosen = options.findIndex((option) => option.value === value)

  const onKeyDown = (event: KeyboardEvent<HTMLElement>) => {
    const next = focusNextRadio(event)
    const option = next === null ? undefined : options[next]
    if (option && !option.movesFocus) onChoose(option.value)
  }

  return (
    <div
      role="radiogroup"
      aria-label={label}
      aria-describedby={describedBy}
      className={`wrap ${styles.row}`}
      data-waiting={waiting || undefined}
      onKeyDown={onKeyDown}
    >
      {options.map((option, index) => (
        <button
          key={option.value}
          type="button"
          role="radio"
          aria-checked={index === chosen}
          tabIndex={index === Math.max(0, chosen) ? 0 : -1}
          className={classes('inline', styles.chip, option.quiet && styles.quiet)}
          onClick={() => onChoose(option.value)}
        >
          {option.label}
        </button>
      ))}
    </div>
  )
}
