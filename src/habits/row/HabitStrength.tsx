import type { ReactNode } from 'react'
import { classes } from '@/ui/page/classes.ts'
import { Moon } from '@/ui/icons/icons.tsx'
import { strengthLabel } from '../habitWords.ts'
import styles from './HabitStrength.module.css'

const percent = (strength: number) => Math.round(strength * 100)
/** Also a new habit shows that it has begun. */
const leastFill = 4

export function HabitStrengthBar({
  strength,
  compact = false,
}: {
  readonly strength: number
  readonly compact?: boolean
}) {
  return (
    <span
      className={classes('inline', styles.bar, compact && styles.compact)}
      title={`Habit strength ${percent(strength)}%`}
    >
      <span className={styles.track}>
        <span className={styles.fill} style={{ width: `${Math.max(leastFill, strength * 100)}%` }} />
      </span>
      {!compact && <span className="caption">{strengthLabel(strength)}</span>}
    </span>
  )
}

const radius = 21
const circumference = 2 * Math.PI * radius

type RingProps = {
  readonly strength: number
  readonly done?: boolean
  readonly skipped?: boolean
  readonly missed?: boolean
  /** What stands inside while the habit is open. */
  readonly glyph: ReactNode
}

/** The habit's strength round its icon; a tick fills it once the habit is done. */
export function HabitStrengthRing({
  strength,
  done = false,
  skipped = false,
  missed = false,
  glyph,
}: RingProps) {
  const filled = Math.min(1, Math.max(0, strength)) * circumference
  return (
    <span
      className={`centred ${styles.ring}`}
      data-done={done || undefined}
      data-missed={missed || undefined}
    >
      <svg viewBox="0 0 48 48" aria-hidden>
        <circle className={styles.ringTrack} cx="24" cy="24" r={radius} />
        <circle
          className={styles.ringFill}
          cx="24"
          cy="24"
          r={radius}
          strokeDasharray={`${filled} ${circumference}`}
          transform="rotate(-90 24 24)"
        />
        {done && (
          <g className={styles.tick}>
            <circle cx="24" cy="24" r="17" />
            <path d="M16.5 24.8 21.8 30 31.5 18.6" />
          </g>
        )}
      </svg>
      {!done && <span className={`centred ${styles.glyph}`}>{skipped ? <Moon size={20} /> : glyph}</span>}
    </span>
  )
}
