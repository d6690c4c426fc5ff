import type { DayPhase } from '@/dates/dayPhase.ts'
import styles from './SunPath.module.css'

const center = { x: 110, y: 70 }
const radius = { x: 100, y: 58 }
const lowestMoon = 14
const track = `M${center.x - radius.x} ${center.y}A${radius.x} ${radius.y} 0 0 1 ${center.x + radius.x} ${center.y}`

/** Where the sun stands between the beginning of the day, 0, and its end, 1; in the evening it is the moon. */
export function SunPath({ phase, progress }: { readonly phase: DayPhase; readonly progress: number }) {
  const share = Math.min(1, Math.max(0, progress))
  const angle = Math.PI * (1 - share)
  const x = center.x + radius.x * Math.cos(angle)
  const height = radius.y * Math.sin(angle)
  // The sun rises and sets; the moon stays the whole night.
  const y = center.y - (phase === 'evening' ? Math.max(lowestMoon, height) : height)
  return (
    <svg viewBox={`0 0 220 ${center.y}`} className={styles.path} aria-hidden="true">
      <radialGradient id="daylight">
        <stop />
        <stop offset="0.35" stopOpacity="0.5" />
        <stop offset="0.7" stopOpacity="0.12" />
        <stop offset="1" stopOpacity="0" />
      </radialGradient>
      <clipPath id="above-horizon">
        <rect y="-20" width="240" height={center.y + 20} />
      </clipPath>
      <circle cx={x} cy={y} r="190" fill="url(#daylight)" className={styles.daylight} />
      <path d={track} className={styles.track} />
      <path d={track} pathLength={1} strokeDasharray={`${share} 1`} className={styles.done} />
      <g clipPath="url(#above-horizon)">
        <circle cx={x} cy={y} r="17" className={styles.glow} />
        {phase === 'evening' ? (
          <>
            <mask id="moon-shadow">
              <circle cx={x} cy={y} r="11" fill="white" />
              <circle cx={x + 5} cy={y - 4} r="9" fill="black" />
            </mask>
            <circle cx={x} cy={y} r="11" mask="url(#moon-shadow)" className={styles.light} />
          </>
        ) : (
          <circle cx={x} cy={y} r="10" className={styles.light} />
        )}
      </g>
    </svg>
  )
}
