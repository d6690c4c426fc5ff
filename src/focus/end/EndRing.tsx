import type { CSSProperties } from 'react'
import { drawIcon, type IconSlot } from '@/ui/icons/iconSlot.tsx'
import { clamp } from '@/timer/timerMath.ts'
import styles from './EndRing.module.css'

const radius = 34
const length = 2 * Math.PI * radius

/** How much of a session was done, closing as it appears. Says nothing to screen readers: the heading does. */
export function EndRing({
  fraction = 1,
  icon,
  small = false,
}: {
  readonly fraction?: number
  readonly icon: IconSlot
  readonly small?: boolean
}) {
  const done = clamp(fraction, 0, 1)
  const style = { '--length': length, '--offset': length * (1 - done) } as CSSProperties
  return (
    <span
      className={styles.ring}
      data-closed={done === 1}
      data-small={small}
      style={style}
      aria-hidden="true"
    >
      <svg viewBox="0 0 80 80">
        <circle className={styles.track} cx="40" cy="40" r={radius} />
        <circle className={styles.bar} cx="40" cy="40" r={radius} transform="rotate(-90 40 40)" />
      </svg>
      <span className={styles.icon}>{drawIcon(icon, small ? 20 : 26)}</span>
    </span>
  )
}
