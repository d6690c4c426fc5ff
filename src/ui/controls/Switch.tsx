/*
 * Turns a native checkbox into a switch by its role, with the state held by the caller.
 */
import { classes } from '../page/classes.ts'
import { useFieldControl } from './fieldContext.ts'
import styles from './Switch.module.css'

export type SwitchProps = {
  readonly checked: boolean
  readonly onChange: (checked: boolean) => void
  /** The accessible name. */
  readonly label: string
  readonly disabled?: boolean | undefined
  readonly busy?: boolean
  readonly className?: string | undefined
}

export function Switch({ checked, onChange, label, disabled, busy = false, className }: SwitchProps) {
  const field = useFieldControl()
  return (
    <input
      {...field}
      type="checkbox"
      role="switch"
      aria-label={label}
      aria-busy={busy || undefined}
      className={classes(styles.switch, className)}
      checked={checked}
      disabled={disabled}
      onChange={(event) => {
        // While busy the switch keeps its focus, unlike a disabled one, but drops the change. As
        // `checked` stays the same, React puts the input back.
        if (!busy) onChange(event.target.checked)
      }}
    />
  )
}
