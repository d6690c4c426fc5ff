import type { ButtonHTMLAttributes, ReactNode, Ref } from 'react'
import styles from './Button.module.css'
import { classes } from '../page/classes.ts'
import { drawIcon, type IconSlot } from '../icons/iconSlot.tsx'
import { Spinner } from './Progress.tsx'
import { useTooltip, type TooltipSide } from './Tooltip.tsx'

export type ButtonVariant = 'primary' | 'secondary' | 'soft' | 'quiet' | 'danger'
export type ButtonSize = 'sm' | 'md' | 'lg'

type NativeButton = Omit<ButtonHTMLAttributes<HTMLButtonElement>, 'aria-label'>

export type ButtonProps = NativeButton & {
  readonly variant?: ButtonVariant
  readonly size?: ButtonSize
  readonly icon?: IconSlot
  readonly iconAfter?: IconSlot
  /** Work is running: the button keeps its width, shows a spinner and ignores presses. */
  readonly busy?: boolean
  readonly 'aria-label'?: string | undefined
  readonly ref?: Ref<HTMLButtonElement>
  readonly children?: ReactNode
}

const iconSizes = { sm: 15, md: 16, lg: 18 } as const

export function Button({
  variant = 'secondary',
  size = 'md',
  icon,
  iconAfter,
  busy = false,
  className,
  onClick,
  children,
  ...rest
}: ButtonProps) {
  return (
    <button
      type="button"
      {...rest}
      className={classes(styles.button, styles[variant], styles[size], className)}
      aria-busy={busy || undefined}
      aria-disabled={busy || rest['aria-disabled']}
      onClick={busy ? (event) => event.preventDefault() : onClick}
    >
      <span className={styles.content}>
        {drawIcon(icon, iconSizes[size])}
        {children}
        {drawIcon(iconAfter, iconSizes[size])}
      </span>
      {busy && <Spinner className={styles.spinner} size={iconSizes[size]} />}
    </button>
  )
}

export type IconButtonProps = NativeButton & {
  /** The accessible name, also shown as the tooltip. */
  readonly label: string
  readonly icon: IconSlot
  readonly variant?: ButtonVariant
  readonly size?: ButtonSize
  readonly iconSize?: number
  readonly busy?: boolean
  /** Key caps beside the tooltip's text, such as ["Ctrl", "K"]. */
  readonly keys?: readonly string[]
  readonly tooltip?: boolean
  readonly tooltipSide?: TooltipSide
  readonly ref?: Ref<HTMLButtonElement>
}

/** A toggle passes `aria-pressed`. */
export function IconButton({
  label,
  icon,
  variant = 'quiet',
  size = 'md',
  iconSize = size === 'sm' ? 16 : size === 'lg' ? 20 : 18,
  busy = false,
  keys,
  tooltip = true,
  tooltipSide = 'bottom',
  className,
  onClick,
  children,
  ...rest
}: IconButtonProps) {
  const tip = useTooltip(label, { keys, side: tooltipSide, enabled: tooltip })
  return (
    <>
      <button
        type="button"
        {...rest}
        {...tip.merge(rest)}
        className={classes(styles.button, styles.iconOnly, styles[variant], styles[size], className)}
        aria-label={label}
        aria-busy={busy || undefined}
        aria-disabled={busy || rest['aria-disabled']}
        onClick={busy ? (event) => event.preventDefault() : onClick}
      >
        <span className={styles.content}>
          {drawIcon(icon, iconSize)}
          {children}
        </span>
        {busy && <Spinner className={styles.spinner} size={iconSize} />}
      </button>
      {tip.element}
    </>
  )
}
