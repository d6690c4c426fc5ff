import { classes } from '@/ui/page/classes.ts'
import type { DayPhase } from '@/dates/dayPhase.ts'
import styles from './ArrivalSky.module.css'

/** Percent of the sky, and pixels across. */
const stars = [
  [6, 16, 12],
  [13, 44, 8],
  [19, 9, 16],
  [27, 26, 8],
  [34, 7, 9],
  [75, 6, 12],
  [72, 38, 8],
  [94, 9, 12],
  [95, 48, 9],
] as const

/** Far to near. They stretch with the window; what stands on them does not. */
const hills = [
  'M0 120C190 40 370 46 570 112S960 176 1160 100 1370 56 1440 62V320H0Z',
  'M0 190C220 118 430 150 670 204S1120 214 1440 128V320H0Z',
  'M0 268C260 218 520 282 780 276S1240 226 1440 236V320H0Z',
]

function Trees() {
  return (
    <svg className={styles.trees} viewBox="0 0 120 90">
      <path d="M38 88V46M80 88V60M102 88V72" />
      <ellipse cx="38" cy="34" rx="20" ry="28" />
      <ellipse cx="80" cy="54" rx="14" ry="19" />
      <ellipse cx="102" cy="70" rx="8" ry="10" />
    </svg>
  )
}

/** The light of the hour. It breathes in the middle, then comes up where it stands at this time of the day. */
export function ArrivalSky({
  phase,
  isBreathing = false,
  onFaded,
}: {
  readonly phase: DayPhase
  readonly isBreathing?: boolean
  /** Lets the sky fade away, and hears when it is gone. */
  readonly onFaded?: () => void
}) {
  const [far, ...near] = hills
  return (
    <div
      aria-hidden
      className={styles.sky}
      data-phase={phase}
      data-breathing={isBreathing || undefined}
      data-fading={onFaded && ''}
      onAnimationEnd={onFaded}
    >
      {phase === 'evening' &&
        stars.map(([x, y, size]) => (
          <i key={x} className={styles.star} style={{ left: `${x}%`, top: `${y}%`, width: size }} />
        ))}
      <div className={classes(styles.light, styles.breath)} />
      <div className={classes(styles.light, styles.hour)} />
      <svg className={styles.hills} viewBox="0 0 1440 320" preserveAspectRatio="none">
        <path d={far} />
      </svg>
      <Trees />
      <svg className={styles.hills} viewBox="0 0 1440 320" preserveAspectRatio="none">
        {near.map((hill) => (
          <path key={hill} d={hill} />
        ))}
      </svg>
    </div>
  )
}
