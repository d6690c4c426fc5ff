import styles from './Mascot.module.css'
import { mascotArt } from './mascotArt.tsx'

/** Fills the frame that its caller draws. */
export const Mascot = ({ id }: { readonly id: keyof typeof mascotArt }) => (
  <span className={styles.frame}>
    <svg viewBox="0 0 64 64" className={styles.mascot} aria-hidden>
      {mascotArt[id]}
    </svg>
  </span>
)
