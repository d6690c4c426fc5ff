import styles from './LevelEmblem.module.css'

type LevelEmblemProps = {
  readonly level: number
  /** The way to the next level, 0 to 1. */
  readonly progress: number
  /** Jumps to the new progress instead of easing there. */
  readonly instant?: boolean
}

const radius = 52
const length = 2 * Math.PI * radius

/** The level on its stone, inside a ring that fills on the way to the next one. */
export const LevelEmblem = ({ level, progress, instant = false }: LevelEmblemProps) => (
  <svg
    width="128"
    height="128"
    viewBox="0 0 128 128"
    role="img"
    aria-label={`Level ${level}`}
    focusable="false"
    className={styles.emblem}
  >
    <circle className={styles.track} cx="64" cy="64" r={radius} />
    <circle
      className={styles.ring}
      cx="64"
      cy="64"
      r={radius}
      transform="rotate(-90 64 64)"
      strokeDasharray={length}
      strokeDashoffset={length * (1 - Math.min(1, Math.max(0, progress)))}
      data-instant={instant || undefined}
      data-empty={progress <= 0 || undefined}
    />
    <path className={styles.light} d="M64 26L31 45V83L97 45Z" />
    <path className={styles.stone} d="M64 26L97 45V83L64 102L31 83V45Z" />
    <text x="64" y="62" className={styles.word}>
      LEVEL
    </text>
    <text x="64" y="86" className={styles.number} data-long={level > 99 || undefined}>
      {level}
    </text>
  </svg>
)
