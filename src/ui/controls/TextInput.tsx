/*
 * Holds the one-line and the many-line text control. Both report the text itself instead of the
 * event, and both take their id and error state from a surrounding field. The caller must feed the
 * text back through `value`, or typing has no effect.
 */
import type { InputHTMLAttributes, Ref, TextareaHTMLAttributes } from 'react'
import { classes } from '../page/classes.ts'
import { useFieldControl } from './fieldContext.ts'
import { drawIcon, type IconSlot } from '../icons/iconSlot.tsx'
import { Spinner } from './Progress.tsx'
import styles from './TextInput.module.css'

/**
 * `value` is not unpacked by `TextInput`; it reaches the input with the remaining props.
 */
export type TextInputProps = Omit<InputHTMLAttributes<HTMLInputElement>, 'value' | 'onChange' | 'size'> & {
  readonly value: string
  readonly onChange: (value: string) => void
  readonly icon?: IconSlot
  readonly suffix?: string | undefined
  readonly size?: 'sm' | 'md' | 'lg'
  readonly busy?: boolean
  readonly ref?: Ref<HTMLInputElement>
}

/** Stands in a `Field`, or has an `aria-label`. `className` goes to the frame. */
export function TextInput({
  onChange,
  icon,
  suffix,
  size = 'md',
  busy = false,
  className,
  ...rest
}: TextInputProps) {
  // The order of the spreads decides: the caller's props beat the field's, and both beat the
  // defaults for `type` and `autoComplete`. The frame is marked invalid from the same sources, as
  // it, not the input, carries the frame's styles.
  const field = useFieldControl()
  return (
    <span
      className={classes(styles.frame, styles[size], className)}
      data-invalid={field['aria-invalid'] ?? rest['aria-invalid']}
    >
      {icon && <span className={styles.icon}>{drawIcon(icon, 16)}</span>}
      <input
        type="text"
        autoComplete="off"
        {...field}
        {...rest}
        className={`grow ${styles.input}`}
        aria-busy={busy || undefined}
        onChange={(event) => onChange(event.target.value)}
      />
      {suffix && <span className={styles.suffix}>{suffix}</span>}
      {busy && <Spinner size={16} />}
    </span>
  )
}

export type TextAreaProps = Omit<TextareaHTMLAttributes<HTMLTextAreaElement>, 'value' | 'onChange'> & {
  readonly value: string
  readonly onChange: (value: string) => void
  readonly ref?: Ref<HTMLTextAreaElement>
}

/** Grows with its text from `rows` lines to about twelve, then scrolls. */
export function TextArea({ onChange, rows = 3, className, ...rest }: TextAreaProps) {
  // No span here: the textarea is its own frame and takes `className` itself. Three rows give a
  // least height of `calc(3lh + 18px)`, and a `minHeight` in the caller's `style` replaces it.
  const field = useFieldControl()
  return (
    <textarea
      autoComplete="off"
      {...field}
      {...rest}
      rows={rows}
      data-invalid={field['aria-invalid']}
      className={classes(styles.frame, styles.area, className)}
      style={{ minHeight: `calc(${rows}lh + 18px)`, ...rest.style }}
      onChange={(event) => onChange(event.target.value)}
    />
  )
}
