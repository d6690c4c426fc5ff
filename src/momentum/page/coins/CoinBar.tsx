import { ProgressBar } from '@/ui/controls/Progress.tsx'
import styles from './CoinBar.module.css'

/** Golden: how far the coins reach. */
export const CoinBar = (props: { readonly value: number; readonly max?: number; readonly label: string }) => (
  <ProgressBar {...props} className={styles.bar} />
)
