import type { ReactNode } from 'react'
import { classes } from '../page/classes.ts'
import { Button } from './Button.tsx'
import styles from './EmptyState.module.css'
import { drawIcon, type IconSlot } from '../icons/iconSlot.tsx'

export type EmptyStateProps = {
  readonly icon?: IconSlot
  /** What will be here, in one line. */
  readonly title: ReactNode
  readonly text?: ReactNode
  /** The one button that fills it. */
  readonly action?: ReactNode
  /** For a list inside a card. */
  readonly compact?: boolean
  readonly className?: string | undefined
}

export function EmptyState({ icon, title, text, action, compact = false, className }: EmptyStateProps) {
  return (
    <div className={classes('column', styles.empty, compact && styles.compact, className)}>
      {icon && <span className={`centred ${styles.icon}`}>{drawIcon(icon, compact ? 18 : 24)}</span>}
      <div className={styles.words}>
        <p className={styles.title}>{title}</p>
        {text && <p className={styles.text}>{text}</p>}
      </div>
      {action}
    </div>
  )
}

type CouldNotReadProps = { readonly what: string; readonly onRetry: () => unknown }

/** In place of rows whose reading has failed: they may well be there. */
export const CouldNotRead = ({ what, onRetry }: CouldNotReadProps) => (
  <EmptyState
    title={`${what} could not be read.`}
    action={<Button onClick={() => void onRetry()}>Try again</Button>}
  />
)
