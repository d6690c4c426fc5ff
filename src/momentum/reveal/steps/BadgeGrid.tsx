import { BadgeTile } from '../../collection/BadgeTile.tsx'
import type { RevealedBadge } from '../planReveal.ts'
import styles from './RevealSteps.module.css'

/** New badges side by side. */
export const BadgeGrid = ({ badges }: { readonly badges: readonly RevealedBadge[] }) => (
  <div className={`wrap ${styles.grid}`}>
    {badges.map((badge) => (
      <BadgeTile key={badge.id} badge={badge} stats={{}} row={badge} />
    ))}
  </div>
)
