import type { CSSProperties } from 'react'
import { ProgressBar } from '@/ui/controls/Progress.tsx'
import styles from './FocusProgressBar.module.css'

/** More pieces than this are too small to count. */
const mostSegments = 10

export function FocusProgressBar({
  done,
  total,
  label = "Progress of today's focus",
}: {
  readonly done: number
  readonly total: number
  readonly label?: string
}) {
  if (total < 1 || total > mostSegments) return <ProgressBar label={label} value={done} max={total} />
  return (
    <div
      role="progressbar"
      aria-label={label}
      aria-valuemin={0}
      aria-valuemax={total}
      aria-valuenow={done}
      className={styles.segments}
    >
      {Array.from({ length: total }, (_, index) => (
        <span
          key={index}
          className={styles.segment}
          data-filled={index < done || undefined}
          style={{ '--position': index } as CSSProperties}
        />
      ))}
    </div>
  )
}
