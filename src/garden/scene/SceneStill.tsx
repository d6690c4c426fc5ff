import styles from './SceneStill.module.css'

/** Stands where a scene cannot be drawn: a quiet hill under the scene's own sky. */
export const SceneStill = ({ background }: { readonly background: string }) => (
  <div className={styles.still} style={{ background }}>
    <svg viewBox="0 0 800 500" preserveAspectRatio="xMidYMax slice" aria-hidden="true">
      <path d="M0 330C170 250 330 290 470 320S690 330 800 270V500H0Z" fill="#a9c99a" />
      <path d="M0 400C190 320 420 380 560 390S730 370 800 350V500H0Z" fill="#7fae74" />
    </svg>
    <p>This PC can’t draw the 3D view right now. Everything else on this page works as always.</p>
  </div>
)
