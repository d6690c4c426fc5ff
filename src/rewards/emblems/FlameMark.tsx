import { emblemBox } from './drawing.ts'
import { flame } from './flame.ts'
import styles from './marks.module.css'

type FlameMarkProps = {
  readonly size?: number
  /** An unlit flame is only a grey outline. */
  readonly isLit?: boolean
}

/** The flame of the show-up streak. */
export const FlameMark = ({ size = 32, isLit = true }: FlameMarkProps) => (
  <svg {...emblemBox} width={size} height={size} className={isLit ? styles.flame : styles.unlit}>
    <path className={styles.fire} d={flame.outer} />
    <path className={styles.core} d={flame.inner} />
  </svg>
)
