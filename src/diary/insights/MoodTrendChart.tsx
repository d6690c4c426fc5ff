import { moodFor } from '../diaryWords.ts'
import type { MoodPoint } from './insights.ts'
import styles from './DiaryInsightsView.module.css'

const width = 520
const heightOf = (mood: number): number => 82 - ((mood - 1) / 4) * 74

type Dot = { readonly x: number; readonly y: number; readonly mood: number }

/** Runs of days that follow each other; a day without a mood divides them. */
function runsOf(points: readonly MoodPoint[]): readonly (readonly Dot[])[] {
  const runs: Dot[][] = [[]]
  points.forEach(({ mood }, index) => {
    if (mood === null) runs.push([])
    else runs.at(-1)!.push({ mood, x: (index * width) / Math.max(1, points.length - 1), y: heightOf(mood) })
  })
  return runs.filter((run) => run.length > 0)
}

export function MoodTrendChart({ points }: { readonly points: readonly MoodPoint[] }) {
  const runs = runsOf(points)
  return (
    <svg
      className={styles.chart}
      viewBox={`-5 0 ${width + 10} 90`}
      role="img"
      aria-label="Mood over the last 30 days"
    >
      {[1, 3, 5].map((mood) => (
        <path key={mood} className={styles.gridLine} d={`M0 ${heightOf(mood)}H${width}`} />
      ))}
      {runs.map((run) => (
        <polyline
          key={run[0]!.x}
          className={styles.trend}
          points={run.map(({ x, y }) => `${x},${y}`).join(' ')}
        />
      ))}
      {runs.flat().map(({ x, y, mood }) => (
        <circle key={x} cx={x} cy={y} r="3.5" fill={moodFor(mood)?.color} />
      ))}
    </svg>
  )
}
