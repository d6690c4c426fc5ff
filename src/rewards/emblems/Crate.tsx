import { useId } from 'react'
import { classes } from '@/ui/page/classes.ts'
import styles from './Crate.module.css'

type CratePartProps = { readonly className?: string | undefined; readonly isOpened: boolean }

const box = { viewBox: '0 0 240 190', 'aria-hidden': true, focusable: false } as const

/** The inside of the crate and the light that comes out of it; what the crate holds is drawn between back and front. */
export function CrateBack({ className, isOpened }: CratePartProps) {
  const id = useId()
  return (
    <svg {...box} className={classes(styles.crate, className)} data-opened={isOpened || undefined}>
      <linearGradient id={id} x2="0" y2="1">
        <stop offset="0" stopColor="var(--hue)" stopOpacity="0" />
        <stop offset="1" stopColor="var(--hue)" />
      </linearGradient>
      <path className={styles.light} fill={`url(#${id})`} d="M46 76L0 -70H240L194 76Z" />
      <path className={styles.inside} d="M24 84L42 62H198L216 84Z" />
    </svg>
  )
}

export const CrateFront = ({ className, isOpened }: CratePartProps) => (
  <svg {...box} className={classes(styles.crate, className)} data-opened={isOpened || undefined}>
    <path className={styles.plank} d="M20 80H220V112H20Z" />
    <path className={styles.plank} d="M20 112H220V144H20Z" />
    <path className={styles.low} d="M20 144H220V170A8 8 0 0 1 212 178H28A8 8 0 0 1 20 170Z" />
    <path className={styles.grain} d="M70 97H92M150 126H178M82 130H96M64 160H104M160 163H176" />
    <path className={styles.post} d="M20 80H48V178H28A8 8 0 0 1 20 170Z" />
    <path className={styles.post} d="M220 80H192V178H212A8 8 0 0 0 220 170Z" />
    <path className={styles.nail} d="M34 96h.1M34 128h.1M34 161h.1M206 96h.1M206 128h.1M206 161h.1" />
    <g className={styles.lid}>
      <path
        className={styles.top}
        d="M20 50H220A8 8 0 0 1 228 58V76A8 8 0 0 1 220 84H20A8 8 0 0 1 12 76V58A8 8 0 0 1 20 50Z"
      />
      <path className={styles.shine} d="M22 59H96M108 59H118" />
      <path className={styles.latch} d="M102 66H138V94A18 18 0 0 1 102 94Z" />
      <path
        className={styles.leaf}
        d="M129.5 78.5C117 78 110.5 83.5 110.5 92C110.5 96 113 98.5 117 98.5C125.500 98.5 130 90 129.5 78.5Z"
      />
    </g>
  </svg>
)
