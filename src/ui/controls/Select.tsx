/*
 * Wraps the browser's own select in a frame with a drawn arrow. Options may stand alone or in
 * labelled groups, mixed in one list, and one function draws both kinds. The chosen value lives
 * with the caller.
 */
import type { Ref, SelectHTMLAttributes } from 'react'
import { classes } from '../page/classes.ts'
import { useFieldControl } from './fieldContext.ts'
import { ChevronDown } from '../icons/icons.tsx'
import styles from './Select.module.css'

export type SelectOption = {
  readonly value: string | number
  readonly label: string
  readonly disabled?: boolean
}

/**
 * Told apart from a plain option by having an `options` member, so `SelectOption` must not gain
 * one.
 */
export type SelectGroup = { readonly label: string; readonly options: readonly SelectOption[] }

export type SelectProps = Omit<
  SelectHTMLAttributes<HTMLSelectElement>,
  'value' | 'onChange' | 'size' | 'children'
> & {
  readonly value: string | number
  readonly options: readonly (SelectOption | SelectGroup)[]
  /** The value as text; a caller that keeps numbers converts it. */
  readonly onChange: (value: string) => void
  readonly size?: 'sm' | 'md'
  readonly ref?: Ref<HTMLSelectElement>
}

/**
 * The value doubles as the key and has to be unique within its group or list.
 */
const drawOption = ({ value, label, disabled }: SelectOption) => (
  <option key={value} value={value} disabled={disabled}>
    {label}
  </option>
)

/** Stands in a `Field`, or has an `aria-label`. */
export function Select({ value, options, onChange, size = 'md', className, ...rest }: SelectProps) {
  // Spread before the caller's props, so an `id` or `aria-describedby` given directly wins over
  // the field's. A select reports text: choosing the option with value 5 calls `onChange` with
  // "5".
  const field = useFieldControl()
  return (
    <span className={classes(styles.frame, styles[size], className)}>
      <select
        {...field}
        {...rest}
        className={styles.select}
        value={value}
        onChange={(event) => onChange(event.target.value)}
      >
        {options.map((entry) =>
          'options' in entry ? (
            <optgroup key={entry.label} label={entry.label}>
              {entry.options.map(drawOption)}
            </optgroup>
          ) : (
            drawOption(entry)
          ),
        )}
      </select>
      <ChevronDown size={16} className={styles.arrow} />
    </span>
  )
}
