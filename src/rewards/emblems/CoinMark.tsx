import { emblemBox } from './drawing.ts'
import styles from './marks.module.css'

/** A coin, beside every amount. */
export const CoinMark = ({ size = 18 }: { readonly size?: number }) => (
  <svg {...emblemBox} width={size} height={size} className={styles.coin}>
    <path className={styles.rim} d="M3.5 21.5V26C3.5 37 12.7 45.5 24 45.5S44.5 37 44.5 26V21.5Z" />
    <ellipse className={styles.face} cx="24" cy="21.5" rx="20.5" ry="19" />
    <path className={styles.shine} d="M9.5 19.5C10.5 13.5 14.5 9.3 20 8" />
    <path
      className={styles.leaf}
      d="M35 11.5C22 11 14.5 16.5 14.5 25C14.5 28.6 17 31 20.6 31C30 31 35 23 35 11.5Z"
    />
    <path className={styles.vein} d="M13.5 34C16.5 27.5 21 22.5 27 18.5" />
  </svg>
)
