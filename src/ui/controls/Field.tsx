/*
 * Lays out a form row and hands the ids and error state to the control through context instead of
 * props. Controls that read it with `useFieldControl` spread the values on their element.
 */
import { useId, type ReactNode } from 'react'
import { classes } from '../page/classes.ts'
import styles from './Field.module.css'
import { FieldContext } from './fieldContext.ts'

/** Label, one control and the words under it, tied together for assistive technology. */
export function Field({
  label,
  hint,
  error,
  optional = false,
  className,
  children,
}: {
  readonly label: ReactNode
  readonly hint?: ReactNode
  /** Replaces the hint and marks the control as invalid. */
  readonly error?: ReactNode
  readonly optional?: boolean
  readonly className?: string | undefined
  readonly children: ReactNode
}) {
  // Goes to both the label's `htmlFor` and the control, so a second control inside would repeat
  // the id.
  const id = useId()
  // An empty error counts as none and lets the hint through. With neither, `aria-describedby` is
  // left out too, since no paragraph would carry that id.
  const note = error || hint
  return (
    <div className={classes('column', styles.field, className)}>
      <label className={styles.label} htmlFor={id}>
        {label} {optional && <span className={styles.optional}>(optional)</span>}
      </label>
      <FieldContext
        value={{
          id,
          'aria-describedby': note ? `${id}-note` : undefined,
          'aria-invalid': error ? true : undefined,
        }}
      >
        {children}
      </FieldContext>
      {note && (
        <p
          id={`${id}-note`}
          className={classes('caption', Boolean(error) && styles.error)}
          role={error ? 'alert' : undefined}
        >
          {note}
        </p>
      )}
    </div>
  )
}
