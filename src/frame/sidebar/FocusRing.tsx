import '@/focus/session.css'
import type { FocusRingState } from './focusRing.ts'
import styles from './SidebarItem.module.css'

const radius = 14
const length = 2 * Math.PI * radius

/** The time left of the running session, round the icon. */
export function FocusRing({ fraction }: FocusRingState) {
  return (
    <svg className={styles.ring} viewBox="0 0 32 32" aria-hidden>
      <circle cx="16" cy="16" r={radius} />
      <circle cx="16" cy="16" r={radius} strokeDasharray={`${fraction * length} ${length}`} />
    </svg>
  )
}
