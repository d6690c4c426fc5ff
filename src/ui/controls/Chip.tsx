/*
 * Draws a small button that can act as a toggle, carry a colour dot or icon, and bring a second
 * button for removal. Without `onRemove` the bare button is the root element; with it, both
 * buttons stand side by side in a span.
 */
import type { ButtonHTMLAttributes, ReactNode, Ref } from 'react'
import { classes } from '../page/classes.ts'
import styles from './Chip.module.css'
import { drawIcon, type IconSlot } from '../icons/iconSlot.tsx'
import { X } from '../icons/icons.tsx'
import type { ItemColor } from '../theme/itemColors.ts'

export type ChipProps = Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'onClick'> & {
  /** Given at all, the chip is a toggle and announces on or off. */
  readonly selected?: boolean | undefined
  readonly icon?: IconSlot
  /** A dot of an item colour before the text. */
  readonly hue?: ItemColor | undefined
  readonly onClick?: () => void
  /** Adds a remove button named "Remove" and the given words. */
  readonly onRemove?: (() => void) | undefined
  readonly removeLabel?: string
  readonly children: ReactNode
  readonly ref?: Ref<HTMLButtonElement>
}

/**
 * `className` and the remaining props, `ref` among them, go to the main button even when the span
 * surrounds it.
 */
export function Chip({
  selected,
  icon,
  hue,
  onClick,
  onRemove,
  removeLabel = 'Remove',
  className,
  children,
  ...rest
}: ChipProps) {
  // `aria-pressed` is left out while `selected` is undefined, so a plain chip is not announced as
  // a toggle. The arrow function keeps the click event from `onClick`, and an icon takes the place
  // of the dot.
  const chip = (
    <button
      type="button"
      {...rest}
      data-hue={hue}
      aria-pressed={selected}
      className={classes('inline', styles.chip, onRemove && styles.removable, className)}
      onClick={() => onClick?.()}
    >
      {hue && !icon && <span className={styles.dot} />}
      {drawIcon(icon, 15)}
      <span className="truncate">{children}</span>
    </button>
  )
  if (!onRemove) return chip
  // Siblings, because HTML allows no button inside another; a press on remove therefore does not
  // also reach the chip's `onClick`.
  return (
    <span className={styles.group}>
      {chip}
      <button
        type="button"
        className={`centred ${styles.remove}`}
        aria-label={removeLabel}
        onClick={onRemove}
      >
        <X size={13} />
      </button>
    </span>
  )
}

export function ChipRow({
  label,
  className,
  children,
}: {
  readonly label?: string
  readonly className?: string | undefined
  readonly children: ReactNode
}) {
  return (
    <div role="group" aria-label={label} className={classes('wrap', className)}>
      {children}
    </div>
  )
}
