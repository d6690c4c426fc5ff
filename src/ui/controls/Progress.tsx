/*
 * Shows work under way: a spinner for an unknown length, a bar and a ring for a known one. Bar and
 * ring take the same props and share both the clamped fraction and the accessibility attributes,
 * so they differ in drawing alone.
 */
import type { CSSProperties, ReactNode } from 'react'
import { classes } from '../page/classes.ts'
import type { ItemColor } from '../theme/itemColors.ts'
import styles from './Progress.module.css'

/** Says nothing to assistive technology unless it has a label: what is busy says so itself. */
export function Spinner({
  size = 18,
  label,
  className,
}: {
  readonly size?: number
  readonly label?: string
  readonly className?: string | undefined
}) {
  return (
    <svg
      className={classes(styles.spinner, className)}
      width={size}
      height={size}
      viewBox="0 0 24 24"
      fill="none"
      data-essential-motion=""
      {...(label ? { role: 'status', 'aria-label': label } : { 'aria-hidden': true })}
    >
      <circle cx="12" cy="12" r="9" stroke="currentColor" strokeWidth="2.5" opacity="0.22" />
      <path d="M12 3a9 9 0 0 1 9 9" stroke="currentColor" strokeWidth="2.5" strokeLinecap="round" />
    </svg>
  )
}

/**
 * The part done, held between 0 and 1: 3 of 5 gives 0.6, 7 of 5 gives 1. A `max` of zero or less,
 * or a value that is not finite, gives 0 instead of a division that spoils the styles.
 */
const share = (value: number, max: number): number =>
  max > 0 && Number.isFinite(value) ? Math.min(1, Math.max(0, value / max)) : 0

type ProgressProps = {
  readonly value: number
  readonly max?: number
  /** The accessible name. */
  readonly label: string
  /** An item colour in place of the accent. */
  readonly hue?: ItemColor | undefined
  /** Says the value itself, "3 of 5", where a share in percent would mean little. */
  readonly counted?: boolean
  readonly className?: string | undefined
}

/**
 * Picks out the named props, so the rest never reach the element. By default 3 of 5 is announced
 * as 60 of 100; `counted` passes 3 and 5 as they are, without clamping.
 */
const progressAttributes = ({ value, max = 1, label, hue, counted = false }: ProgressProps) => ({
  role: 'progressbar',
  'aria-label': label,
  'aria-valuemin': 0,
  'aria-valuemax': counted ? max : 100,
  'aria-valuenow': counted ? value : Math.round(share(value, max) * 100),
  'data-hue': hue,
})

export function ProgressBar(props: ProgressProps) {
  // Handed to the styles as a custom property; the cast is needed because `CSSProperties` does not
  // know such names.
  const style = { '--share': share(props.value, props.max ?? 1) } as CSSProperties
  return (
    <div {...progressAttributes(props)} className={classes(styles.bar, props.className)}>
      <span className={styles.barFill} style={style} />
    </div>
  )
}

export function ProgressRing({
  size = 44,
  stroke = 4,
  children,
  ...props
}: ProgressProps & { readonly size?: number; readonly stroke?: number; readonly children?: ReactNode }) {
  // The stroke is centred on the circle's line, so half of it lies outside; taking off one full
  // stroke keeps the ring within `size`. 44 and 4 give a radius of 20.
  const radius = (size - stroke) / 2
  // One dash as long as the circumference, pushed back by the part undone. At radius 20 that is
  // about 125.7, and a quarter done shifts it by about 94.2.
  const length = 2 * Math.PI * radius
  const done = share(props.value, props.max ?? 1)
  const circle = { cx: size / 2, cy: size / 2, r: radius, strokeWidth: stroke, fill: 'none' }
  return (
    <div
      {...progressAttributes(props)}
      className={classes(styles.ring, props.className)}
      style={{ width: size, height: size }}
    >
      <svg width={size} height={size} aria-hidden="true">
        <circle {...circle} className={styles.ringTrack} />
        {done > 0 && (
          <circle
            {...circle}
            className={styles.ringFill}
            strokeDasharray={length}
            strokeDashoffset={length * (1 - done)}
          />
        )}
      </svg>
      {children != null && <span className={`name ${styles.ringContent}`}>{children}</span>}
    </div>
  )
}
