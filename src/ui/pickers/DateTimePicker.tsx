import { useRef, useState } from 'react'
import { useFieldControl } from '../controls/fieldContext.ts'
import { classes } from '../page/classes.ts'
import { CalendarDays, Clock } from '../icons/icons.tsx'
import styles from './DateTimePicker.module.css'
import { PickerPopover } from './PickerPopover.tsx'
import { type DayRange, type PickerMode, readValue, valueText, writeValue } from './pickerValue.ts'

export type DateTimePickerProps = DayRange & {
  /** "yyyy-MM-ddTHH:mm" in local time, "yyyy-MM-dd" or "HH:mm", by mode; empty for none. */
  readonly value: string | null | undefined
  /** Called at every change, in the form of the mode. */
  readonly onChange: (value: string) => void
  readonly mode?: PickerMode
  /** Offers to take the date off again. */
  readonly optional?: boolean
  readonly ariaLabel?: string
  readonly placeholder?: string
  /** Stands on the button in place of the full date, where there is little room. */
  readonly shownText?: string | undefined
  readonly autoOpen?: boolean
  /** Minutes after midnight: a time typed without am or pm means the one that lies nearer to this. */
  readonly typedNear?: number | undefined
  readonly disabled?: boolean | undefined
  readonly size?: 'sm' | 'md'
  readonly className?: string | undefined
  readonly title?: string | undefined
}

export function DateTimePicker({
  value,
  onChange,
  mode = 'datetime',
  optional = mode === 'datetime',
  ariaLabel = 'Due date and time',
  placeholder = 'Pick a date',
  shownText,
  autoOpen = false,
  typedNear,
  disabled = false,
  size = 'md',
  earliest,
  latest,
  className,
  title,
}: DateTimePickerProps) {
  const [open, setOpen] = useState(autoOpen)
  const field = useFieldControl()
  const trigger = useRef<HTMLButtonElement>(null)
  const date = readValue(value, mode)
  const text = date ? (shownText ?? valueText(date, mode)) : placeholder
  const Icon = mode === 'time' ? Clock : CalendarDays

  return (
    <>
      <button
        ref={trigger}
        {...field}
        type="button"
        className={classes(styles.trigger, className)}
        disabled={disabled}
        data-size={size}
        data-has-value={date !== null || undefined}
        title={title}
        // Who speaks to the computer names what they read.
        aria-label={ariaLabel.includes(text) ? ariaLabel : `${ariaLabel}: ${text}`}
        aria-haspopup="dialog"
        aria-expanded={open}
        onClick={() => setOpen(!open)}
        onKeyDown={(event) => {
          if (event.key !== 'ArrowDown') return
          event.preventDefault()
          setOpen(true)
        }}
      >
        <Icon size={15} />
        <span className={styles.triggerText}>{text}</span>
      </button>
      {open && (
        <PickerPopover
          value={date}
          mode={mode}
          optional={optional}
          range={{ earliest, latest }}
          label={ariaLabel}
          typedNear={typedNear}
          trigger={trigger}
          onPick={(picked) => onChange(picked ? writeValue(picked, mode) : '')}
          onClose={() => setOpen(false)}
        />
      )}
    </>
  )
}

export default DateTimePicker
