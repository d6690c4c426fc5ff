import styles from './CelebrationArt.module.css'

/** A ring closes and a leaf grows in it. */
export function CelebrationArt() {
  return (
    <svg className={styles.art} width="120" height="120" viewBox="0 0 120 120" fill="none" aria-hidden="true">
      <circle cx="60" cy="60" r="52" strokeWidth="4" className={styles.track} />
      <circle
        cx="60"
        cy="60"
        r="52"
        strokeWidth="4"
        strokeLinecap="round"
        pathLength="100"
        transform="rotate(-90 60 60)"
        className={styles.ring}
      />
      <path d="M60 84C33 70 33 46 60 30C87 46 87 70 60 84Z" className={styles.leaf} />
      <path d="M60 80V44" strokeWidth="3" strokeLinecap="round" className={styles.vein} />
    </svg>
  )
}
