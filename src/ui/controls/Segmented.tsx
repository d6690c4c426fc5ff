/*
 * Draws a row of buttons of which one is on, announced as tabs or as radios. The caller owns the
 * value; a click and an arrow key both report through `onChange`. The group takes one stop in the
 * tab order, and arrow keys move within it, choosing as they go.
 */
import { useRef, type KeyboardEvent } from 'react'
import { classes } from '../page/classes.ts'
import { drawIcon, type IconSlot } from '../icons/iconSlot.tsx'
import { arrowStep } from './radioKeys.ts'
import styles from './Segmented.module.css'

export type SegmentedOption<T extends string | number | boolean> = {
  readonly value: T
  readonly label: string
  readonly icon?: IconSlot
  readonly disabled?: boolean
  /** A number beside the label. */
  readonly count?: number
  /** Hover text, such as the option's key. */
  readonly title?: string
}

/**
 * Option values are compared with `===` but keyed by their text, so 1 and "1" must not stand in
 * one list.
 */
export type SegmentedProps<T extends string | number | boolean> = {
  readonly value: T
  readonly options: readonly SegmentedOption<T>[]
  /** Also called for the option that is already on. */
  readonly onChange: (value: T) => void
  /** The accessible name of the group. */
  readonly label: string
  /** Chooses what the page below shows, not a value. */
  readonly tabs?: boolean
  readonly size?: 'sm' | 'md'
  /** Shows only the icons; the labels stay as accessible names and titles. */
  readonly iconsOnly?: boolean
  readonly fullWidth?: boolean
  readonly disabled?: boolean | undefined
  readonly className?: string | undefined
}

export function Segmented<T extends string | number | boolean>({
  value,
  options,
  onChange,
  label,
  tabs = false,
  size = 'md',
  iconsOnly = false,
  fullWidth = false,
  disabled = false,
  className,
}: SegmentedProps<T>) {
  const group = useRef<HTMLDivElement>(null)
  const role = tabs ? 'tab' : 'radio'
  // -1 when no option matches. Nothing is then marked as on, and the first button takes the tab
  // stop so that the group can still be reached.
  const current = options.findIndex((option) => option.value === value)

  // Walks from the focused button in the arrow's direction, past disabled options and round the
  // ends, to the first one that can be used.
  const move = (event: KeyboardEvent, from: number) => {
    const step = arrowStep(event.key)
    if (step === 0) return
    // After the check for 0, so that keys other than the arrows keep what the browser does with
    // them.
    event.preventDefault()
    for (let offset = 1; offset <= options.length; offset += 1) {
      // The added lengths keep the sum from going negative, since `%` keeps the sign in
      // JavaScript. With three options, a step of -1 from 0 gives (0 - 1 + 3) % 3 = 2.
      const index = (from + step * offset + options.length * offset) % options.length
      const option = options[index]
      if (!option || option.disabled) continue
      // Relies on the buttons standing in the order of `options`, one element with this role for
      // each.
      group.current?.querySelectorAll<HTMLElement>(`[role="${role}"]`)[index]?.focus()
      // The last round of the loop comes back to the start, so a lone usable option keeps the
      // focus without being reported again.
      if (index !== from) onChange(option.value)
      return
    }
  }

  return (
    <div
      ref={group}
      role={tabs ? 'tablist' : 'radiogroup'}
      aria-label={label}
      aria-disabled={disabled || undefined}
      className={classes(styles.group, styles[size], fullWidth && styles.fullWidth, className)}
    >
      {options.map((option, index) => (
        <button
          key={String(option.value)}
          type="button"
          role={role}
          {...{ [tabs ? 'aria-selected' : 'aria-checked']: index === current }}
          aria-label={iconsOnly ? option.label : undefined}
          title={option.title ?? (iconsOnly ? option.label : undefined)}
          tabIndex={index === Math.max(0, current) ? 0 : -1}
          disabled={disabled || option.disabled}
          className={`inline ${styles.option}`}
          onClick={() => onChange(option.value)}
          onKeyDown={(event) => move(event, index)}
        >
          {drawIcon(option.icon, 16)}
          {!iconsOnly && option.label}
          {option.count !== undefined && <span className={styles.count}>{option.count}</span>}
        </button>
      ))}
    </div>
  )
}
