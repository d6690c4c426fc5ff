import { useId } from 'react'
import { sandLevels } from './dialMath.ts'
import styles from './HourglassDial.module.css'
import { hourglassGeometry as geometry } from './hourglassGeometry.ts'

const { topSand, bottomSand, bottomLineY, neckY } = geometry

/** The glass with its sand, in its own space. `left` is the share of the sand still above the neck. */
export function Hourglass({ left, isFalling }: { readonly left: number; readonly isFalling: boolean }) {
  const id = useId()
  const { top, bottom } = sandLevels(left)
  const surfaceY = bottomLineY - bottomSand.height * bottom
  return (
    <g transform={`translate(${geometry.glassX} ${geometry.glassY}) scale(${geometry.glassScale})`}>
      <defs>
        <linearGradient id={`${id}sand`} x1="0" y1="0" x2="0" y2="1">
          <stop offset="0" className={styles.sandLight} />
          <stop offset="1" className={styles.sandDeep} />
        </linearGradient>
        <linearGradient id={`${id}glass`}>
          <stop offset="0" className={styles.light} stopOpacity="0.1" />
          <stop offset="0.5" className={styles.light} stopOpacity="0.02" />
          <stop offset="1" className={styles.light} stopOpacity="0.07" />
        </linearGradient>
        <clipPath id={`${id}clip`}>
          <path d={geometry.glass} />
        </clipPath>
      </defs>

      <path d={geometry.glass} fill={`url(#${id}glass)`} />
      <g clipPath={`url(#${id}clip)`} fill={`url(#${id}sand)`}>
        <rect {...topSand} className={styles.sand} style={{ transform: `scaleY(${top})` }} />
        <rect {...bottomSand} className={styles.sand} style={{ transform: `scaleY(${bottom})` }} />
        {bottom > 0.02 && (
          <path
            className={styles.mound}
            d="M -40 1 Q 0 -13 40 1 Z"
            style={{ transform: `translate(100px, ${surfaceY}px)` }}
          />
        )}
        {isFalling && <line className={styles.stream} x1="100" x2="100" y1={neckY} y2={surfaceY - 4} />}
      </g>
      <path className={styles.glassEdge} d={geometry.glass} />
      <path className={styles.shine} d="M 58 52 C 54 74, 60 88, 74 99" />
      <path className={styles.shine} d="M 56 200 C 55 186, 60 174, 70 165" />
      {[4, 234].map((y) => (
        <g key={y}>
          <rect className={styles.cap} x="30" y={y} width="140" height="22" rx="11" />
          <path className={styles.capLight} d={`M 44 ${y + 7} H 118`} />
        </g>
      ))}
    </g>
  )
}
