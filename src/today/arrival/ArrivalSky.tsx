import type { DayPhase } from '../dayCycle.ts'
import styles from './ArrivalSky.module.css'

/** Percent of the sky, and how large. */
const stars = [
  [9, 16, 2],
  [17, 38, 1.5],
  [24, 11, 1.5],
  [31, 27, 1],
  [62, 9, 1.5],
  [71, 31, 1],
  [88, 42, 2],
  [93, 12, 1.5],
] as const

const hills = [
  'M0 132C180 66 360 58 560 108S960 176 1160 104 1380 64 1440 72V320H0Z',
  'M0 214C220 150 420 168 660 206S1120 214 1440 134V320H0Z',
  'M0 262C260 232 520 282 780 272S1240 232 1440 246V320H0Z',
]

/** The light of the hour. It breathes in the middle, then takes its place over the hills. */
export function ArrivalSky({
  phase,
  isBreathing,
}: {
  readonly phase: DayPhase
  readonly isBreathing: boolean
}) {
  return (
    <div aria-hidden className={styles.sky} data-phase={phase} data-breathing={isBreathing || undefined}>
      {phase === 'evening' &&
        stars.map(([x, y, size]) => (
          <i key={x} className={styles.star} style={{ left: `${x}%`, top: `${y}%`, width: 2 * size }} />
        ))}
      <div className={styles.path}>
        <div className={styles.light} />
      </div>
      <svg className={styles.hills} viewBox="0 0 1440 320" preserveAspectRatio="none">
        {hills.map((hill) => (
          <path key={hill} d={hill} />
        ))}
      </svg>
    </div>
  )
}
