/*
 * Draws a native checkbox inside its own label element, so a press on the words toggles it as
 * well. The caller holds the state: a press reports the wanted value through `onChange`, and the
 * box changes once `checked` does.
 */
import type { ReactNode } from 'react'
import styles from './Checkbox.module.css'
import { classes } from '../page/classes.ts'
import { useFieldControl } from './fieldContext.ts'

export type CheckboxProps = {
  readonly checked: boolean
  readonly onChange: (checked: boolean) => void
  /** The words beside the box; without them give `label`. */
  readonly children?: ReactNode
  readonly label?: string | undefined
  readonly disabled?: boolean | undefined
  readonly className?: string | undefined
}

export function Checkbox({ checked, onChange, children, label, disabled, className }: CheckboxProps) {
  // Spread first on the input, so the props written after it win over equal names from the field.
  const field = useFieldControl()
  return (
    <label className={classes(styles.row, className)}>
      <input
        {...field}
        type="checkbox"
        aria-label={label}
        className={styles.box}
        checked={checked}
        disabled={disabled}
        onChange={(event) => onChange(event.target.checked)}
      />
      {children != null && <span>{children}</span>}
    </label>
  )
}
