/*
 * Shows a flat picture, a short message and a retry button where the 3D scene would be. The
 * picture is cropped to fill its frame and held at the bottom edge, so the ground stays in sight
 * and the sky is cut first. The scene's background colour shows wherever the drawing leaves it
 * open.
 */
import type { ReactNode } from 'react'
import { Button } from '@/ui/controls/Button.tsx'
import styles from './SceneStill.module.css'

type SceneStillProps = {
  readonly background: string
  /** A drawing 800 wide and 500 high. */
  readonly scenery?: ReactNode
  /**
   * GameCanvas answers this with a new key for its boundary, which mounts the scene afresh and
   * checks again whether it can be drawn.
   */
  readonly onRetry: () => void
}

/**
 * Across, down and petal colour of each blossom. The first number is also the React key, so no two
 * may share it.
 */
const flowers = [
  [112, 402, '#f4c430'],
  [196, 388, '#e8647c'],
  [330, 410, '#fffaf0'],
  [604, 412, '#f08fb8'],
  [688, 396, '#9b7bd0'],
] as const

/**
 * Painted from back to front: each stem comes before its petals, which cover its upper end.
 */
const meadow = (
  <>
    <circle cx="610" cy="120" r="46" fill="#ffe3a3" />
    <path d="M0 330C170 250 330 290 470 320S690 330 800 270V500H0Z" fill="#a9c99a" />
    <path d="M0 400C190 320 420 380 560 390S730 370 800 350V500H0Z" fill="#7fae74" />
    {flowers.map(([x, y, petal]) => (
      <g key={x}>
        <path
          d={`M${x} ${y}v46m0 -8q14 -2 16 -16m-16 10q-12 0 -15 -13`}
          stroke="#4f8a55"
          strokeWidth="4"
          fill="none"
          strokeLinecap="round"
        />
        {[0, 72, 144, 216, 288].map((angle) => (
          <ellipse
            key={angle}
            cx={x}
            cy={y - 9}
            rx="6.5"
            ry="9"
            fill={petal}
            transform={`rotate(${angle} ${x} ${y})`}
          />
        ))}
        <circle cx={x} cy={y} r="5" fill="#8a5a2b" />
      </g>
    ))}
  </>
)

/** Stands where a scene cannot be drawn: a quiet picture under the scene's own sky. */
export const SceneStill = ({ background, scenery = meadow, onRetry }: SceneStillProps) => (
  <div className={styles.still} style={{ background }}>
    <svg viewBox="0 0 800 500" preserveAspectRatio="xMidYMax slice" aria-hidden="true">
      {scenery}
    </svg>
    <div className={styles.words}>
      <p>This PC can’t draw the 3D view right now. Everything else on this page works as always.</p>
      <Button size="sm" onClick={onRetry}>
        Try again
      </Button>
    </div>
  </div>
)
