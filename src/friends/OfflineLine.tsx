import type { ReactNode } from 'react'
import { WifiOff } from '@/ui/icons/icons.tsx'
import styles from './OfflineLine.module.css'

/** What cannot be done, or is not up to date, while the cloud is out of reach. */
export const OfflineLine = ({ children }: { readonly children: ReactNode }) => (
  <p role="status" className={`hint ${styles.line}`}>
    <WifiOff size={16} />
    <span>{children}</span>
  </p>
)
