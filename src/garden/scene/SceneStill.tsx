import type { ReactNode } from 'react'
import styles from './SceneStill.module.css'

type SceneStillProps = {
  readonly background: string
  /** A drawing 800 wide and 500 high. */
  readonly scenery?: ReactNode
}

const hills = (
  <>
    <path d="M0 330C170 250 330 290 470 320S690 330 800 270V500H0Z" fill="#a9c99a" />
    <path d="M0 400C190 320 420 380 560 390S730 370 800 350V500H0Z" fill="#7fae74" />
  </>
)

/** Stands where a scene cannot be drawn: a quiet picture under the scene's own sky. */
export const SceneStill = ({ background, scenery = hills }: SceneStillProps) => (
  <div className={styles.still} style={{ background }}>
    <svg viewBox="0 0 800 500" preserveAspectRatio="xMidYMax slice" aria-hidden="true">
      {scenery}
    </svg>
    <p>This PC can’t draw the 3D view right now. Everything else on this page works as always.</p>
  </div>
)
