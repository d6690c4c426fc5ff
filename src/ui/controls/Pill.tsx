/*
 * Draws a short inline label with an optional icon, coloured by a tone or by an item colour.
 */
import type { ReactNode } from 'react'
import { classes } from '../page/classes.ts'
import { drawIcon, type IconSlot } from '../icons/iconSlot.tsx'
import type { ItemColor } from '../theme/itemColors.ts'
import styles from './Pill.module.css'

export type PillTone = 'neutral' | 'accent' | 'success' | 'warning' | 'danger'

export type PillProps = {
  readonly tone?: PillTone
  /** An item colour in place of the tone. */
  readonly hue?: ItemColor | undefined
  readonly icon?: IconSlot
  readonly title?: string | undefined
  readonly className?: string | undefined
  readonly children: ReactNode
}

/** A small fact about an item: never pressed. */
export function Pill({ tone = 'neutral', hue, icon, title, className, children }: PillProps) {
  return (
    <span
      className={classes('inline', styles.pill, hue ? styles.hue : styles[tone], className)}
      data-hue={hue}
      title={title}
    >
      {drawIcon(icon, 13)}
      <span className="truncate">{children}</span>
    </span>
  )
}
