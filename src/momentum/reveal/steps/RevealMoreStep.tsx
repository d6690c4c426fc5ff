/*
 * Shows the badges beyond those with a crate of their own, with their number above the grid.
 */
import type { MoreBeat } from '../planReveal.ts'
import { BadgeGrid } from './BadgeGrid.tsx'
import styles from './RevealSteps.module.css'

export const RevealMoreStep = ({ beat }: { readonly beat: MoreBeat }) => (
  <div className={styles.list}>
    <p className={styles.line}>and {beat.badges.length} more</p>
    <BadgeGrid badges={beat.badges} />
  </div>
)
